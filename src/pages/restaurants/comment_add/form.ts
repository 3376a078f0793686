import type { Id } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { getUserCurrentCity, isCityInChina } from '@/services/place/currentCity'
import type { FormErrors } from '@/utils/form/validation'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'

export const SCORE_FIELDS = ['foodScore', 'serviceScore', 'environmentScore'] as const
/** 1 to 5 stars for each field; 0 if the user has not rated it yet. */
export type ReviewScores = Record<(typeof SCORE_FIELDS)[number], number>

export const getInitialValues = () => ({
  foodScore: 0,
  serviceScore: 0,
  environmentScore: 0,
  price: '',
  comment: '',
  /** The id of the review, once the server has created it and only photos remain to be uploaded. */
  id: undefined as Id | undefined,
})

/** Plausible prices of a meal in yuan. */
const YUAN_PRICE = { default: 50, min: 10, max: 500 }

/** Whether the currency symbol means yuan. The yen has the same symbol, so the current city decides. */
export function isYuan(priceSymbol: string) {
  const city = getUserCurrentCity()
  return /^([¥￥元]|CNY|RMB)$/i.test(priceSymbol) && (!city || isCityInChina(city) !== false)
}

/** Restaurants have a currency symbol but no currency code, so the default decimals apply. */
const PRICE_DECIMALS = getCurrencyDecimals()
/** Returns the typed price, or 0 if it is missing, invalid or ambiguous. */
export const parsePrice = (input: string) => Number(parseAmount(input, PRICE_DECIMALS))
/** Returns an error message if the amount is ambiguous, such as "1.234". */
export const validatePrice = (input: string) => validateAmount(input, PRICE_DECIMALS, '')

/**
 * Returns the price to submit, or an empty string if there is none. Prices in yuan are limited to a plausible range.
 */
export function getPlausiblePrice(input: string, isYuan: boolean): number | '' {
  if (!input.trim()) return ''
  const price = parsePrice(input)
  if (!isYuan) return price > 0 ? price : ''
  return price > 0 ? Math.min(YUAN_PRICE.max, Math.max(YUAN_PRICE.min, price)) : YUAN_PRICE.default
}

export const getAverageScore = (scores: ReviewScores) =>
  Math.round(SCORE_FIELDS.reduce((sum, key) => sum + scores[key], 0) / SCORE_FIELDS.length)

export function validateForm({ comment, price, ...scores }: ReturnType<typeof getInitialValues>) {
  const errors: FormErrors = { price: validatePrice(price) }
  if (!comment.trim()) errors.comment = t('restaurantReviews.commentRequired')
  for (const key of SCORE_FIELDS)
    if (!scores[key]) errors[key] = t('restaurantReviews.scoreRequired', { scoreType: t(`restaurantReviews.${key}`) })
  return errors
}
