import { t } from '@/locale/translator'
import { amountFault, amountIn } from '@/utils/text/amount'
import { decimalsOf } from '@/utils/text/currencySigns'
import { readRecord } from '@/utils/storage/cache'
import { currencyChoice } from '@/utils/text/money'

/** What a supplier asks for a product, as it is typed. */
export interface AskedPrice {
  type: 'single' | 'range' | 'negotiable'
  /** Of a range the lowest; else the only one. */
  min: string
  max: string
  /** Empty until one is chosen. */
  currency: string
}

/** In the currency that was chosen last. There is no other default: suppliers overlook it. */
export const freshPrice = (): AskedPrice => ({ type: 'single', min: '', max: '', currency: readRecord('supplierPublishCurrency', currencyChoice)?.code ?? '' })

/** What is wrong with it first. */
export function priceFault({ type, min, max, currency }: AskedPrice) {
  const decimals = decimalsOf(currency)
  if (type === 'negotiable') return undefined
  if (!currency) return t('supplierPub.currencyCodeRequired')
  if (!min.trim()) return t(type === 'range' ? 'supplierPub.minPriceRequired' : 'supplierPub.priceRequired')
  if (type === 'single') return amountFault(min, decimals)
  if (!max.trim()) return t('supplierPub.maxPriceRequired')
  const isTurned = Number(amountIn(max, decimals)) < Number(amountIn(min, decimals))
  return amountFault(min, decimals) ?? amountFault(max, decimals) ?? (isTurned ? t('supplierPub.priceOrder') : undefined)
}

/** As the server takes it. */
export function sentPrice({ type, min, max, currency }: AskedPrice) {
  const sent = (typed: string) => amountIn(typed, decimalsOf(currency))
  return { priceType: type, minPrice: sent(min), maxPrice: sent(max), currencyCode: currency }
}
