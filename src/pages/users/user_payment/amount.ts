import { t } from '@/locale/translator'
import { parseAmount, validatePaymentAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { money } from '@/utils/text/money'

/** What can be recharged at a time. */
const MOST = 50_000

export const priceIn = (typed: string, currency?: string) => Number(parseAmount(typed, getCurrencyDecimals(currency)))

/** What is wrong with an amount that was typed to be recharged. */
export function rechargeFault(typed: string, currency?: string) {
  if (typed.trim().startsWith('-')) return t('usersPayment.amountCannotBeZero')
  const fault = validatePaymentAmount(typed, getCurrencyDecimals(currency), t('usersPayment.amountMustBeNumber'))
  if (fault) return fault
  const price = priceIn(typed, currency)
  if (!price) return t('usersPayment.amountCannotBeZero')
  return price > MOST && t('usersPayment.amountMaxValue', { max: money(MOST, currency, { short: true }) })
}

export const transferFault = (typed: string, currency?: string) => validatePaymentAmount(typed, getCurrencyDecimals(currency), t('usersPayment.enterAmount'))
