import { onScopeDispose, ref, shallowRef } from 'vue'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { wantsSignIn, wasGivenUp } from '@/utils/server/failure'
import { useTimers } from '@/utils/screen/page'

const RETRIES = 3
const PAUSE = 2000

/** Another try at once would not help. */
export class NoNetwork extends Error {}

interface Options {
  /** Announces each of three further tries; without it there is one try. */
  retrying?: TextKey
  gaveUp?: (failure: unknown) => void
}

/** Loads a text that the app does not hold itself, and tries again while the user is told so. */
export function useLegalText<T>(ask: (signal: AbortSignal) => Promise<T>, { retrying, gaveUp }: Options) {
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const text = shallowRef<T>()
  const { after } = useTimers()
  const left = new AbortController()
  onScopeDispose(() => left.abort())

  async function attempt(retries: number) {
    state.value = 'loading'
    try {
      text.value = await ask(left.signal)
      state.value = 'ready'
    } catch (failure) {
      if (wasGivenUp(failure)) return
      if (!retrying || retries === RETRIES || failure instanceof NoNetwork || wantsSignIn(failure)) {
        state.value = 'failed'
        gaveUp?.(failure)
        return
      }
      showToast({ text: `${t(retrying)} (${retries + 1}/${RETRIES})`, duration: 1500 })
      after(PAUSE, () => attempt(retries + 1))
    }
  }
  const load = () => attempt(0)
  void load()
  return { state, text, load }
}
