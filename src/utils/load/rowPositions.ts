interface RowPositionsOptions<T> {
  key: (row: T) => unknown
  /** Rows in a full page. */
  limit: number
  /** Whether a row stays visible although it is no longer in the server's list. */
  isRemovedOnServer?: (row: T) => boolean
}

/**
 * Updates a visible list page by page after rows were added or deleted on the server. A reload loads the first page at
 * once, and each other page when its rows become visible. Until then the list also contains stale rows, whose page can
 * only be estimated. For example, with three rows a page, X was added and C deleted:
 *
 *     visible list           A B C D E F
 *     on the server          X A B D E F
 *     page 1 is X A B        X A B C D E F    C is stale: it may have moved to page 2
 *     page 2 is D E F        X A B D E F      C is not on page 2 either, so it was deleted
 */
export function createRowPositions<T>({ key, limit, isRemovedOnServer = () => false }: RowPositionsOptions<T>) {
  /** The position of each row on the server, except for stale rows. */
  const positions = new Map<unknown, { page: number; index: number }>()
  const loadedPages = new Set<number>()
  /** Loaded pages that share no row with the list and are next to no loaded page, so their place is unknown. */
  const unplacedPages = new Set<number>()
  /** The last page, once known. */
  let lastPage = Infinity

  const getPosition = (row?: T) => (row === undefined ? undefined : positions.get(key(row)))
  const isStale = (row?: T) => row !== undefined && !getPosition(row)
  const canLoad = (page: number) => page > 0 && !loadedPages.has(page) && !unplacedPages.has(page)

  /** Estimates the page of a row from the nearest row whose position is known. */
  function estimatePage(items: readonly T[], index: number) {
    // searches upwards and downwards at the same time
    let [above, below] = [index, index]
    while (above >= 0 && !getPosition(items[above]) && !getPosition(items[below]))
      [above, below] = [above - 1, below + 1]
    const nearest = getPosition(items[above]) ? above : below
    const known = getPosition(items[nearest]) ?? { page: 1, index: nearest }
    if (nearest === index) return known.page
    const distance = items
      .slice(Math.min(nearest, index), Math.max(nearest, index))
      .filter(row => !isRemovedOnServer(row)).length
    return Math.min(known.page + Math.floor((known.index + (nearest < index ? distance : -distance)) / limit), lastPage)
  }

  /** Returns a page that may contain a stale row: the estimated one or, if that is already loaded, one next to it. */
  const findLoadablePage = (estimatedPage: number) =>
    [estimatedPage, estimatedPage - 1, estimatedPage + 1].find(canLoad)

  /**
   * Returns the index at which a page begins: after the rows of earlier pages and before those of later ones.
   * @param indexes the current indexes of the page's rows, without new ones.
   */
  function findStart(items: readonly T[], page: number, indexes: readonly number[]) {
    if (page === 1) return 0
    const getPage = (row: T) => getPosition(row)?.page ?? page
    const earliest = items.findLastIndex(row => getPage(row) < page) + 1
    const nextRow = items.findIndex(row => getPage(row) > page)
    const latest = nextRow < 0 ? items.length : nextRow
    if (!indexes.length) return loadedPages.has(page - 1) ? earliest : latest
    // rows that have moved to this page on the server may still be far away in the list: ignores those far from the
    // median
    const sorted = indexes.toSorted((a, b) => a - b)
    const middle = sorted[sorted.length >> 1]!
    const first = sorted.find(index => middle - index <= limit)!
    return Math.min(Math.max(earliest, first), latest)
  }

  return {
    /** Makes all rows stale. */
    reset() {
      positions.clear()
      loadedPages.clear()
      unplacedPages.clear()
      lastPage = Infinity
    },

    /** Shifts the positions of these rows by one, because a row before them was removed (-1) or restored (1). */
    shift(rows: readonly T[], by: 1 | -1) {
      for (const row of rows) {
        const position = getPosition(row)
        if (!position) continue
        const index = (position.page - 1) * limit + position.index + by
        positions.set(key(row), { page: Math.floor(index / limit) + 1, index: index % limit })
      }
      // the page boundaries on the server have moved
      loadedPages.clear()
    },

    /** Returns the list with a page from the server merged into it. */
    mergePage(items: T[], rows: readonly T[], page: number, isLast: boolean) {
      // some lists limit the groups in a page, not the rows: see `useRecords`
      limit = Math.max(limit, rows.length)
      const indexByKey = new Map(items.map((row, index) => [key(row), index]))
      /** The current index of each row; -1 for a new one. */
      const indexes = rows.map(row => indexByKey.get(key(row)) ?? -1)
      const knownIndexes = indexes.filter(index => index >= 0)
      if (isLast) lastPage = rows.length ? page : page - 1

      const isConnected =
        knownIndexes.length > 0 ||
        !items.length ||
        page === 1 ||
        page === lastPage ||
        loadedPages.has(page - 1) ||
        loadedPages.has(page + 1)
      if (!isConnected) {
        unplacedPages.add(page)
        return items
      }
      unplacedPages.clear()

      let start = findStart(items, page, knownIndexes)
      // stale rows between two loaded pages are gone
      while (loadedPages.has(page - 1) && isStale(items[start - 1])) start--

      const pageKeys = new Set(rows.map(key))
      const withoutPage = (from: number, to?: number) => items.slice(from, to).filter(row => !pageKeys.has(key(row)))
      /** The old rows from `start` to this index are replaced by the page. */
      let end = start
      const merged: T[] = []
      const replaceUntil = (index: number) => {
        merged.push(...withoutPage(end, index).filter(isRemovedOnServer))
        end = index
      }
      rows.forEach((row, rowIndex) => {
        const index = indexes[rowIndex]!
        // if a row is new or has moved (from far away, or from below later rows of the page), the old rows above it
        // were not deleted
        const hasMoved =
          index < end ||
          index - end > limit ||
          indexes.some((otherIndex, otherRow) => otherRow > rowIndex && otherIndex >= end && otherIndex < index)
        if (!hasMoved) replaceUntil(index + 1)
        merged.push(row)
      })
      if (isLast) replaceUntil(items.length)
      else while (loadedPages.has(page + 1) && isStale(items[end])) replaceUntil(end + 1)

      // some endpoints repeat the last page for every later one
      if ((getPosition(items.at(-1))?.page ?? page) < page && !indexes.includes(-1)) lastPage = page
      rows.forEach((row, index) => positions.set(key(row), { page, index }))
      loadedPages.add(page)
      return [...withoutPage(0, start), ...removeDuplicates(merged, key), ...withoutPage(end)]
    },

    /**
     * Returns the page to load at the end of the list: that of the last row if it is stale, or else the one after it.
     */
    nextPage(items: readonly T[]) {
      const last = items.length - 1
      let page = last < 0 ? 1 : estimatePage(items, last)
      if (!getPosition(items[last])) page = findLoadablePage(page) ?? page
      while (!canLoad(page)) page++
      return page
    },
    isPastEnd: (page: number) => page > lastPage,

    /** Returns the first page to reload for the visible rows, or undefined if they are up to date. */
    findStalePage(items: readonly T[], visible: readonly T[]) {
      for (const [visibleIndex, row] of visible.entries()) {
        const index = items.findIndex(item => key(item) === key(row))
        if (index < 0 || isRemovedOnServer(row)) continue
        const page = estimatePage(items, index)
        if (isStale(row)) {
          const loadablePage = findLoadablePage(page)
          if (loadablePage) return loadablePage
          continue
        }
        // a page between this row and the one above it was never loaded
        const pageAbove = getPosition(visible[visibleIndex - 1])?.page ?? page
        if (pageAbove + 1 < page && canLoad(pageAbove + 1)) return pageAbove + 1
      }
      return undefined
    },
  }
}

/** Removes rows whose key occurred before. */
function removeDuplicates<T>(rows: T[], key: (row: T) => unknown) {
  const seenKeys = new Set<unknown>()
  return rows.filter(row => !seenKeys.has(key(row)) && seenKeys.add(key(row)))
}
