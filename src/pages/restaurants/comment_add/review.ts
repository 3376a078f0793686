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

/** Prices in yuan are held to what a meal there costs. */
const YUAN = { usual: 50, lowest: 10, highest: 500 }

/** Yen have the same sign: the city tells which it is. */
export function isYuan(priceSymbol: string) {
  const city = getUserCurrentCity()
  return /^([¥￥元]|CNY|RMB)$/i.test(priceSymbol) && (!city || isCityInChina(city) !== false)
}

/** A restaurant names no currency beside its sign. */
const DECIMALS = getCurrencyDecimals()
export const priceIn = (typed: string) => Number(parseAmount(typed, DECIMALS))
/** The question which of two prices was meant. */
export const priceFault = (typed: string) => validateAmount(typed, DECIMALS, '')

/** What a typed price counts as; nothing where none was typed. */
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
