import { watchEffect } from 'vue'
import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { showModal } from '@/utils/screen/dialogs'
import { usePage } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'
import { isAborted, mayHaveArrived } from '@/utils/server/errors'
import { sendUnchecked } from '@/utils/server/sendOnce'
import { getUserAbortSignal, userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

type Sending = Omit<SentNote, 'uid' | 'at' | 'isAccepted'>

const getNotes = () => storage.getItem('sent_unanswered') || []
const setNotes = (notes: SentNote[]) => storage.setItem('sent_unanswered', notes)
function removeNotes(isRemoved: (note: SentNote) => boolean) {
  if (getNotes().some(isRemoved)) setNotes(getNotes().filter(note => !isRemoved(note)))
}

/** Asks whether to send something although an earlier request of the same kind may have arrived. */
function confirmAnother({ kind, amount, currency, at }: SentNote, next: Sending) {
  const format = (amount: number) => formatMoney(amount, currency || next.currency || { sign: '' })
  const nextAmount = format(next.amount)
  return showModal({
    content: t(`sending.${kind}`, { amount: format(amount), day: formatDateTime(at), next: nextAmount }),
    confirmText: t('sending.other', { amount: nextAmount }),
    cancelText: t('sending.leave'),
  })
}

/**
 * Sends a payout, a transfer or the payment of an order, and stores a note of it until the server has responded. While
 * there is a note, asks before anything else of the same kind is sent. Returns undefined if the user declines.
 */
export async function sendMoney<T>(sending: Sending, send: () => Promise<T>): Promise<T | undefined> {
  const userSignal = getUserAbortSignal()
  const uid = String(userId.value)
  const isSameKind = (note: SentNote) => note.uid === uid && note.kind === sending.kind
  const confirmedTimes: number[] = []
  function findNoteToConfirm() {
    const notes = getNotes().filter(isSameKind)
    const lastOfOrder = sending.orderNo && notes.findLast(({ orderNo }) => orderNo === sending.orderNo)
    return notes.find(note => !confirmedTimes.includes(note.at) && (!note.isAccepted || note === lastOfOrder))
  }
  // searches again after each question, because something else may have been sent while it was open
  for (let note = findNoteToConfirm(); note; note = findNoteToConfirm()) {
    if (!(await confirmAnother(note, sending))) return undefined
    userSignal?.throwIfAborted()
    confirmedTimes.push(note.at)
  }

  const at = getServerTime()
  const acceptedNotes = getNotes().map(note => (isSameKind(note) ? { ...note, isAccepted: true } : note))
  setNotes([...acceptedNotes, { ...sending, uid, at }])
  const removeNote = () => removeNotes(note => isSameKind(note) && note.at === at)
  try {
    const result = await sendUnchecked(send)
    removeNote()
    return result
  } catch (error) {
    if (!mayHaveArrived(error) && !isAborted(error)) removeNote()
    throw error
  }
}

/** Later, a payment without an answer has probably not arrived: the order is then shown as unpaid again. */
const MAX_PROCESSING_MS = 300_000
/** Whether a payment of this order is in progress, or was sent in the last minutes and is unanswered. */
export const isPaymentOpen = (orderNo: string) =>
  getNotes().some(note => note.orderNo === orderNo && getServerTime() - note.at < MAX_PROCESSING_MS)
/** Call when the user learns that this order is paid or cancelled. */
export const endPayment = (orderNo: string) => removeNotes(note => note.orderNo === orderNo)
/** For screens that show an order: calls `endPayment` as soon as the user sees that it is paid. */
export function useSeenPayment(getPaidOrderNo: () => string | false | undefined) {
  const { isVisible } = usePage()
  watchEffect(() => {
    const orderNo = isVisible.value && getPaidOrderNo()
    if (orderNo) endPayment(orderNo)
  })
}
