import { onScopeDispose, reactive, shallowRef } from 'vue'
import { config } from '@/config/app'
import { showFailure } from '@/utils/screen/dialogs'
import { failureText, wasGivenUp } from '@/utils/server/failure'
import { quietly } from '@/utils/server/serverCall'
import type { Envelope, Page } from '@/utils/server/request'

type Load<T> = (page: number, signal: AbortSignal) => Promise<Envelope<Page<T> | T[]>>

export interface PagedListOptions<T> {
  /** Rows in a full page: a shorter one is the last. */
  limit?: number
  /** What a row is known by; a row that comes again is not shown twice. */
  key?: (row: T) => unknown
  /** False for a list that is first asked for by `refresh`. */
  immediate?: boolean
}

export type PagedList<T> = ReturnType<typeof usePagedList<T>>

/**
 * A list that loads page by page. The newest question wins: a refresh, a filter or a search gives up the
 * running call, and its late answer is dropped. A page that failed can be asked for again.
 */
export function usePagedList<T>(load: Load<T>, { limit = config.LIMIT, key, immediate = true }: PagedListOptions<T> = {}) {
  const items = shallowRef<T[]>([])
  const state = reactive({ loading: false, ended: false, failure: '', /** Answered at least once. */ answered: false, /** The page to ask for next. */ next: 1 })
  let call: AbortController | undefined

  async function ask(page: number, renewed = false) {
    call?.abort()
    const mine = (call = new AbortController())
    if (renewed) quietly(mine.signal)
    state.loading = true
    state.failure = ''
    try {
      const { data } = await load(page, mine.signal)
      if (mine !== call) return
      const rows = Array.isArray(data) ? data : (data?.list ?? [])
      const before = page === 1 ? [] : items.value
      const after = renewed && rows.length >= limit ? items.value.slice(limit) : []
      items.value = distinct([...before, ...rows, ...after], key)
      state.answered = true
      if (after.length) state.next = Math.floor(items.value.length / limit) + 1
      else {
        const pages = Array.isArray(data) ? undefined : data?.totalPage
        state.ended = pages === undefined ? rows.length < limit : page >= pages
        state.next = page + 1
      }
    } catch (failure) {
      if (mine !== call || wasGivenUp(failure)) return
      if (page > 1 || !items.value.length) state.failure = failureText(failure)
      else if (!renewed) showFailure(failure)
    }
    state.loading = false
  }

  const refresh = () => ask(1)
  const list = reactive({
    items,
    state,
    /** What tells rows apart, so that each keeps its own state when others come before it. */
    keyOf: (row: T) => key?.(row) as PropertyKey | undefined,
    /** The first page anew; when that fails, what is on view stays. */
    refresh,
    /** The first page anew, quietly and in its place: nobody loses theirs in the pages after it. */
    renew: () => ask(1, true),
    /** The next page, or the one that failed. */
    more: async () => {
      if (!state.loading && !state.ended) await ask(state.next)
    },
    /** Starts anew with nothing on view, as a changed filter or search does. */
    async restart() {
      items.value = []
      state.answered = state.ended = false
      state.next = 1
      await refresh()
    },
  })
  onScopeDispose(() => call?.abort())
  if (immediate) void refresh()
  return list
}

function distinct<T>(rows: T[], key?: (row: T) => unknown) {
  if (!key) return rows
  const known = new Set<unknown>()
  return rows.filter(row => !known.has(key(row)) && known.add(key(row)))
}
