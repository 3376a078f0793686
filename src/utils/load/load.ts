import { reactive, shallowRef } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { getErrorMessage, isRefused } from '@/utils/server/errors'
import { useLatestRequest } from './latestRequest'

export interface LoadOptions<T> {
  /** False for what is first asked for by `refresh` or `renew`. */
  immediate?: boolean
  /** What is known already: it stands there until the answer says more. */
  first?: T
  /** Renewed quietly each time the screen comes back to view: others may have changed it. Whatever has failed is asked for then in any case. */
  refetchOnShow?: boolean | (() => boolean)
  /** It stays when the server refuses to renew it, as rows do, counts, and what a form stands on. */
  keepDataWhenRefused?: boolean
}

export type Loaded<T> = ReturnType<typeof useLoad<T>>

/**
 * One thing that a screen loads: a record, or whatever its calls give together. The newest question wins, a
 * screen that closes gives its question up, and a failure can be asked again. `LoadedView` shows it.
 */
export function useLoad<T>(
  load: (signal: AbortSignal) => Promise<{ data: T }>,
  { immediate = true, first, refetchOnShow: renews, keepDataWhenRefused: stays }: LoadOptions<T> = {},
) {
  const data = shallowRef<T | undefined>(first)
  const state = reactive({ loading: false, errorMessage: '', /** Answered at least once. */ isLoaded: false })
  /** What was changed here since the running question went out. */
  let changes: Partial<T> | undefined
  const withChanges = (answer: T): T => (changes ? { ...answer, ...changes } : answer)

  const question = useLatestRequest(state, {
    retry: () => ask(true),
    refetchOnShow: () => state.isLoaded && (typeof renews === 'function' ? renews() : renews) && ask(true),
  })

  function forget() {
    data.value = undefined
    state.isLoaded = false
  }

  function ask(isBackground: boolean) {
    changes = undefined
    return question({
      run: load,
      isBackground: isBackground,
      onSuccess(answer) {
        data.value = withChanges(answer.data)
        state.isLoaded = true
      },
      onError(failure) {
        // what the server will not show any more is not on view either
        if (state.isLoaded && !stays && isRefused(failure)) forget()
        if (!state.isLoaded) state.errorMessage = getErrorMessage(failure)
        else if (!isBackground) showError(failure)
      },
    })
  }

  if (immediate) void ask(false)
  return reactive({
    /** What came last; it stays on view while it is asked for again. */
    data,
    state,
    /** Asks anew. When there is no answer, what is on view stays and the failure is said. */
    refetch: () => ask(false),
    /** The same without a word: for what the user did not ask for. */
    refetchInBackground: () => ask(true),
    /** Starts anew with nothing on view, as for another record. */
    clearAndRefetch() {
      forget()
      return ask(false)
    },
    /** Shows the record as the user has changed it. An answer that was asked for before does not undo it. */
    change(now: Partial<T>) {
      changes = { ...changes, ...now } as Partial<T>
      if (data.value !== undefined) data.value = withChanges(data.value)
    },
  })
}
