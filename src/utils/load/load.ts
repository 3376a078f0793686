import { onScopeDispose, reactive, shallowRef } from 'vue'
import { showFailure } from '@/utils/screen/dialogs'
import { failureText, wasGivenUp } from '@/utils/server/failure'
import { quietly } from '@/utils/server/serverCall'
import { useAgainAfterSignIn } from './afterSignIn'

export interface LoadOptions<T> {
  /** False for what is first asked for by `refresh` or `renew`. */
  immediate?: boolean
  /** What is known already: it stands there until the answer says more. */
  first?: T
}

export type Loaded<T> = ReturnType<typeof useLoad<T>>

/**
 * One thing that a screen loads: a record, or whatever its calls give together. The newest question wins, a
 * screen that closes gives its question up, and a failure can be asked again. `LoadedView` shows it.
 */
export function useLoad<T>(load: (signal: AbortSignal) => Promise<{ data: T }>, { immediate = true, first }: LoadOptions<T> = {}) {
  const data = shallowRef<T | undefined>(first)
  const state = reactive({ loading: false, failure: '', /** Answered at least once. */ answered: false })
  let call: AbortController | undefined
  /** What was changed here since the running question went out. */
  let changes: Partial<T> | undefined
  const againAfterSignIn = useAgainAfterSignIn()
  const withChanges = (answer: T): T => (changes ? { ...answer, ...changes } : answer)

  async function ask(isRenewal: boolean) {
    call?.abort()
    const mine = (call = new AbortController())
    if (isRenewal) quietly(mine.signal)
    changes = undefined
    againAfterSignIn()
    state.loading = true
    state.failure = ''
    try {
      const answer = await load(mine.signal)
      if (mine !== call) return
      data.value = withChanges(answer.data)
      state.answered = true
    } catch (failure) {
      if (mine !== call || wasGivenUp(failure)) return
      againAfterSignIn(failure, () => ask(false))
      if (!state.answered) state.failure = failureText(failure)
      else if (!isRenewal) showFailure(failure)
    }
    state.loading = false
  }

  onScopeDispose(() => call?.abort())
  if (immediate) void ask(false)
  return reactive({
    /** What came last; it stays on view while it is asked for again. */
    data,
    state,
    /** Asks anew. When that fails, what is on view stays and the failure is said. */
    refresh: () => ask(false),
    /** The same without a word: for what the user did not ask for, such as coming back to view. */
    renew: () => ask(true),
    /** Starts anew with nothing on view, as for another record. */
    restart() {
      data.value = undefined
      state.answered = false
      return ask(false)
    },
    /** Shows the record as the user has changed it. An answer that was asked for before does not undo it. */
    change(now: Partial<T>) {
      changes = { ...changes, ...now } as Partial<T>
      if (data.value !== undefined) data.value = withChanges(data.value)
    },
  })
}
