import { computed } from 'vue'
import { uploadPaymentCode } from '@/api/pictures'
import { extractCash, extractUser, getRecordApi } from '@/api/promoter'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { fetchNewestRows } from '@/services/sending/rows'
import { useFormSubmission } from '@/utils/form/formSubmission'
import { useUploads } from '@/utils/form/uploads'
import { useLoad } from '@/utils/load/load'
import { getInitialValues, toRequest, validateForm } from './form'

/** The form with which a promoter requests a payout. `submit` resolves to true if the payout was requested. */
export function usePayout() {
  const payoutRules = useLoad(extractUser)
  const currency = computed(() => payoutRules.data?.currency)
  const minAmount = computed(() => payoutRules.data?.minPrice ?? '0')

  /** Pictures of the user's QR codes for receiving money in WeChat and Alipay. */
  const paymentCodes = {
    weixin: useUploads({ max: 1, send: uploadPaymentCode }),
    alipay: useUploads({ max: 1, send: uploadPaymentCode }),
  }
  const { form, reset, clearErrors, busy, submit } = useFormSubmission({
    getInitialValues,
    validate: form => validateForm(form, minAmount.value, currency.value),
    async send(form): Promise<boolean> {
      // they name the currency
      if (!payoutRules.data) await payoutRules.refetchInBackground()
      const paymentCode = form.way === 'bank' ? undefined : paymentCodes[form.way]
      if (paymentCode) await paymentCode.keepUntilDone(paymentCode.sendAll(uploadPaymentCode))
      const request = toRequest(form, currency.value, paymentCode?.urls[0])
      const outcome = await submission.send({ amount: Number(request.money), currency: currency.value }, () =>
        extractCash(request),
      )
      return outcome.kind !== 'earlier'
    },
    pictures: { weixinCode: paymentCodes.weixin, alipayCode: paymentCodes.alipay },
  })

  /** Sends payout requests. If a response is lost, finds out from the list of payouts whether the request arrived. */
  const submission = usePendingSubmission({
    kind: 'payout',
    fetchRows: pages => fetchNewestRows(getRecordApi, pages),
    getKey: ({ createTime = '', extractPrice }) => `${createTime} ${extractPrice}`,
    isMatch: ({ extractPrice }, { amount }) => Number(extractPrice) === amount,
    getInput: (): unknown => form,
    onArrived(isInputUnchanged) {
      void payoutRules.refetchInBackground()
      if (!isInputUnchanged) return
      reset()
      clearErrors()
    },
  })
  return { payoutRules, currency, minAmount, paymentCodes, form, clearErrors, busy, submit }
}
