import type { Ref } from 'vue'
import { transferIn } from '@/api/wallet'
import { t } from '@/locale/translator'
import { sendMoney } from '@/services/sending/sendMoney'
import { useAppStore } from '@/store/app'
import { useSubmit } from '@/utils/form/submit'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { $h } from '@/utils/text/exact'
import { formatMoney } from '@/utils/text/money'
import { addColon } from '@/utils/text/words'
import { parsePrice } from './amountValidation'

/** Moves commission to the user's balance. `transfer` resolves to true if the amount was transferred. */
export function useTransfer(
  amount: Ref<string>,
  validate: (field: 'transfer') => boolean,
  currency: Readonly<Ref<string | undefined>>,
) {
  const store = useAppStore()

  const { busy, submit: transfer } = useSubmit(async () => {
    if (!validate('transfer')) return false
    const price = parsePrice(amount.value, currency.value)
    const isConfirmed = await showModal({
      title: `${addColon(t('usersPayment.transferToBalance'))} ${formatMoney(price, currency.value)}`,
      content: t('usersPayment.confirmTransfer'),
    })
    if (!isConfirmed) {
      showToast(t('usersPayment.cancelled'))
      return false
    }
    const remainingCommission = $h.Sub(store.userInfo.brokeragePrice ?? 0, price)
    try {
      const sending = { kind: 'transfer', amount: price, currency: currency.value } as const
      if (!(await sendMoney(sending, () => transferIn({ price })))) return false
      store.changInfo({ amount1: 'brokeragePrice', amount2: remainingCommission })
      return true
    } finally {
      // after a lost response, the commission shows whether the request has arrived
      void store.USERINFO().catch(error => console.warn('[Wallet] Not loaded:', error))
    }
  })
  return { busy, transfer }
}
