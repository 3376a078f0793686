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
  onError: (failure: unknown) => void
}

/**
 * Runs the requests of a screen. A new request aborts the previous one, and so does closing the screen. A failed
 * request is retried when the screen is shown again, the network returns or, if it required a sign-in, the user signs
 * in. `refetchOnShow` is called when the screen is shown again and no request has failed.
 */
export function useLatestRequest(
  state: { loading: boolean; errorMessage: string },
  { retry, refetchOnShow: refetchOnShow }: { retry: () => unknown; refetchOnShow: () => unknown },
) {
  const isOnView = hasInjectionContext() && inject(PAGE, undefined) ? usePage().isVisible : ref(true)
  let call: AbortController | undefined
  let missed: { failure: unknown } | undefined
  /** The network returned during the request, which may have been lost before: if it fails, it is retried once. */
  let deservesAnother = false

  watch(isOnView, now => now && !state.loading && (missed ? retry() : refetchOnShow()), { flush: 'post' })
  useEvent('network-ready', () => {
    if (state.loading) deservesAnother = true
    else if (missed && isOnView.value) retry()
  })
  watch(token, now => now && missed && missed.failure instanceof SignInRequiredError && retry())
  onScopeDispose(() => call?.abort())

  async function question<A>({ run: run, isBackground: quiet, onSuccess: onSuccess, onError: onError }: LatestRequest<A>) {
    call?.abort()
    const mine = (call = new AbortController())
    if (quiet) markAsBackground(mine.signal)
    const user = token.value
    missed = undefined
    deservesAnother = false
    state.loading = true
    state.errorMessage = ''
    try {
      const answer = await run(mine.signal)
      if (mine !== call) return
      onSuccess(answer)
    } catch (failure) {
      if (mine.signal.aborted) return
      // another user has signed in meanwhile
      if (isAborted(failure)) return void (await retry())
      missed = { failure }
      // the session has expired: the same data may be available without signing in
      if (deservesAnother || (user && !token.value && failure instanceof SignInRequiredError)) return void (await retry())
      onError(failure)
    }
    state.loading = false
  }
  /** Whether the last request failed. */
  return Object.assign(question, { hasFailed: () => missed !== undefined })
}
