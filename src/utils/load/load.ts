import { reactive, shallowRef, toValue } from 'vue'
import { getErrorMessage, isRefused } from '@/utils/server/errors'
import { useLatestRequest } from './latestRequest'

export interface LoadOptions<T> {
  /** If false, nothing is loaded until `refetch` or `clearAndRefetch` is called. */
  immediate?: boolean
  /** Initial data, shown until the first response. */
  initialData?: T
  /**
   * Reloads in the background each time the screen is shown again, and when the data may be older than a change on the
   * server (see `changeEnded`). Lists always do the latter. Failed requests are always retried when the screen is shown
   * again.
   */
  refetchOnShow?: boolean | (() => boolean)
  /** Like `refetchOnShow`, but when the screen is shown again, reloads only data that is older than ten minutes. */
  refetchWhenStale?: boolean
  /**
   * Clears the loaded data if the server refuses a reload, except after a change. Only for records that must not stay
   * visible when they have been deleted or the user may no longer see them: the server also refuses when it is busy, and
   * does not say which.
   */
  clearWhenRefused?: boolean | (() => boolean)
}

const STALE_TIME_MS = 10 * 60_000

/** What `useLoad` returns. */
export type Loaded<T> = ReturnType<typeof useLoad<T>>

/**
 * Loads data for a screen, with its loading and error state. A new request aborts the previous one, and so does closing
 * the screen. Shown by `LoadedView`.
 */
export function useLoad<T>(
  load: (signal: AbortSignal) => Promise<{ data: T }>,
  { immediate = true, initialData, refetchOnShow, refetchWhenStale, clearWhenRefused }: LoadOptions<T> = {},
) {
  const data = shallowRef<T | undefined>(initialData)
  const state = reactive({
    loading: false,
    errorMessage: '',
    /** Whether `data` comes from a response: not while there is only `initialData`, or none. */
    isLoaded: false,
  })
  /** Local changes made since the current request was sent. */
  let changes: Partial<T> | undefined
  let loadedAt = 0
  // also stale if the user has set the phone's clock back
  const isStale = () => Math.abs(Date.now() - loadedAt) >= STALE_TIME_MS
  const withChanges = (loaded: T): T => (changes ? { ...loaded, ...changes } : loaded)

  const runLatest = useLatestRequest(state, {
    retry: () => sendRequest(true),
    refetchOnShow: isAfterChange =>
      state.isLoaded &&
      (toValue(refetchOnShow) || (refetchWhenStale && (runLatest.isOutdated() || isStale()))) &&
      sendRequest(true, isAfterChange),
  })

  function clearData() {
    data.value = undefined
    state.isLoaded = false
  }

  function sendRequest(isBackground: boolean, isAfterChange = false) {
    changes = undefined
    return runLatest({
      run: load,
      isBackground,
      onSuccess(response) {
        data.value = withChanges(response.data)
        state.isLoaded = true
        loadedAt = Date.now()
      },
      onError(error) {
        // a busy server that has refused a change will also refuse the reload after it
        if (!isAfterChange && isRefused(error) && toValue(clearWhenRefused)) clearData()
        if (!state.isLoaded) state.errorMessage = getErrorMessage(error)
        return state.isLoaded
      },
    })
  }

  if (immediate) void sendRequest(false)
  return reactive({
    /** The last response; kept during a reload. */
    data,
    state,
    /** Reloads. If that fails, the error is shown and the current data stays, except with `clearWhenRefused`. */
    refetch: () => sendRequest(false),
    /** Like `refetch`, but shows no error while the current data stays. */
    refetchInBackground: () => sendRequest(true),
    /** Clears the data first, for example to load another record. */
    clearAndRefetch() {
      clearData()
      return sendRequest(false)
    },
    /** Applies a local change. The response to a request that is already running does not overwrite it. */
    change(newValues: Partial<T>) {
      changes = { ...changes, ...newValues } as Partial<T>
      if (data.value !== undefined) data.value = withChanges(data.value)
    },
  })
}
