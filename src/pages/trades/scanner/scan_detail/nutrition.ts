import type { NutritionFact } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

export interface Nutrient {
  name: string
  /** Includes the unit. */
  amount: string
  /** Percentage of the daily reference value, at most 100. */
  percent: number
  colour: string
}

/** Number of `--chart-…` colours in the theme. */
const CHART_COLOUR_COUNT = 6

/** Units for values without one. Nutrients that are not listed are in grams. */
const DEFAULT_UNITS: Record<string, string> = {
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

/** Returns the number in a text such as "1,420 kJ" or "5,1 g". */
function parseNumber(text = '') {
  const withoutThousands = text.replace(/([1-9]\d*),(?=\d{3}(?!\d))/g, '$1')
  return parseFloat(withoutThousands.replace(',', '.').replace(/[^\d.-]/g, '')) || 0
}

/** Returns the nutrients whose share of the daily reference value is known, the largest share first. */
export const toNutrients = (facts: NutritionFact[]) =>
  facts
    .filter(({ nutritionPercent = 0 }) => nutritionPercent > 0)
    .map(({ name = '', value, unit, nutritionPercent }, index): Nutrient => {
      const unitName = unit || (name && (DEFAULT_UNITS[name] ?? 'g'))
      return {
        name: translateValue('scanDetail.nutrition', name) ?? (name || t('scanDetail.nutrition.unknown')),
        amount: `${parseNumber(value)}${translateValue('scanDetail.units', unitName.toLowerCase()) ?? unitName}`,
        percent: Math.min(nutritionPercent!, 100),
        colour: `var(--chart-${(index % CHART_COLOUR_COUNT) + 1})`,
      }
    })
    .sort((a, b) => b.percent - a.percent)

/**
 * Returns the slices of the pie chart. Its full circle is 100 % of the daily value, or the sum of all percentages if
 * that is more.
 */
export function toPieSlices(nutrients: Nutrient[]) {
  const totalPercent = Math.max(
    100,
    nutrients.reduce((sum, { percent }) => sum + percent, 0),
  )
  return nutrients.map(({ percent, colour }) => ({
    share: percent / totalPercent,
    colour,
    label: `${Math.round(percent)}%`,
  }))
}
