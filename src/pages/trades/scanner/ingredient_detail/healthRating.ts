import type { IngredientDetail } from '@/api/scanner'
import { t, translateValue } from '@/locale/translator'

const DEGREES = ['VERY_LOW', 'LOW', 'MODERATE', 'HIGH', 'VERY_HIGH']

/**
 * The rated aspects, each with the names of its levels 1 to 5. A high `nutrientLevel` is good; for all other aspects a
 * low level is.
 */
const ASPECTS = {
  healthLevel: {
    label: 'ingredientDetail.healthLevelLabel',
    levelNames: ['HIGH_SAFETY', 'MODERATE_USE', 'LIMITED_USE', 'RISK_WARNING', 'PROHIBITED'],
  },
  calorieLevel: { label: 'ingredientDetail.calorieLevelLabel', levelNames: DEGREES },
  nutrientLevel: { label: 'ingredientDetail.nutrientLevelLabel', levelNames: DEGREES },
  processingLevel: {
    label: 'ingredientDetail.processingLevelLabel',
    levelNames: ['LEVEL_1', 'LEVEL_2', 'LEVEL_3', 'LEVEL_4', 'LEVEL_5'],
  },
  allergenRiskLevel: {
    label: 'ingredientDetail.allergenRiskLevelLabel',
    levelNames: ['NEGLIGIBLE', ...DEGREES.slice(1)],
  },
} as const
export type HealthAspect = keyof typeof ASPECTS

export const BEST_RATING = 5

/** Converts a level to a rating from 1 to 5, where 5 is always the best. Returns 0 if there is no valid level. */
export function toHealthRating(aspect: HealthAspect, level = 0) {
  const isRated = Number.isInteger(level) && level >= 1 && level <= BEST_RATING
  return isRated ? (aspect === 'nutrientLevel' ? level : BEST_RATING + 1 - level) : 0
}

export const getHealthLevelLabel = (aspect: HealthAspect, level = 0) =>
  translateValue(`ingredientDetail.${aspect}`, ASPECTS[aspect].levelNames[level - 1]) ??
  t(`ingredientDetail.${aspect}.UNKNOWN`)

/**
 * Returns the levels of all aspects that the server has rated. `bars` is how much the text says, from 1 to 5, whether
 * that is good or not: "High" is 4, "Very Healthy" 5. It is 0 for "Unknown".
 */
export const getHealthLevels = (ingredient: IngredientDetail) =>
  (Object.keys(ASPECTS) as HealthAspect[])
    .filter(aspect => ingredient[aspect])
    .map(aspect => {
      const rating = toHealthRating(aspect, ingredient[aspect])
      const isLowBest = aspect === 'calorieLevel' || aspect === 'allergenRiskLevel'
      return {
        aspect,
        label: t(ASPECTS[aspect].label),
        text: getHealthLevelLabel(aspect, ingredient[aspect]),
        bars: rating && isLowBest ? BEST_RATING + 1 - rating : rating,
      }
    })

/**
 * Returns how far the ratings are from the best on average: 0.0 is the best score, 4.0 the worst. An aspect without a
 * rating (0) counts like the best.
 */
export const comprehensiveScore = (ratings: number[]) =>
  (ratings.reduce((sum, rating) => sum + (rating && BEST_RATING - rating), 0) / ratings.length).toFixed(1)
