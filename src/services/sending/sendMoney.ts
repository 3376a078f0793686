import { ref, watchEffect } from 'vue'
import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { showModal } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'
import { isAborted, mayHaveArrived } from '@/utils/server/errors'
import { sendUnchecked } from '@/utils/server/sendOnce'
import { getUserAbortSignal, userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

type Sending = Omit<SentNote, 'uid' | 'at' | 'accepted'>

const getNotes = () => storage.getItem('sent_unanswered') || []
/** Makes `isPaymentProcessing` reactive. */
const changeCount = ref(0)
function setNotes(notes: SentNote[]) {
  storage.setItem('sent_unanswered', notes)
  changeCount.value++
}
function removeNotes(isRemoved: (note: SentNote) => boolean) {
  if (getNotes().some(isRemoved)) setNotes(getNotes().filter(note => !isRemoved(note)))
}

const formatAmount = ({ amount, currency }: Sending) => formatMoney(amount, currency || { sign: '' })
/** Asks whether to send something although an earlier request of the same kind may have arrived. */
const confirmAnother = (earlier: SentNote, next: Sending) =>
  showModal({
    content: t(`sending.${earlier.kind}`, {
      amount: formatAmount(earlier),
      day: formatDateTime(earlier.at),
      next: formatAmount(next),
    }),
    confirmText: t('sending.other', { amount: formatAmount(next) }),
    cancelText: t('sending.leave'),
  })

/**
 * Sends a payout, a transfer or the payment of an order, and stores a note of it until the server has responded. While
 * there is a note, asks before anything else of the same kind is sent. Returns undefined if the user declines.
 */
export async function sendMoney<T>(sending: Sending, send: () => Promise<T>): Promise<T | undefined> {
  const userSignal = getUserAbortSignal()
  const uid = String(userId.value)
  const isSameKind = (note: SentNote) => note.uid === uid && note.kind === sending.kind
  const isSameOrder = (note: SentNote) => note.orderNo === sending.orderNo
  const findNoteToConfirm = () =>
    getNotes().find(note => isSameKind(note) && !(isSameOrder(note) ? note.accepted === 'all' : note.accepted))
  // searches again after each question, because something else may have been sent while it was open
  for (let note = findNoteToConfirm(); note; note = findNoteToConfirm()) {
    const { at } = note
    if (!(await confirmAnother(note, sending))) return undefined
    userSignal?.throwIfAborted()
    const accepted = isSameOrder(note) ? 'all' : 'others'
    setNotes(getNotes().map(other => (isSameKind(other) && other.at === at ? { ...other, accepted } : other)))
  }

  const at = getServerTime()
  // accepted notes of payments still show that their order is being processed
  const otherNotes = getNotes().filter(note => note.orderNo || !note.accepted)
  const newNote = { ...sending, uid, at }
  setNotes([...otherNotes, newNote])
  const removeNote = () => removeNotes(note => isSameKind(note) && note.at === at)
  try {
    const result = await sendUnchecked(send)
    removeNote()
    return result
  } catch (error) {
    if (!mayHaveArrived(error) && !isAborted(error)) removeNote()
    else if (!sending.orderNo) {
      // stored again, because the user may have agreed to another payout meanwhile
      removeNote()
      setNotes([...getNotes(), newNote])
    }
    // another user hears nothing of it
    userSignal?.throwIfAborted()
    throw error
  }
}

/** Later, a payment without an answer has probably not arrived: the order is then shown as unpaid again. */
const MAX_PROCESSING_MS = 300_000
const RELOAD_INTERVAL_MS = 20_000

/** Whether a payment of this order is in progress, or was sent in the last minutes and is unanswered. */
export function isPaymentProcessing(orderNo: string) {
  void changeCount.value
  return getNotes().some(note => note.orderNo === orderNo && getServerTime() - note.at < MAX_PROCESSING_MS)
}
/** Call when the user learns that this order is paid. */
export const endPayment = (orderNo: string) => removeNotes(note => note.orderNo === orderNo)

/**
 * For components that show an order: emits `orderChanged` now and then while its payment is processing, so that it is
 * reloaded, and calls `endPayment` once the user sees that it is paid.
 */
export function usePaymentUpdates(getOrder: () => { orderNo: string; isPaid?: boolean }) {
  const { isVisible } = usePage()
  watchEffect(onCleanup => {
    const { orderNo, isPaid } = getOrder()
    if (!isVisible.value) return
    if (isPaid) endPayment(orderNo)
    else if (isPaymentProcessing(orderNo)) {
      const timer = setTimeout(() => {
        changeCount.value++
        emitEvent('orderChanged', orderNo)
      }, RELOAD_INTERVAL_MS)
      onCleanup(() => clearTimeout(timer))
    }
  })
}
