import { reactive, shallowRef, toValue } from 'vue'
import { config } from '@/config/app'
import { getErrorMessage } from '@/utils/server/errors'
import type { PagedResponse } from '@/utils/server/read'
import type { LoadOptions } from './load'
import { createRowPositions } from './rowPositions'
import { useLatestRequest } from './latestRequest'

export interface PagedListOptions<T> extends Pick<LoadOptions<T>, 'immediate' | 'refetchOnShow'> {
  /** Identifies a row, so that none is shown twice. */
  key: (row: T) => unknown
  /** Rows in a full page. A shorter page is the last one, unless the server sends the number of pages. */
  limit?: number
  /**
   * Whether the user has removed this row on the server although it stays in `items`, such as a favourite that was just
   * removed. Pages are counted without it.
   */
  isRemovedOnServer?: (row: T) => boolean
}

/** What `usePagedList` returns. */
export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/**
 * Loads a list page by page. A new request (a reload, filter or search) aborts the previous one. A failed page can be
 * retried.
 */
export function usePagedList<T>(
  load: (page: number, signal: AbortSignal) => Promise<{ data: PagedResponse<T> }>,
  { key, limit = config.LIMIT, immediate = true, refetchOnShow, isRemovedOnServer }: PagedListOptions<T>,
) {
  const items = shallowRef<T[]>([])
  const state = reactive({
    loading: false,
    ended: false,
    errorMessage: '',
    /** A request has succeeded since the list was created or cleared. */
    isLoaded: false,
    /** The next page to load. */
    next: 1,
  })
  const positions = createRowPositions({ key, limit, isRemovedOnServer })
  /** Local changes made since the current request was sent, by row key. */
  const changes = new Map<unknown, Partial<T>>()
  /** Settles when all pending removals have finished. */
  let pendingRemovals: Promise<unknown> | undefined

  const indexOf = (row: T) => items.value.findIndex(item => key(item) === key(row))
  const withChanges = (row: T): T => (changes.has(key(row)) ? { ...row, ...changes.get(key(row)) } : row)

  const runLatest = useLatestRequest(state, {
    // if the next page failed to load, retries only that page, unless the list is reloaded on each show anyway
    retry: () =>
      items.value.length && state.errorMessage && !refetchOnShow ? loadPage(undefined, true) : loadPage(1, true),
    refetchOnShow: () => state.isLoaded && (runLatest.isOutdated() || toValue(refetchOnShow)) && loadPage(1, true),
  })

  /**
   * Removing a row moves later rows up on the server, so a page requested during a removal may miss some: it is
   * requested again.
   */
  async function loadAfterRemovals(requestedPage: number | undefined, signal: AbortSignal) {
    let awaitedRemovals: typeof pendingRemovals
    for (;;) {
      while (awaitedRemovals !== pendingRemovals) await (awaitedRemovals = pendingRemovals)
      changes.clear()
      const page = requestedPage ?? state.next
      const { data } = await load(page, signal)
      if (awaitedRemovals === pendingRemovals) return { page, ...data }
    }
  }

  /**
   * Loads the given page, or else the next one. Reloading the first page in the background keeps the rows of the
   * others, and shows an error only if the list is empty. They are reloaded when they become visible; with
   * `isSinglePage`, only if rows have moved, because others were added or deleted.
   */
  const loadPage = (requestedPage?: number, isBackground = false, isSinglePage = false): Promise<void> =>
    runLatest({
      run: signal => loadAfterRemovals(requestedPage, signal),
      isBackground,
      onSuccess({ page, list, receivedCount = list.length, totalPage }) {
        const isReload = requestedPage === 1
        if (isReload && (!isSinglePage || list.some((row, index) => indexOf(row) !== index))) positions.reset()
        const isLast = !receivedCount || (totalPage === undefined ? receivedCount < limit : page >= totalPage)
        items.value = positions.mergePage(
          isReload && !isBackground ? [] : items.value,
          list.map(withChanges),
          page,
          isLast,
        )
        state.next = positions.nextPage(items.value)
        state.ended = positions.isPastEnd(state.next)
        state.isLoaded = true
      },
      onError(error) {
        const isReload = requestedPage !== undefined && state.isLoaded && items.value.length > 0
        if (!isReload) state.errorMessage = getErrorMessage(error)
        return isReload
      },
    })

  const refetch = () => loadPage(1)
  const loadNextPage = async () => {
    if (!state.loading && !state.ended) await loadPage()
  }
  const list = reactive({
    items,
    state,
    /** For `v-for`, so that rows keep their state when others are inserted before them. */
    getKey: (row: T) => key(row) as PropertyKey,
    /** Reloads from the first page. If that fails, the current rows stay. */
    refetch,
    /** Reloads the first page in the background, and each other page when its rows become visible. */
    refetchInBackground: () => loadPage(1, true),
    /** Reloads only the first page in the background, for polling. */
    refetchFirstPage: () => loadPage(1, true, true),
    /** Loads the next page, or retries the one that failed. */
    more: loadNextPage,
    /**
     * Reloads the first page that is out of date among those of the visible rows. Returns whether it has started to.
     */
    refetchStalePage(visible: readonly T[]) {
      const stalePage =
        state.loading || runLatest.hasFailed() ? undefined : positions.findStalePage(items.value, visible)
      if (stalePage) void loadPage(stalePage, true)
      return stalePage !== undefined
    },
    /** Clears the list first, for example after a filter or search has changed. */
    async clearAndRefetch() {
      items.value = []
      state.isLoaded = state.ended = false
      state.next = 1
      await refetch()
    },
    /** Applies a local change to a row. The response to a request that is already running does not overwrite it. */
    change(row: T, newValues: Partial<T>) {
      changes.set(key(row), { ...changes.get(key(row)), ...newValues })
      items.value = items.value.map(withChanges)
    },
    /** Removes a row at once. If the request fails, the row is restored and the error is thrown. */
    async removeOptimistically(row: T, request: Promise<unknown> = Promise.resolve()) {
      const index = indexOf(row)
      if (index < 0) return void (await request)
      items.value = items.value.toSpliced(index, 1)
      positions.shift(items.value.slice(index), -1)
      const removal = request.catch(error => {
        if (indexOf(row) < 0) {
          positions.shift(items.value.slice(index), 1)
          items.value = items.value.toSpliced(index, 0, row)
        }
        throw error
      })
      pendingRemovals = Promise.allSettled([pendingRemovals, removal]).then(
        () => (state.next = positions.nextPage(items.value)),
      )
      if (!items.value.length && !state.ended) {
        state.isLoaded = false
        void loadNextPage()
      }
      await removal
    },
  })
  if (immediate) void refetch()
  return list
}
