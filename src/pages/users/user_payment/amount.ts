import { t } from '@/locale/translator'
import { paymentIn } from '@/utils/text/amount'
import { money, type MoneyCurrency } from '@/utils/text/money'

/** What can be recharged at a time. */
const MOST = 50_000

/** What is wrong with an amount that was typed to be recharged. */
export function rechargeFault(typed: string, currency: MoneyCurrency) {
  const amount = paymentIn(typed)
  if (Number.isNaN(amount)) return t('usersPayment.amountMustBeNumber')
  if (amount <= 0) return t('usersPayment.amountCannotBeZero')
  return amount > MOST && t('usersPayment.amountMaxValue', { max: money(MOST, currency, { short: true }) })
}

export const transferFault = (typed: string) => !(paymentIn(typed) >= 0) && t('usersPayment.enterAmount')
