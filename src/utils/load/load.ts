import { onScopeDispose, reactive, shallowRef } from 'vue'
import { showFailure } from '@/utils/screen/dialogs'
import { failureText, wasGivenUp } from '@/utils/server/failure'
import { quietly } from '@/utils/server/serverCall'

export interface LoadOptions {
  /** False for what is first asked for by `refresh`. */
  immediate?: boolean
}

export type Loaded<T> = ReturnType<typeof useLoad<T>>

/**
 * One thing that a screen loads: a record, or whatever its calls give together. The newest question wins, a
 * screen that closes gives its question up, and a failure can be asked again. `LoadedView` shows it.
 */
export function useLoad<T>(load: (signal: AbortSignal) => Promise<T>, { immediate = true }: LoadOptions = {}) {
  const data = shallowRef<T>()
  const state = reactive({ loading: false, failure: '' })
  let call: AbortController | undefined

  async function ask(isQuiet: boolean) {
    call?.abort()
    const mine = (call = new AbortController())
    if (isQuiet) quietly(mine.signal)
    state.loading = true
    state.failure = ''
    try {
      const answer = await load(mine.signal)
      if (mine === call) data.value = answer
    } catch (failure) {
      if (mine !== call || wasGivenUp(failure)) return
      if (data.value === undefined) state.failure = failureText(failure)
      else if (!isQuiet) showFailure(failure)
    }
    if (mine === call) state.loading = false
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
    /** What the user changed here, shown without another question. An answer that was asked for before does not undo it. */
    set(changed: T) {
      call?.abort()
      call = undefined
      state.loading = false
      data.value = changed
    },
    /** Starts anew with nothing on view, as for another record. */
    restart() {
      data.value = undefined
      return ask(false)
    },
  })
}
