import { hasInjectionContext, inject, onScopeDispose, ref, watch } from 'vue'
import { useEvent } from '@/utils/screen/events'
import { PAGE, usePage } from '@/utils/screen/page'
import { SignInRequiredError, isAborted } from '@/utils/server/errors'
import { markAsBackground } from '@/utils/server/serverCall'
import { token } from '@/utils/server/session'

interface LatestRequest<A> {
  run: (signal: AbortSignal) => Promise<A>
  /** Not started by the user. */
  isBackground?: boolean
  onSuccess: (answer: A) => void
  onError: (error: unknown) => void
}

/**
 * Runs the requests of a screen. A new request aborts the previous one, and so does closing the screen. A failed
 * request is retried when the screen is shown again, the network returns or, if it required a sign-in, the user signs
 * in. `refetchOnShow` is called when the screen is shown again and no request has failed.
 */
export function useLatestRequest(state: { loading: boolean; errorMessage: string }, { retry, refetchOnShow }: { retry: () => unknown; refetchOnShow: () => unknown }) {
  const isVisible = hasInjectionContext() && inject(PAGE, undefined) ? usePage().isVisible : ref(true)
  let call: AbortController | undefined
  let lastFailure: { error: unknown } | undefined
  /** The network returned during the request, which may have been lost before: if it fails, it is retried once. */
  let canRetryOnce = false

  watch(isVisible, now => now && !state.loading && (lastFailure ? retry() : refetchOnShow()), { flush: 'post' })
  useEvent('network-ready', () => {
    if (state.loading) canRetryOnce = true
    else if (lastFailure && isVisible.value) retry()
  })
  watch(token, now => now && lastFailure && lastFailure.error instanceof SignInRequiredError && retry())
  onScopeDispose(() => call?.abort())

  async function question<A>({ run, isBackground, onSuccess, onError }: LatestRequest<A>) {
    call?.abort()
    const request = (call = new AbortController())
    if (isBackground) markAsBackground(request.signal)
    const user = token.value
    lastFailure = undefined
    canRetryOnce = false
    state.loading = true
    state.errorMessage = ''
    try {
      const answer = await run(request.signal)
      if (request !== call) return
      onSuccess(answer)
    } catch (error) {
      if (request.signal.aborted) return
      // another user has signed in meanwhile
      if (isAborted(error)) return void (await retry())
      lastFailure = { error }
      // the session has expired: the same data may be available without signing in
      if (canRetryOnce || (user && !token.value && error instanceof SignInRequiredError)) return void (await retry())
      onError(error)
    }
    state.loading = false
  }
  /** Whether the last request failed. */
  return Object.assign(question, { hasFailed: () => lastFailure !== undefined })
}
