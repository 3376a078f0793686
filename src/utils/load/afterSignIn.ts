import { computed, watch } from 'vue'
import { pages } from '@/config/pages'
import { openPages } from '@/utils/screen/pageStack'
import { SignInRequiredError } from '@/utils/server/errors'
import { token } from '@/utils/server/session'

/** What was refused for want of a sign-in is asked again once somebody has signed in. Told of the failure; of none, it forgets the last. */
export function useRetryAfterSignIn() {
  let next: (() => unknown) | undefined
  watch(token, now => now && next?.())
  return (failure?: unknown, again?: () => unknown) => void (next = failure !== undefined && failure instanceof SignInRequiredError ? again : undefined)
}

/** Whether somebody signs in at the entrance that is open: false once they have left it. */
export function waitForSignIn() {
  const isAsked = computed(() => !token.value && openPages.value.some(({ path }) => pages[path].isAuthScreen))
  return new Promise<boolean>(resolve => {
    const end = () => resolve(Boolean(token.value))
    if (isAsked.value) watch(isAsked, end, { once: true })
    else end()
  })
}
