import type { PayoutRequest } from '@/api/promoter'
import { t } from '@/locale/translator'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import { parseAmount, validatePaymentAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { money } from '@/utils/text/money'

/** Each payout method has its own fields, which keep their values when another method is selected. */
export const freshForm = () => ({
  way: 'bank' as PayoutRequest['extractType'],
  bank: { name: '', cardum: '', bankName: '', money: '' },
  weixin: { name: '', money: '' },
  alipay: { name: '', money: '' },
})
export type PayoutForm = ReturnType<typeof freshForm>

function validateMoney(typed: string, least: string, currency?: string) {
  if (!typed.trim()) return t('cashWithdrawal.enterWithdrawAmount')
  const decimals = getCurrencyDecimals(currency)
  const inCents = decimals === 2 ? t('cashWithdrawal.amountTwoDecimal') : undefined
  const fault = validatePaymentAmount(typed, decimals, inCents, inCents)
  return fault ?? (Number(parseAmount(typed, decimals)) < Number(least) && t('cashWithdrawal.tooLittle', { amount: money(least, currency) }))
}

/** `least` is the minimum payout. */
export const faultsOf = ({ way, bank, weixin, alipay }: PayoutForm, least: string, currency?: string) => {
  const amount = validateMoney({ bank, weixin, alipay }[way].money, least, currency)
  if (way === 'weixin') return { account: !weixin.name.trim() && t('cashWithdrawal.enterWeChatAccount'), amount }
  if (way === 'alipay') return { account: !alipay.name.trim() && t('cashWithdrawal.enterAlipayAccount'), amount }
  return {
    holder: !bank.name.trim() && t('cashWithdrawal.enterCardHolderName'),
    card: !bank.cardum.trim() && t('cashWithdrawal.enterCardNumber'),
    bank: !bank.bankName && t('cashWithdrawal.selectBank'),
    amount,
  }
}

/** `code` is the URL of the user's payment QR code; it may be empty. */
export function requestOf({ way, bank, weixin, alipay }: PayoutForm, currency?: string, code = ''): PayoutRequest {
  const amountOf = (typed: string) => parseAmount(typed, getCurrencyDecimals(currency))
  if (way === 'bank')
    return { extractType: way, name: bank.name.trim(), cardum: toLatinDigits(bank.cardum).replace(/[\s-]/g, ''), bankName: bank.bankName, money: amountOf(bank.money) }
  const { name, money: typed } = way === 'weixin' ? weixin : alipay
  const account = { name: name.trim(), money: amountOf(typed), qrcodeUrl: code }
  return way === 'weixin' ? { extractType: way, ...account, wechat: account.name } : { extractType: way, ...account, alipayCode: account.name }
}
