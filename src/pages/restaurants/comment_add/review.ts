import type { Id } from '@/api/restaurant'
import { t } from '@/locale/translator'
import { getUserCurrentCity, isCityInChina } from '@/services/place/currentCity'
import type { FormErrors } from '@/utils/form/validation'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'

export const SCORES = ['foodScore', 'serviceScore', 'environmentScore'] as const
/** From 1 to 5 stars each; 0 while unrated. */
export type Scores = Record<(typeof SCORES)[number], number>

export const freshForm = () => ({ foodScore: 0, serviceScore: 0, environmentScore: 0, price: '', comment: '', id: undefined as Id | undefined })

/** Prices in yuan are limited to a plausible range for a meal. */
const YUAN = { usual: 50, lowest: 10, highest: 500 }

/** The yen has the same symbol, so the current city decides. */
export function isYuan(priceSymbol: string) {
  const city = getUserCurrentCity()
  return /^([¥￥元]|CNY|RMB)$/i.test(priceSymbol) && (!city || isCityInChina(city) !== false)
}

/** Restaurants have a currency symbol but no currency code, so the default decimals apply. */
const DECIMALS = getCurrencyDecimals()
export const priceIn = (typed: string) => Number(parseAmount(typed, DECIMALS))
/** Returns an error if the amount is ambiguous, such as "1.234". */
export const priceFault = (typed: string) => validateAmount(typed, DECIMALS, '')

/** Returns the price to submit, or an empty string if none was entered. */
export function likelyPrice(typed: string, isYuan: boolean): number | '' {
  if (!typed.trim()) return ''
  const price = priceIn(typed)
  if (!isYuan) return price > 0 ? price : ''
  return price > 0 ? Math.min(YUAN.highest, Math.max(YUAN.lowest, price)) : YUAN.usual
}

export const meanScore = (scores: Scores) => Math.round(SCORES.reduce((sum, key) => sum + scores[key], 0) / SCORES.length)

export function faultsOf({ comment, price, ...scores }: ReturnType<typeof freshForm>) {
  const faults: FormErrors = { price: priceFault(price) }
  if (!comment.trim()) faults.comment = t('restaurantReviews.commentRequired')
  for (const key of SCORES) if (!scores[key]) faults[key] = t('restaurantReviews.scoreRequired', { scoreType: t(`restaurantReviews.${key}`) })
  return faults
}
