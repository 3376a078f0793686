import { onScopeDispose, reactive, shallowRef } from 'vue'
import { config } from '@/config/app'
import { showFailure } from '@/utils/screen/dialogs'
import { failureText, wasGivenUp } from '@/utils/server/failure'
import type { Page } from '@/utils/server/read'
import { quietly } from '@/utils/server/serverCall'
import { useAgainAfterSignIn } from './afterSignIn'

export interface PagedListOptions<T> {
  /** What a row is known by: one that comes again is not shown twice. */
  key: (row: T) => unknown
  /** Rows in a full page: a shorter one is the last. */
  limit?: number
  /** False for a list that is first asked for by `refresh`. */
  immediate?: boolean
  /**
   * For lists whose rows stay on view when they have left the server's, as a heart that was taken back does:
   * tells which have. What is new joins these lists at their end.
   */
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
  { key, limit = config.LIMIT, immediate = true, hasLeft }: PagedListOptions<T>,
) {
  const items = shallowRef<T[]>([])
  const state = reactive({ loading: false, ended: false, failure: '', /** Answered at least once. */ answered: false, /** The page to ask for next. */ next: 1 })
  const againAfterSignIn = useAgainAfterSignIn()
  let call: AbortController | undefined
  /** The furthest page that has come. */
  let reached = 0
  /** What was changed here since the running question went out, by the rows' keys. */
  const changes = new Map<unknown, Partial<T>>()
  /** Settles when no row is on its way out. */
  let leaving: Promise<unknown> | undefined

  const indexOf = (row: T) => items.value.findIndex(one => key(one) === key(row))
  const withChanges = (row: T): T => (changes.has(key(row)) ? { ...row, ...changes.get(key(row)) } : row)
  /** The page on which the rows on view end, by the server's present count. */
  const lastPage = () => Math.floor(items.value.filter(row => !hasLeft?.(row)).length / limit) + 1

  /** With each row that leaves, the server's later ones move up: a page that was on its way meanwhile has missed some. */
  async function askInPeace(isFirst: boolean, signal: AbortSignal) {
    let seen: typeof leaving
    for (;;) {
      while (seen !== leaving) await (seen = leaving)
      changes.clear()
      const page = isFirst ? 1 : state.next
      const { data } = await load(page, signal)
      if (seen === leaving) return { page, ...data }
    }
  }

  /** The first page anew, and what stood after it. */
  function renewed(rows: T[]) {
    const last = rows.map(indexOf).findLast(index => index >= 0)
    if (last === undefined) return rows
    return hasLeft ? [...items.value, ...rows] : [...rows, ...items.value.slice(last + 1)]
  }

  async function ask(isFirst: boolean, isRenewal = false) {
    call?.abort()
    const mine = (call = new AbortController())
    if (isRenewal) quietly(mine.signal)
    againAfterSignIn()
    state.loading = true
    state.failure = ''
    try {
      const { page, list: fresh, sent = fresh.length, totalPage } = await askInPeace(isFirst, mine.signal)
      if (mine !== call) return
      const rows = fresh.map(withChanges)
      const isLast = totalPage === undefined ? sent < limit : page >= totalPage
      const before = items.value.length
      items.value = distinct(!isFirst ? [...items.value, ...rows] : isRenewal && (hasLeft || !isLast) ? renewed(rows) : rows, key)
      if (isRenewal && items.value.length > rows.length) {
        state.ended = isLast
        state.next = lastPage()
      } else {
        state.ended = isLast || (page > reached && !isFirst && items.value.length === before)
        state.next = page + 1
        reached = isFirst ? 1 : Math.max(reached, page)
      }
      state.answered = true
    } catch (failure) {
      if (mine !== call || wasGivenUp(failure)) return
      againAfterSignIn(failure, () => ask(isFirst, isRenewal))
      if (!isFirst || !items.value.length) state.failure = failureText(failure)
      else if (!isRenewal) showFailure(failure)
    }
    state.loading = false
  }

  const refresh = () => ask(true)
  const more = async () => {
    if (!state.loading && !state.ended) await ask(false)
  }
  const list = reactive({
    items,
    state,
    /** What tells rows apart, so that each keeps its own state when others come before it. */
    keyOf: (row: T) => key(row) as PropertyKey,
    /** The first page anew; when that fails, what is on view stays. */
    refresh,
    /** The first page anew, quietly and in its place: nobody loses theirs in the pages after it. */
    renew: () => ask(true, true),
    /** The next page, or the one that failed. */
    more,
    /** Starts anew with nothing on view, as a changed filter or search does. */
    async restart() {
      items.value = []
      state.answered = state.ended = false
      state.next = 1
      await refresh()
    },
    /** Shows a row as the user has changed it. An answer that was asked for before does not undo it. */
    change(row: T, now: Partial<T>) {
      changes.set(key(row), { ...changes.get(key(row)), ...now })
      items.value = items.value.map(withChanges)
    },
    /** Takes a row away at once. When its call fails the row is back in its place, and the failure goes on. */
    async drop(row: T, sending: Promise<unknown> = Promise.resolve()) {
      const index = indexOf(row)
      if (index < 0) return void (await sending)
      items.value = items.value.toSpliced(index, 1)
      const end = sending.catch(failure => {
        items.value = distinct(items.value.toSpliced(index, 0, row), key)
        throw failure
      })
      leaving = Promise.allSettled([leaving, end]).then(() => (state.next = lastPage()))
      if (!items.value.length && !state.ended) {
        state.answered = false
        void more()
      }
      await end
    },
  })
  onScopeDispose(() => call?.abort())
  if (immediate) void refresh()
  return list
}

function distinct<T>(rows: T[], key: (row: T) => unknown) {
  const known = new Set<unknown>()
  return rows.filter(row => !known.has(key(row)) && known.add(key(row)))
}
