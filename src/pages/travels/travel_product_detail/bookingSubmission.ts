import { createTourBooking } from '@/api/tourBooking'
import type { TravelProductDetail } from '@/api/travel'
import { t } from '@/locale/translator'
import { openBookingCheckout } from '@/services/travel/bookingCheckout'
import { isPageOfCurrentUser, useAppStore } from '@/store/app'
import { useFormSubmission } from '@/utils/form/formSubmission'
import { showToast } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getTopPage } from '@/utils/screen/pageStack'
import { RefusedError } from '@/utils/server/errors'
import { getInitialValues, removePassportIds, toCheckoutData, toRequest, validateForm } from './bookingForm'

/**
 * The form with which a tour is booked. `book` opens the checkout, unless the user has closed the form or left by then,
 * and resolves to true if the tour was booked.
 */
export function useBooking(getTour: () => TravelProductDetail, isOpen = () => true) {
  const store = useAppStore()
  const { page } = usePage()
  const { form, fillUntouched, busy, submit } = useFormSubmission({
    getInitialValues,
    validate: validateForm,
    send: sendBooking,
    formId: getTour().id,
    persist: removePassportIds,
  })

  async function sendBooking() {
    const userId = [store.uid, store.userInfo.uid].map(Number).find(id => id > 0)
    if (!userId) throw new RefusedError(t('travelProductDetail.userUnknown'))
    const request = toRequest(getTour(), form, userId)
    const { data } = await createTourBooking(request)
    if (!isPageOfCurrentUser(page)) return true
    if (getTopPage() === page && isOpen()) openBookingCheckout(toCheckoutData(request, data))
    else showToast({ text: t('orderConfirm.bookingWaits'), duration: 4000 })
    return true
  }

  async function book() {
    const isBooked = await submit()
    // the next booking starts without a date, and the terms stay accepted
    if (isBooked) fillUntouched({ date: '', isAgreed: true })
    return isBooked
  }
  return { form, fillUntouched, busy, book }
}
