import { t } from '@/locale/translator'
import { parseAmount, validatePaymentAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { money } from '@/utils/text/money'

/** The maximum amount of one recharge. */
const MAX_RECHARGE_AMOUNT = 50_000

export const priceIn = (typed: string, currency?: string) => Number(parseAmount(typed, getCurrencyDecimals(currency)))

/** Returns the validation error of a recharge amount. */
export function rechargeFault(typed: string, currency?: string) {
  if (typed.trim().startsWith('-')) return t('usersPayment.amountCannotBeZero')
  const fault = validatePaymentAmount(typed, getCurrencyDecimals(currency), t('usersPayment.amountMustBeNumber'))
  if (fault) return fault
  const price = priceIn(typed, currency)
  if (!price) return t('usersPayment.amountCannotBeZero')
  return price > MAX_RECHARGE_AMOUNT && t('usersPayment.amountMaxValue', { max: money(MAX_RECHARGE_AMOUNT, currency, { short: true }) })
}

export const transferFault = (typed: string, currency?: string) => validatePaymentAmount(typed, getCurrencyDecimals(currency), t('usersPayment.enterAmount'))
