import { t } from '@/locale/translator'
import { commonDigits } from '@/utils/form/authIdentifier'
import type { Faults } from '@/utils/form/faults'

export const SCORES = ['foodScore', 'serviceScore', 'environmentScore'] as const
/** From 1 to 5 stars each; 0 while unrated. */
export type Scores = Record<(typeof SCORES)[number], number>

const USUAL_PRICE = 50
const LOWEST_PRICE = 10
const HIGHEST_PRICE = 500

/** A number as keyboards of other languages write it. */
export const amount = (typed: string) => commonDigits(typed).replace(/[,٫]/g, '.')

/** What a typed price counts as. */
export function likelyPrice(typed: string) {
  const price = Number(typed)
  return price > 0 ? Math.min(HIGHEST_PRICE, Math.max(LOWEST_PRICE, price)) : USUAL_PRICE
}

export const meanScore = (scores: Scores) => Math.round(SCORES.reduce((sum, key) => sum + scores[key], 0) / SCORES.length)

export function faultsOf(scores: Scores, comment: string) {
  const faults: Faults = {}
  if (!comment.trim()) faults.comment = t('restaurantReviews.commentRequired')
  for (const key of SCORES) if (!scores[key]) faults[key] = t('restaurantReviews.scoreRequired', { scoreType: t(`restaurantReviews.${key}`) })
  return faults
}
