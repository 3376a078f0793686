import type { Ref } from 'vue'
import { getCommissionInfo, getRecordApi } from '@/api/promoter'
import { transferIn } from '@/api/wallet'
import { t } from '@/locale/translator'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { excludeRows, fetchNewestRows } from '@/services/sending/rows'
import { useAppStore } from '@/store/app'
import { useSubmit } from '@/utils/form/submit'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { $h } from '@/utils/text/exact'
import { formatMoney } from '@/utils/text/money'
import { addColon } from '@/utils/text/words'
import { parsePrice } from './amountValidation'

/**
 * Returns how the user's commission has changed. What has reduced it, except payouts, are transfers to the balance.
 * Both lists have no ids.
 */
async function fetchCommissionChanges(pages: number) {
  const [changes, payouts] = await Promise.all([
    fetchNewestRows(getCommissionInfo, pages),
    fetchNewestRows(getRecordApi, pages),
  ])
  const transfers = excludeRows(
    changes.filter(({ type }) => type !== 1),
    ({ updateTime, price }) => `${updateTime} ${price}`,
    payouts.map(({ createTime, extractPrice }) => `${createTime} ${extractPrice}`),
  )
  return changes.map(change => ({ ...change, isTransfer: transfers.includes(change) }))
}

interface Validation {
  validate: (field: 'transfer') => boolean
  clearErrors: () => void
}

/** Moves commission to the user's balance. `transfer` resolves to true if the amount was transferred. */
export function useTransfer(
  amount: Ref<string>,
  { validate, clearErrors }: Validation,
  currency: Readonly<Ref<string | undefined>>,
) {
  const store = useAppStore()
  const reloadUser = () => store.USERINFO().catch(error => console.warn('[Wallet] Not loaded:', error))

  /** Sends transfers. If a response is lost, finds out from the list of commissions whether the request arrived. */
  const submission = usePendingSubmission({
    kind: 'transfer',
    fetchRows: fetchCommissionChanges,
    getKey: ({ updateTime = '', price, isTransfer }) => `${updateTime} ${price}${isTransfer ? '' : ' other'}`,
    isMatch: ({ price, isTransfer }, note) => isTransfer && Number(price) === note.amount,
    getInput: () => amount.value,
    onArrived(isInputUnchanged) {
      void reloadUser()
      if (!isInputUnchanged) return
      amount.value = ''
      clearErrors()
    },
  })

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
    const outcome = await submission.send({ amount: price, currency: currency.value }, () => transferIn({ price }))
    // nothing was sent: the user has learnt of an earlier transfer first
    if (outcome.kind === 'earlier') return false
    store.changInfo({ amount1: 'brokeragePrice', amount2: remainingCommission })
    void reloadUser()
    return true
  })
  return { busy, transfer }
}
