import { t } from '@/locale/translator'
import { parseAmount, validatePaymentAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { formatMoney } from '@/utils/text/money'

/** The maximum amount of one recharge. */
const MAX_RECHARGE_AMOUNT = 50_000

/**
 * Converts an entered amount to a number, or to 0 if it is invalid. The currency's decimals decide whether "1.500" is
 * ambiguous: see `parseAmount`.
 */
export const parsePrice = (input: string, currency?: string) =>
  Number(parseAmount(input, getCurrencyDecimals(currency)))

/** Returns the error message for the amount of a recharge, or a falsy value if it is valid. */
export function validateRechargeAmount(input: string, currency?: string) {
  if (input.trim().startsWith('-')) return t('usersPayment.amountCannotBeZero')
  const error = validatePaymentAmount(input, getCurrencyDecimals(currency), t('usersPayment.amountMustBeNumber'))
  if (error) return error
  const price = parsePrice(input, currency)
  if (!price) return t('usersPayment.amountCannotBeZero')
  return (
    price > MAX_RECHARGE_AMOUNT &&
    t('usersPayment.amountMaxValue', { max: formatMoney(MAX_RECHARGE_AMOUNT, currency, { short: true }) })
  )
}

/** Returns the error message for the amount of a transfer from the commission to the balance. */
export const validateTransferAmount = (input: string, currency?: string) =>
  validatePaymentAmount(input, getCurrencyDecimals(currency), t('usersPayment.enterAmount'))
