import { computed, watch } from 'vue'
import { pages } from '@/config/pages'
import { openPages } from '@/utils/screen/pageStack'
import { SignInRequiredError } from '@/utils/server/errors'
import { token } from '@/utils/server/session'

/**
 * Returns a function to call after each request. After a `SignInRequiredError`, `retry` runs once the user has signed
 * in; any other call cancels that.
 */
export function useRetryAfterSignIn() {
  let pendingRetry: (() => unknown) | undefined
  watch(token, now => now && pendingRetry?.())
  return (error?: unknown, retry?: () => unknown) =>
    void (pendingRetry = error !== undefined && error instanceof SignInRequiredError ? retry : undefined)
}

/** Resolves when the user signs in (true) or leaves the open sign-in pages (false); at once if none is open. */
export function waitForSignIn() {
  const isSignInOpen = computed(() => !token.value && openPages.value.some(({ path }) => pages[path].isAuthScreen))
  return new Promise<boolean>(resolve => {
    const end = () => resolve(Boolean(token.value))
    if (isSignInOpen.value) watch(isSignInOpen, end, { once: true })
    else end()
  })
}
