import { reactive, shallowRef } from 'vue'
import { config } from '@/config/app'
import { showError } from '@/utils/screen/dialogs'
import { getErrorMessage } from '@/utils/server/errors'
import type { Page } from '@/utils/server/read'
import type { LoadOptions } from './load'
import { createRowPositions } from './rowPositions'
import { useLatestRequest } from './latestRequest'

export interface PagedListOptions<T> extends Pick<LoadOptions<T>, 'immediate' | 'refetchOnShow'> {
  /** What a row is known by: one that comes again is not shown twice. */
  key: (row: T) => unknown
  /** Rows in a full page: a shorter one is the last. */
  limit?: number
  /** For lists whose rows stay on view when they have left the server's, as a heart that was taken back does: tells which have. */
  hasLeft?: (row: T) => boolean
}

export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/**
 * A list that loads page by page. The newest question wins: a refresh, a filter or a search gives up the
 * running call, and its late answer is dropped. A page that failed can be asked for again; one that brings
 * nothing new is the last.
 */
export function usePagedList<T>(
  load: (page: number, signal: AbortSignal) => Promise<{ data: Page<T> }>,
  { key, limit = config.LIMIT, immediate = true, refetchOnShow: refetchOnShow, hasLeft }: PagedListOptions<T>,
) {
  const items = shallowRef<T[]>([])
  const state = reactive({ loading: false, ended: false, errorMessage: '', /** Answered at least once. */ isLoaded: false, /** The page to ask for next. */ next: 1 })
  const positions = createRowPositions({ key, limit, hasLeft })
  /** What was changed here since the running question went out, by the rows' keys. */
  const changes = new Map<unknown, Partial<T>>()
  /** Settles when no row is on its way out. */
  let leaving: Promise<unknown> | undefined

  const indexOf = (row: T) => items.value.findIndex(one => key(one) === key(row))
  const withChanges = (row: T): T => (changes.has(key(row)) ? { ...row, ...changes.get(key(row)) } : row)

  const question = useLatestRequest(state, {
    // a page that failed, or all that may have changed
    retry: () => (items.value.length && state.errorMessage && !refetchOnShow ? ask(undefined, true) : ask(1, true)),
    refetchOnShow: () => state.isLoaded && (typeof refetchOnShow === 'function' ? refetchOnShow() : refetchOnShow) && ask(1, true),
  })

  /** With each row that leaves, the server's later ones move up: a page that was on its way meanwhile has missed some. */
  async function askInPeace(wanted: number | undefined, signal: AbortSignal) {
    let seen: typeof leaving
    for (;;) {
      while (seen !== leaving) await (seen = leaving)
      changes.clear()
      const page = wanted ?? state.next
      const { data } = await load(page, signal)
      if (seen === leaving) return { page, ...data }
    }
  }

  /** The next page, unless one is named. What the user did not ask for comes quietly, and leaves the other rows in their place. */
  const ask = (wanted?: number, isBackground = false): Promise<void> =>
    question({
      run: signal => askInPeace(wanted, signal),
      isBackground: isBackground,
      onSuccess({ page, list, receivedCount: receivedCount = list.length, totalPage }) {
        const isAnew = wanted === 1
        if (isAnew) positions.reset()
        const isLast = totalPage === undefined ? receivedCount < limit : page >= totalPage
        items.value = positions.mergePage(isAnew && !isBackground ? [] : items.value, list.map(withChanges), page, isLast)
        state.next = positions.nextPage(items.value)
        state.ended = positions.isPastEnd(state.next)
        state.isLoaded = true
      },
      onError(failure) {
        if (!wanted || !state.isLoaded || !items.value.length) state.errorMessage = getErrorMessage(failure)
        else if (!isBackground) showError(failure)
      },
    })

  const refetch = () => ask(1)
  const more = async () => {
    if (!state.loading && !state.ended) await ask()
  }
  const list = reactive({
    items,
    state,
    /** What tells rows apart, so that each keeps its own state when others come before it. */
    getKey: (row: T) => key(row) as PropertyKey,
    /** The first page anew; when that fails, what is on view stays. */
    refetch: refetch,
    /** All of it anew, quietly and in its place: the first page now, each other when its rows are on view. */
    refetchInBackground: () => ask(1, true),
    /** The next page, or the one that failed. */
    more,
    /** Tells which rows are on view. */
    look(seen: readonly T[]) {
      const old = state.loading || question.hasFailed() ? undefined : positions.findStalePage(items.value, seen)
      if (old) void ask(old, true)
      return old !== undefined
    },
    /** Starts anew with nothing on view, as a changed filter or search does. */
    async clearAndRefetch() {
      items.value = []
      state.isLoaded = state.ended = false
      state.next = 1
      await refetch()
    },
    /** Shows a row as the user has changed it. An answer that was asked for before does not undo it. */
    change(row: T, now: Partial<T>) {
      changes.set(key(row), { ...changes.get(key(row)), ...now })
      items.value = items.value.map(withChanges)
    },
    /** Takes a row away at once. When its call fails the row is back in its place, and the failure goes on. */
    async removeOptimistically(row: T, sending: Promise<unknown> = Promise.resolve()) {
      const index = indexOf(row)
      if (index < 0) return void (await sending)
      items.value = items.value.toSpliced(index, 1)
      positions.shift(items.value.slice(index), -1)
      const end = sending.catch(failure => {
        if (indexOf(row) < 0) {
          positions.shift(items.value.slice(index), 1)
          items.value = items.value.toSpliced(index, 0, row)
        }
        throw failure
      })
      leaving = Promise.allSettled([leaving, end]).then(() => (state.next = positions.nextPage(items.value)))
      if (!items.value.length && !state.ended) {
        state.isLoaded = false
        void more()
      }
      await end
    },
  })
  if (immediate) void refetch()
  return list
}
