import type { NutritionFact } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

export interface Nutrient {
  name: string
  /** With its unit. */
  amount: string
  /** Of the daily reference value, 100 at most. */
  percent: number
  colour: string
}

const COLOURS = 6

/** Where the server names no unit; all others are counted in grams. */
const UNITS: Record<string, string> = {
  energy_kj: 'kj',
  energy_kcal: 'kcal',
  sodium: 'mg',
  cholesterol: 'mg',
  calcium: 'mg',
  iron: 'mg',
  potassium: 'mg',
  vitamin_a: 'mcg',
  vitamin_c: 'mg',
  vitamin_d: 'mcg',
  vitamin_e: 'mg',
  vitamin_b12: 'mcg',
  magnesium: 'mg',
  zinc: 'mg',
}

/** The number in a text like "1,420 kJ". */
const amountIn = (text = '') => parseFloat(text.replace(/[^\d.-]/g, '')) || 0

/** What gives a share of the daily value, the largest share first. */
export const nutrientsOf = (facts: NutritionFact[]) =>
  facts
    .filter(({ nutritionPercent = 0 }) => nutritionPercent > 0)
    .map(({ name = '', value, unit, nutritionPercent }, index): Nutrient => {
      const unitName = unit || (name && (UNITS[name] ?? 'g'))
      return {
        name: translateValue('scanDetail.nutrition', name) ?? (name || t('scanDetail.nutrition.unknown')),
        amount: `${amountIn(value)}${translateValue('scanDetail.units', unitName.toLowerCase()) ?? unitName}`,
        percent: Math.min(nutritionPercent!, 100),
        colour: `var(--chart-${(index % COLOURS) + 1})`,
      }
    })
    .sort((a, b) => b.percent - a.percent)

/** The circle is the daily value; what exceeds it together shares the circle. */
export function slicesOf(nutrients: Nutrient[]) {
  const whole = Math.max(
    100,
    nutrients.reduce((sum, { percent }) => sum + percent, 0),
  )
  return nutrients.map(({ percent, colour }) => ({ share: percent / whole, colour, label: `${Math.round(percent)}%` }))
}
