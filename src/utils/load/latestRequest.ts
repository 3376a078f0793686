import { hasInjectionContext, inject, onScopeDispose, ref, watch } from 'vue'
import { useEvent } from '@/utils/screen/events'
import { PAGE, usePage } from '@/utils/screen/page'
import { SignInRequiredError, isAborted } from '@/utils/server/errors'
import { markAsBackground } from '@/utils/server/serverCall'
import { token } from '@/utils/server/session'

interface LatestRequest<A> {
  run: (signal: AbortSignal) => Promise<A>
  /** The user did not start it. */
  isBackground?: boolean
  onSuccess: (answer: A) => void
  onError: (failure: unknown) => void
}

/**
 * How everything is asked for that a screen loads. The newest question wins, and a screen that closes gives its question
 * up. There is new hope when the screen is back on view, the network is back or somebody has signed in: `retry` then asks
 * what has failed, and `renew` comes with each return to view.
 */
export function useLatestRequest(
  state: { loading: boolean; errorMessage: string },
  { retry, refetchOnShow: refetchOnShow }: { retry: () => unknown; refetchOnShow: () => unknown },
) {
  const isOnView = hasInjectionContext() && inject(PAGE, undefined) ? usePage().isVisible : ref(true)
  let call: AbortController | undefined
  let missed: { failure: unknown } | undefined
  /** The network has come back while the question was on its way: it may have been lost before. */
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
      // after an expired sign-in a guest may know as much
      if (deservesAnother || (user && !token.value && failure instanceof SignInRequiredError)) return void (await retry())
      onError(failure)
    }
    state.loading = false
  }
  /** Whether the last question has no answer. */
  return Object.assign(question, { hasFailed: () => missed !== undefined })
}
