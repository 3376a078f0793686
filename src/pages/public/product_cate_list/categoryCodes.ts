import type { PickerCategory, TradeCategory } from '@/api/trade'

/** Adds a code to each category, derived from its position: 302 is the second subcategory of the third category. */
export const addUniqueCode = (categories: readonly TradeCategory[], parentCode = 0, level = 1): PickerCategory[] =>
  categories.map(category => {
    const code = parentCode * 100 + category.place
    return { ...category, code, level, children: addUniqueCode(category.children, code, level + 1) }
  })
