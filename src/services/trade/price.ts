import { t } from '@/locale/translator'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { readRecord } from '@/utils/storage/cache'
import { currencyChoice } from '@/utils/text/money'

/** A product's price as entered in the form. */
export interface PriceInput {
  type: 'single' | 'range' | 'negotiable'
  /** The minimum of a range, or the single price. */
  min: string
  max: string
  /** Empty until selected. */
  currency: string
}

/** Preselects the last used currency. There is no other default, because suppliers would overlook it. */
export const createPriceInput = (): PriceInput => ({ type: 'single', min: '', max: '', currency: readRecord('supplierPublishCurrency', currencyChoice)?.code ?? '' })

/** Returns the first validation error. */
export function validatePrice({ type, min, max, currency }: PriceInput) {
  const decimals = getCurrencyDecimals(currency)
  if (type === 'negotiable') return undefined
  if (!currency) return t('supplierPub.currencyCodeRequired')
  if (!min.trim()) return t(type === 'range' ? 'supplierPub.minPriceRequired' : 'supplierPub.priceRequired')
  if (type === 'single') return validateAmount(min, decimals)
  if (!max.trim()) return t('supplierPub.maxPriceRequired')
  const isReversed = Number(parseAmount(max, decimals)) < Number(parseAmount(min, decimals))
  return validateAmount(min, decimals) ?? validateAmount(max, decimals) ?? (isReversed ? t('supplierPub.priceOrder') : undefined)
}

/** Converts the price to the server's format. */
export function toPriceRequest({ type, min, max, currency }: PriceInput) {
  const toAmount = (typed: string) => parseAmount(typed, getCurrencyDecimals(currency))
  return { priceType: type, minPrice: toAmount(min), maxPrice: toAmount(max), currencyCode: currency }
}
