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

const COLOUR_COUNT = 6

/** Units to use if the server provides none; all others are in grams. */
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

/** Returns the number in a text such as "1,420 kJ". */
const parseNumber = (text = '') => parseFloat(text.replace(/[^\d.-]/g, '')) || 0

/** Returns the nutrients with a share of the daily value, largest first. */
export const nutrientsOf = (facts: NutritionFact[]) =>
  facts
    .filter(({ nutritionPercent = 0 }) => nutritionPercent > 0)
    .map(({ name = '', value, unit, nutritionPercent }, index): Nutrient => {
      const unitName = unit || (name && (UNITS[name] ?? 'g'))
      return {
        name: translateValue('scanDetail.nutrition', name) ?? (name || t('scanDetail.nutrition.unknown')),
        amount: `${parseNumber(value)}${translateValue('scanDetail.units', unitName.toLowerCase()) ?? unitName}`,
        percent: Math.min(nutritionPercent!, 100),
        colour: `var(--chart-${(index % COLOUR_COUNT) + 1})`,
      }
    })
    .sort((a, b) => b.percent - a.percent)

/** The full circle is the daily value, or the sum of all shares if that is larger. */
export function slicesOf(nutrients: Nutrient[]) {
  const whole = Math.max(
    100,
    nutrients.reduce((sum, { percent }) => sum + percent, 0),
  )
  return nutrients.map(({ percent, colour }) => ({ share: percent / whole, colour, label: `${Math.round(percent)}%` }))
}
