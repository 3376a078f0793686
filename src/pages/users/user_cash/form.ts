import type { PayoutRequest } from '@/api/promoter'
import { t } from '@/locale/translator'
import { parseAmount, validatePaymentAmount } from '@/utils/text/amount'
import { getCurrencyDecimals } from '@/utils/text/currencySymbols'
import { formatMoney } from '@/utils/text/money'

/** Each payout method (`way`) has its own fields, so that their values are kept while another method is selected. */
export const getInitialValues = () => ({
  way: 'bank' as PayoutRequest['extractType'],
  bank: { name: '', cardum: '', bankName: '', money: '' },
  weixin: { name: '', money: '' },
  alipay: { name: '', money: '' },
})
export type PayoutFormValues = ReturnType<typeof getInitialValues>

function validateAmount(input: string, minAmount: string, currency?: string) {
  if (!input.trim()) return t('cashWithdrawal.enterWithdrawAmount')
  const decimals = getCurrencyDecimals(currency)
  const decimalsError = decimals === 2 ? t('cashWithdrawal.amountTwoDecimal') : undefined
  const error = validatePaymentAmount(input, decimals, decimalsError, decimalsError)
  return (
    error ??
    (Number(parseAmount(input, decimals)) < Number(minAmount) &&
      t('cashWithdrawal.tooLittle', { amount: formatMoney(minAmount, currency) }))
  )
}

export const validateForm = ({ way, bank, weixin, alipay }: PayoutFormValues, minAmount: string, currency?: string) => {
  const amount = validateAmount({ bank, weixin, alipay }[way].money, minAmount, currency)
  if (way === 'weixin') return { account: !weixin.name.trim() && t('cashWithdrawal.enterWeChatAccount'), amount }
  if (way === 'alipay') return { account: !alipay.name.trim() && t('cashWithdrawal.enterAlipayAccount'), amount }
  return {
    holder: !bank.name.trim() && t('cashWithdrawal.enterCardHolderName'),
    card: !bank.cardum.trim() && t('cashWithdrawal.enterCardNumber'),
    bank: !bank.bankName && t('cashWithdrawal.selectBank'),
    amount,
  }
}

/** `paymentCodeUrl` is the URL of a picture of the user's QR code for receiving money in WeChat or Alipay. */
export function toRequest(
  { way, bank, weixin, alipay }: PayoutFormValues,
  currency?: string,
  paymentCodeUrl = '',
): PayoutRequest {
  const parseMoney = (input: string) => parseAmount(input, getCurrencyDecimals(currency))
  if (way === 'bank')
    return {
      extractType: way,
      name: bank.name.trim(),
      cardum: bank.cardum.replace(/[\s\p{Pd}]/gu, ''),
      bankName: bank.bankName,
      money: parseMoney(bank.money),
    }
  const { name, money: accountAmount } = way === 'weixin' ? weixin : alipay
  const account = { name: name.trim(), money: parseMoney(accountAmount), qrcodeUrl: paymentCodeUrl }
  return way === 'weixin'
    ? { extractType: way, ...account, wechat: account.name }
    : { extractType: way, ...account, alipayCode: account.name }
}
