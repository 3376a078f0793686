import type { PickerCategory, TradeCategory } from '@/api/trade'

/** Adds a code derived from the position: 302 is the second subcategory of the third category. */
export const addUniqueCode = (nodes: readonly TradeCategory[], parent = 0, level = 1): PickerCategory[] =>
  nodes.map(node => {
    const code = parent * 100 + node.place
    return { ...node, code, level, children: addUniqueCode(node.children, code, level + 1) }
  })
