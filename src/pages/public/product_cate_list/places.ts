import type { PickerCategory, TradeCategory } from '@/api/trade'

/** Numbers categories by their places: the second beneath the third of the top is 302. */
export const addUniqueCode = (nodes: readonly TradeCategory[], parent = 0, level = 1): PickerCategory[] =>
  nodes.map(node => {
    const code = parent * 100 + node.place
    return { ...node, code, level, children: addUniqueCode(node.children, code, level + 1) }
  })
