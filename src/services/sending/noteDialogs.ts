import type { SentNote } from '@/config/stored/sending'
import { t } from '@/locale/translator'
import { showModal, type ModalOptions } from '@/utils/screen/dialogs'
import { getServerTime } from '@/utils/server/clock'
import { formatMoney } from '@/utils/text/money'
import { formatDateTime } from '@/utils/text/time'

/** What the user is sending. */
export type Submission = Pick<SentNote, 'kind' | 'amount' | 'currency' | 'of' | 'input'>

const TITLE_KEYS = {
  payout: 'sending.payout',
  transfer: 'sending.transfer',
  booking: 'sending.booking',
  order: 'sending.order',
} as const

type NoteText = 'arrived' | 'justArrived' | 'missing' | 'notWaiting' | 'unsure'

/** Tells the user something about what they have sent, by default without a choice. */
export const showNoteDialog = (
  { kind, made, amount, currency, at }: Pick<SentNote, 'kind' | 'made' | 'amount' | 'currency' | 'at'>,
  text: NoteText,
  choice: ModalOptions = { showCancel: false },
) =>
  showModal({
    title: t(made ? 'sending.payment' : TITLE_KEYS[kind], { amount: formatMoney(amount, currency) }),
    content: t(`sending.${text}`, { day: formatDateTime(at) }),
    ...choice,
  })

/** Asks whether to send something although an earlier submission may be, or is, the same. */
export function confirmAnother(
  earlier: Submission & Partial<SentNote>,
  text: 'unsure' | 'justArrived',
  submission: Submission,
) {
  // the screen may have failed to load the currency. The submission keeps it, so that later dialogs name it too
  submission.currency ||= earlier.currency
  const { amount, currency } = submission
  return showNoteDialog({ at: getServerTime(), ...earlier }, text, {
    confirmText:
      amount === earlier.amount ? t('sending.another') : t('sending.other', { amount: formatMoney(amount, currency) }),
    cancelText: t('sending.leave'),
  })
}
