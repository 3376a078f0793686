import { getMyOrders, type Order } from '@/api/order'
import { createTourBooking, type TravelProductDetail } from '@/api/travel'
import { t } from '@/locale/translator'
import { usePendingSubmission } from '@/services/sending/pendingSubmission'
import { getBookingOrderId, openBookingCheckout } from '@/services/travel/bookingCheckout'
import { isPageOfCurrentUser, useAppStore } from '@/store/app'
import { useFormSubmission } from '@/utils/form/formSubmission'
import { usePage } from '@/utils/screen/page'
import { openPage } from '@/utils/screen/pageStack'
import { RefusedError } from '@/utils/server/errors'
import { getInitialValues, removePassportIds, toCheckoutData, toRequest, validateForm } from './bookingForm'

const openOrder = ({ orderId, currency }: Order, booking: { currency?: string }) =>
  openPage('/pages/users/ai_order_detail/index', { orderId, currency: currency || booking.currency })

/** The form with which a tour is booked. `book` opens the checkout, and resolves to true if the tour was booked. */
export function useBooking(tour: TravelProductDetail) {
  const store = useAppStore()
  const { page } = usePage()
  const { form, reset, clearErrors, fillUntouched, busy, submit } = useFormSubmission({
    getInitialValues,
    validate: validateForm,
    send: sendBooking,
    formId: tour.id,
    persist: removePassportIds,
  })
  /** After a booking, the form starts again without a date, and the terms stay accepted. */
  const prepareNextBooking = () => fillUntouched({ date: '', isAgreed: true })

  const submission = usePendingSubmission({
    kind: 'booking',
    fetchRows: async () => (await getMyOrders({ productType: 'TRAVEL' })).data,
    getKey: ({ orderId }) => String(orderId),
    getCreatedKey: (booking: Awaited<ReturnType<typeof createTourBooking>>['data']) =>
      String(getBookingOrderId(booking)),
    isMatch: ({ productId, amount }, note) =>
      String(productId ?? note.of) === note.of && (!amount || amount === note.amount),
    open: openOrder,
    // not `isAgreed`: after the form was closed, the terms must be accepted again
    getInput: () => ({ ...removePassportIds(form), isAgreed: undefined }),
    onArrived(isInputUnchanged) {
      if (!isInputUnchanged) return
      reset()
      clearErrors()
      prepareNextBooking()
    },
  })

  async function sendBooking(_: unknown, endSending: () => void) {
    // if the app is closed meanwhile, `submission` finds out whether the booking has arrived
    endSending()
    const userId = [store.uid, store.userInfo.uid].map(Number).find(id => id > 0)
    if (!userId) throw new RefusedError(t('travelProductDetail.userUnknown'))
    const request = toRequest(tour, form, userId)
    const outcome = await submission.send(
      { amount: request.totalAmount, currency: request.currency, of: request.productId },
      async () => {
        const { data } = await createTourBooking(request)
        // a response without an order id counts as lost: the booking is then searched in the user's orders
        if (getBookingOrderId(data) === undefined) throw new Error(t('commons.loadingFailed'))
        return data
      },
    )
    if (outcome.kind === 'earlier') return false
    if (isPageOfCurrentUser(page))
      openBookingCheckout(
        toCheckoutData(request, outcome.kind === 'answered' ? outcome.answer : { orderId: outcome.row.orderId }),
      )
    return true
  }

  async function book() {
    const isBooked = await submit()
    if (isBooked) prepareNextBooking()
    return isBooked
  }
  return { form, fillUntouched, busy, book }
}
