import { t } from '@/locale/translator'
import { amountIn, paymentFault } from '@/utils/text/amount'
import { decimalsOf } from '@/utils/text/currencySigns'
import { money } from '@/utils/text/money'

/** What can be recharged at a time. */
const MOST = 50_000

export const priceIn = (typed: string, currency?: string) => Number(amountIn(typed, decimalsOf(currency)))

/** What is wrong with an amount that was typed to be recharged. */
export function rechargeFault(typed: string, currency?: string) {
  if (typed.trim().startsWith('-')) return t('usersPayment.amountCannotBeZero')
  const fault = paymentFault(typed, decimalsOf(currency), t('usersPayment.amountMustBeNumber'))
  if (fault) return fault
  const price = priceIn(typed, currency)
  if (!price) return t('usersPayment.amountCannotBeZero')
  return price > MOST && t('usersPayment.amountMaxValue', { max: money(MOST, currency, { short: true }) })
}

export const transferFault = (typed: string, currency?: string) => paymentFault(typed, decimalsOf(currency), t('usersPayment.enterAmount'))
