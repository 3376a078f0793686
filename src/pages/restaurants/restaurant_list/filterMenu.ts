import type { Id } from '@/api/restaurant'

/** An option of a filter menu. Its children are shown in the next column. */
export interface FilterOption {
  id: Id
  name: string
  child?: FilterOption[]
}

/** Returns the options of each visible column: those of the menu, then the children of each selected option. */
export function getVisibleColumns(options: readonly FilterOption[], selectedPath: readonly number[]) {
  const columns = [options]
  for (const index of selectedPath.slice(0, 2)) {
    const children = columns.at(-1)![index]?.child
    if (!children?.length) break
    columns.push(children)
  }
  return columns
}

export interface FilterMenu {
  title: string
  options: readonly FilterOption[]
  /** The index of the selected option in each column. */
  selectedPath: number[]
}

/**
 * Returns the path to the option with this id, or an empty path. Options with children cannot be selected themselves.
 */
function findPath(options: readonly FilterOption[], selectedId: Id): number[] {
  for (const [index, { id, child = [] }] of options.entries()) {
    const childPath = findPath(child, selectedId)
    if (childPath.length) return [index, ...childPath]
    // ids from a route are strings
    if (!child.length && String(id) === String(selectedId)) return [index]
  }
  return []
}

/** Creates a menu whose title is the name of its selected option, or `defaultTitle` until that option is loaded. */
export function createFilterMenu(options: readonly FilterOption[], selectedId: Id, defaultTitle: string): FilterMenu {
  const selectedPath = findPath(options, selectedId)
  const selectedOption = getVisibleColumns(options, selectedPath)[selectedPath.length - 1]?.[selectedPath.at(-1)!]
  return { title: selectedOption?.name ?? defaultTitle, options, selectedPath }
}
