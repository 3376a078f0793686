import { t } from '@/locale/translator'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { readRecord } from '@/utils/storage/cache'
import { currencyChoiceSchema } from '@/utils/text/money'

/** A product's price as the supplier enters it. */
export interface PriceInput {
  type: 'single' | 'range' | 'negotiable'
  /** The minimum of a range, or the single price. */
  min: string
  max: string
  /** The currency's code; empty until one is selected. */
  currency: string
}

/**
 * Returns an empty price in the currency that was last used. The first time, none is selected, because suppliers would
 * overlook a wrong one.
 */
export const getInitialPrice = (): PriceInput => ({
  type: 'single',
  min: '',
  max: '',
  currency: readRecord('supplierPublishCurrency', currencyChoiceSchema)?.code ?? '',
})

/** Returns an error message, or undefined if the price is valid. */
export function validatePrice({ type, min, max, currency }: PriceInput) {
  const decimals = getCurrencyDecimals(currency)
  if (type === 'negotiable') return undefined
  if (!currency) return t('supplierPub.currencyCodeRequired')
  if (!min.trim()) return t(type === 'range' ? 'supplierPub.minPriceRequired' : 'supplierPub.priceRequired')
  if (type === 'single') return validateAmount(min, decimals)
  if (!max.trim()) return t('supplierPub.maxPriceRequired')
  const isReversed = Number(parseAmount(max, decimals)) < Number(parseAmount(min, decimals))
  return (
    validateAmount(min, decimals) ??
    validateAmount(max, decimals) ??
    (isReversed ? t('supplierPub.priceOrder') : undefined)
  )
}

/** Converts the price to the server's format. */
export function toPriceRequest({ type, min, max, currency }: PriceInput) {
  const toAmount = (typed: string) => parseAmount(typed, getCurrencyDecimals(currency))
  return { priceType: type, minPrice: toAmount(min), maxPrice: toAmount(max), currencyCode: currency }
}
