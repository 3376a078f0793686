import { hasInjectionContext, inject, onScopeDispose, ref, watch } from 'vue'
import { useEvent } from '@/utils/screen/events'
import { PAGE, usePage } from '@/utils/screen/page'
import { SignInRequiredError, wasGivenUp } from '@/utils/server/failure'
import { quietly } from '@/utils/server/serverCall'
import { token } from '@/utils/server/session'

interface Question<A> {
  ask: (signal: AbortSignal) => Promise<A>
  /** The user did not start it. */
  quiet?: boolean
  take: (answer: A) => void
  miss: (failure: unknown) => void
}

/**
 * How everything is asked for that a screen loads. The newest question wins, and a screen that closes gives its question
 * up. There is new hope when the screen is back on view, the network is back or somebody has signed in: `retry` then asks
 * what has failed, and `renew` comes with each return to view.
 */
export function useQuestion(state: { loading: boolean; failure: string }, { retry, renew }: { retry: () => unknown; renew: () => unknown }) {
  const isOnView = hasInjectionContext() && inject(PAGE, undefined) ? usePage().isOnView : ref(true)
  let call: AbortController | undefined
  let missed: { failure: unknown } | undefined
  /** The network has come back while the question was on its way: it may have been lost before. */
  let deservesAnother = false

  watch(isOnView, now => now && !state.loading && (missed ? retry() : renew()), { flush: 'post' })
  useEvent('network-ready', () => {
    if (state.loading) deservesAnother = true
    else if (missed && isOnView.value) retry()
  })
  watch(token, now => now && missed && missed.failure instanceof SignInRequiredError && retry())
  onScopeDispose(() => call?.abort())

  async function question<A>({ ask, quiet, take, miss }: Question<A>) {
    call?.abort()
    const mine = (call = new AbortController())
    if (quiet) quietly(mine.signal)
    const user = token.value
    missed = undefined
    deservesAnother = false
    state.loading = true
    state.failure = ''
    try {
      const answer = await ask(mine.signal)
      if (mine !== call) return
      take(answer)
    } catch (failure) {
      if (mine.signal.aborted) return
      // another user has signed in meanwhile
      if (wasGivenUp(failure)) return void (await retry())
      missed = { failure }
      // after an expired sign-in a guest may know as much
      if (deservesAnother || (user && !token.value && failure instanceof SignInRequiredError)) return void (await retry())
      miss(failure)
    }
    state.loading = false
  }
  /** Whether the last question has no answer. */
  return Object.assign(question, { hasMissed: () => missed !== undefined })
}
