import { computed } from 'vue'
import { uploadPaymentCode } from '@/api/pictures'
import { extractCash, extractUser } from '@/api/promoter'
import { sendMoney } from '@/services/sending/sendMoney'
import { useFormSubmission } from '@/utils/form/formSubmission'
import { useUploads } from '@/utils/form/uploads'
import { useLoad } from '@/utils/load/load'
import { getErrorMessage, NotSentError } from '@/utils/server/errors'
import { getInitialValues, toRequest, validateForm } from './form'

/** The form with which a promoter requests a payout. `submit` resolves to true if the payout was requested. */
export function usePayout() {
  const payoutRules = useLoad(extractUser, { refetchOnShow: true })
  const currency = computed(() => payoutRules.data?.currency)
  const minAmount = computed(() => payoutRules.data?.minPrice ?? '0')

  /** Pictures of the user's QR codes for receiving money in WeChat and Alipay. */
  const paymentCodes = {
    weixin: useUploads({ max: 1, send: uploadPaymentCode }),
    alipay: useUploads({ max: 1, send: uploadPaymentCode }),
  }
  const { form, clearErrors, busy, submit } = useFormSubmission({
    getInitialValues,
    validate: form => validateForm(form, minAmount.value, currency.value),
    async send(form): Promise<boolean> {
      const paymentCode = form.way === 'bank' ? undefined : paymentCodes[form.way]
      const createRequest = () => toRequest(form, currency.value, paymentCode?.urls[0])
      const payout = { kind: 'payout', amount: Number(createRequest().money), currency: currency.value } as const
      const response = await sendMoney(payout, async () => {
        // `sendMoney` has stored its note by now: the app may be closed during the upload, and another payout requested
        await paymentCode?.sendAll(uploadPaymentCode).catch(error => {
          throw new NotSentError(getErrorMessage(error), { cause: error })
        })
        return extractCash(createRequest())
      })
      void payoutRules.refetchInBackground()
      return response !== undefined
    },
    pictures: { weixinCode: paymentCodes.weixin, alipayCode: paymentCodes.alipay },
    // payment details must not be stored on the device
    persist: false,
  })
  return { payoutRules, currency, minAmount, paymentCodes, form, clearErrors, busy, submit }
}
