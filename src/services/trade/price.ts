import { t } from '@/locale/translator'
import { validateAmount, parseAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { readRecord } from '@/utils/storage/cache'
import { currencyChoice } from '@/utils/text/money'

/** What a supplier asks for a product, as it is typed. */
export interface PriceInput {
  type: 'single' | 'range' | 'negotiable'
  /** Of a range the lowest; else the only one. */
  min: string
  max: string
  /** Empty until one is chosen. */
  currency: string
}

/** In the currency that was chosen last. There is no other default: suppliers overlook it. */
export const createPriceInput = (): PriceInput => ({ type: 'single', min: '', max: '', currency: readRecord('supplierPublishCurrency', currencyChoice)?.code ?? '' })

/** What is wrong with it first. */
export function validatePrice({ type, min, max, currency }: PriceInput) {
  const decimals = getCurrencyDecimals(currency)
  if (type === 'negotiable') return undefined
  if (!currency) return t('supplierPub.currencyCodeRequired')
  if (!min.trim()) return t(type === 'range' ? 'supplierPub.minPriceRequired' : 'supplierPub.priceRequired')
  if (type === 'single') return validateAmount(min, decimals)
  if (!max.trim()) return t('supplierPub.maxPriceRequired')
  const isTurned = Number(parseAmount(max, decimals)) < Number(parseAmount(min, decimals))
  return validateAmount(min, decimals) ?? validateAmount(max, decimals) ?? (isTurned ? t('supplierPub.priceOrder') : undefined)
}

/** As the server takes it. */
export function toPriceRequest({ type, min, max, currency }: PriceInput) {
  const sent = (typed: string) => parseAmount(typed, getCurrencyDecimals(currency))
  return { priceType: type, minPrice: sent(min), maxPrice: sent(max), currencyCode: currency }
}
