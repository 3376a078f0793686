interface PlacesOptions<T> {
  key: (row: T) => unknown
  limit: number
  hasLeft?: (row: T) => boolean
}

/**
 * Where the server has the rows of a list. With each renewal all of it is told anew, page by page, as the rows come to
 * view: what is new between two of them is put there, and what stands no longer between them leaves.
 */
export function createPlaces<T>({ key, limit, hasLeft = () => false }: PlacesOptions<T>) {
  const told = new Map<unknown, { page: number; nth: number }>()
  const asked = new Set<number>()
  /** Pages that hold nothing known, and stand next to none. */
  const tried = new Set<number>()
  /** As far as anybody knows. */
  let lastPage = Infinity
  const placeOf = (row?: T) => (row === undefined ? undefined : told.get(key(row)))

  /** The page on which a row must be, by the nearest one that the server has told of. */
  function pageOf(items: readonly T[], index: number) {
    let [above, below] = [index, index]
    while (above >= 0 && !placeOf(items[above]) && !placeOf(items[below])) [above, below] = [above - 1, below + 1]
    const near = placeOf(items[above]) ? above : below
    const { page, nth } = placeOf(items[near]) ?? { page: 1, nth: near }
    if (near === index) return page
    const between = items.slice(Math.min(near, index), Math.max(near, index)).filter(row => !hasLeft(row)).length
    return Math.min(page + Math.floor((nth + (near < index ? between : -between)) / limit), lastPage)
  }
  const isFree = (page: number) => page > 0 && !asked.has(page) && !tried.has(page)
  /** One that is not asked for yet, where a row is that may have moved a little. */
  const around = (page: number) => [page, page - 1, page + 1].find(isFree)

  return {
    /** Nothing that was told counts any more. */
    forget() {
      told.clear()
      asked.clear()
      tried.clear()
      lastPage = Infinity
    },
    /** A row before these has left, or is back: the server's pages hold others now. */
    move(rows: readonly T[], by: 1 | -1) {
      for (const row of rows) {
        const place = placeOf(row)
        if (!place) continue
        const nth = (place.page - 1) * limit + place.nth + by
        told.set(key(row), { page: Math.floor(nth / limit) + 1, nth: nth % limit })
      }
      asked.clear()
    },

    /** The rows with a page of them in its place. */
    put(items: T[], rows: readonly T[], page: number, isLast: boolean) {
      const indexes = new Map(items.map((row, index) => [key(row), index]))
      const known = rows.map(row => indexes.get(key(row)) ?? -1)
      const fresh = new Set(rows.map(key))
      const others = (from: number, to?: number) => items.slice(from, to).filter(row => !fresh.has(key(row)))
      const isOld = (index: number) => index >= 0 && index < items.length && !placeOf(items[index])

      const sorted = known.filter(index => index >= 0).sort((a, b) => a - b)
      const middle = sorted[sorted.length >> 1]
      const isAfterKnown = page === 1 || asked.has(page - 1)
      if (isLast) lastPage = rows.length ? page : page - 1
      if (middle === undefined && items.length && !isAfterKnown && !asked.has(page + 1) && lastPage !== page) {
        tried.add(page)
        return items
      }
      tried.clear()
      // between what the server has before it and after it
      const before = items.findLastIndex(row => (placeOf(row)?.page ?? page) < page) + 1
      const next = items.findIndex(row => (placeOf(row)?.page ?? page) > page)
      const after = next < 0 ? items.length : next
      let start =
        page === 1
          ? 0
          : middle === undefined
            ? isAfterKnown
              ? before
              : after
            : Math.min(
                Math.max(
                  before,
                  sorted.find(index => middle - index <= limit)!,
                ),
                after,
              )
      while (asked.has(page - 1) && isOld(start - 1)) start--

      let end = start
      const result: T[] = []
      const pass = (to: number) => {
        result.push(...others(end, to).filter(hasLeft))
        end = to
      }
      for (const [nth, row] of rows.entries()) {
        const index = known[nth]!
        // one that comes from far, or past others, has moved: what stands between has not gone
        const hasMoved = index < end || index - end > limit || known.some((other, later) => later > nth && other >= end && other < index)
        if (!hasMoved) pass(index + 1)
        result.push(row)
      }
      if (isLast) pass(items.length)
      else while (asked.has(page + 1) && isOld(end)) pass(end + 1)

      // some servers send their last page for ever
      if ((placeOf(items.at(-1))?.page ?? page) < page && !known.includes(-1)) lastPage = page
      rows.forEach((row, nth) => told.set(key(row), { page, nth }))
      asked.add(page)
      return [...others(0, start), ...distinct(result, key), ...others(end)]
    },

    /** The page to ask for after the last row: first its own, where that may have changed. */
    next(items: readonly T[]) {
      const last = items.length - 1
      let page = last < 0 ? 1 : pageOf(items, last)
      if (!placeOf(items[last])) page = around(page) ?? page
      while (!isFree(page)) page++
      return page
    },
    isBeyond: (page: number) => page > lastPage,

    /** The page to ask for what is on view, where that may have changed. */
    old(items: readonly T[], seen: readonly T[]) {
      for (const [nth, row] of seen.entries()) {
        const index = items.findIndex(one => key(one) === key(row))
        if (index < 0 || hasLeft(row)) continue
        const page = pageOf(items, index)
        const above = placeOf(seen[nth - 1])?.page ?? page
        const wanted = !placeOf(row) ? around(page) : above + 1 < page && isFree(above + 1) && above + 1
        if (wanted) return wanted
      }
      return undefined
    },
  }
}

function distinct<T>(rows: T[], key: (row: T) => unknown) {
  const known = new Set<unknown>()
  return rows.filter(row => !known.has(key(row)) && known.add(key(row)))
}
