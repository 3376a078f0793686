import type { Ingredient } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

const GRADES = ['VERY_LOW', 'LOW', 'MODERATE', 'HIGH', 'VERY_HIGH']

/** Rated aspects with the labels of levels 1 to 5. For nutrients higher is better, for all others lower. */
const ASPECTS = {
  healthLevel: { label: 'ingredientDetail.healthLevelLabel', words: ['HIGH_SAFETY', 'MODERATE_USE', 'LIMITED_USE', 'RISK_WARNING', 'PROHIBITED'] },
  calorieLevel: { label: 'ingredientDetail.calorieLevelLabel', words: GRADES },
  nutrientLevel: { label: 'ingredientDetail.nutrientLevelLabel', words: GRADES },
  processingLevel: { label: 'ingredientDetail.processingLevelLabel', words: ['LEVEL_1', 'LEVEL_2', 'LEVEL_3', 'LEVEL_4', 'LEVEL_5'] },
  allergenRiskLevel: { label: 'ingredientDetail.allergenRiskLevelLabel', words: ['NEGLIGIBLE', ...GRADES.slice(1)] },
} as const
export type Aspect = keyof typeof ASPECTS

export const BEST = 5

/** Returns 1 to 5, where 5 is best, or 0 if not rated. */
export function goodness(aspect: Aspect, level = 0) {
  const isRated = Number.isInteger(level) && level >= 1 && level <= BEST
  return isRated ? (aspect === 'nutrientLevel' ? level : BEST + 1 - level) : 0
}

export const levelText = (aspect: Aspect, level = 0) => translateValue(`ingredientDetail.${aspect}`, ASPECTS[aspect].words[level - 1]) ?? t(`ingredientDetail.${aspect}.UNKNOWN`)

/** Returns all levels present in the record. */
export const levelsOf = (ingredient: Ingredient) =>
  (Object.keys(ASPECTS) as Aspect[])
    .filter(aspect => ingredient[aspect])
    .map(aspect => ({ aspect, label: t(ASPECTS[aspect].label), text: levelText(aspect, ingredient[aspect]), goodness: goodness(aspect, ingredient[aspect]) }))

/** Returns the average distance from the best rating, from 0.0 to 4.0. Unrated aspects count as 0. */
export const comprehensiveScore = (values: number[]) => (values.reduce((sum, value) => sum + (value && BEST - value), 0) / values.length).toFixed(1)
