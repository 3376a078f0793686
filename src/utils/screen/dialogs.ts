import { shallowReactive, shallowRef } from 'vue'
import { failureText, mayHaveArrived } from '@/utils/server/failure'
import { topPage, type OpenPage } from './pageStack'

/**
 * Everything that stands over the screens for a moment. The functions here only say what is to be asked;
 * `DialogLayer` draws it, in the app's direction.
 */
export interface Toast {
  text: string
  icon?: 'success' | 'fail'
  /** Milliseconds on view. */
  duration?: number
  /** Touches are blocked while it shows. */
  mask?: boolean
  /** Under the title bar, where it covers nothing that it speaks of: for what a form says. */
  high?: boolean
}

export interface Choice {
  text: string
  value: string | number
  disabled?: boolean
  /** In a picker's only column: what the next column then offers. */
  children?: Choice[]
}

export interface ModalOptions {
  title?: string
  content?: string
  /** "dialog.modal.confirm" and "dialog.modal.cancel" unless given. */
  confirmText?: string
  cancelText?: string
  /** False for a dialog that can only be confirmed. */
  showCancel?: boolean
  /** The confirm button warns: what follows cannot be undone. */
  danger?: boolean
}

export interface Questions {
  modal: { ask: ModalOptions; answer: boolean | undefined }
  actionSheet: { ask: { title?: string; choices: readonly Choice[] }; answer: Choice['value'] | undefined }
  picker: { ask: { title?: string; columns: readonly (readonly Choice[])[]; chosen?: readonly Choice['value'][] }; answer: Choice['value'][] | undefined }
  date: { ask: { title?: string; chosen?: string; from?: string; to?: string; part?: 'date' | 'month' | 'time' }; answer: string | undefined }
  images: { ask: { urls: readonly string[]; start?: number; hold?: () => void }; answer: undefined }
}

export type Question = { [K in keyof Questions]: { id: number; kind: K; ask: Questions[K]['ask']; answer: (value: Questions[K]['answer']) => void } }[keyof Questions]

export const questions = shallowReactive<Question[]>([])
export const shownToast = shallowRef<Toast>()
/** The screens that are covered while something runs for them, with the words beneath the indicator. */
export const covers = shallowReactive<{ readonly page?: OpenPage; readonly text: string }[]>([])

const SHORT = 2000
let toastEnd: ReturnType<typeof setTimeout> | undefined

/** One at a time: a later toast takes the place of the one on view. */
export function showToast(toast: string | Toast) {
  const shown = typeof toast === 'string' ? { text: toast } : toast
  shownToast.value = shown
  clearTimeout(toastEnd)
  toastEnd = setTimeout(() => (shownToast.value = undefined), shown.duration ?? SHORT)
}

/** After a lost response the text also says what to do next, which takes longer to read. */
export const showFailure = (failure: unknown) => showToast({ text: failureText(failure), duration: mayHaveArrived(failure) ? 5000 : SHORT })

/** Said by screen readers, and seen by nobody. */
export const announcement = shallowRef('')
let announcementEnd: ReturnType<typeof setTimeout> | undefined

/** For what comes to view without being asked for by the last tap: an answer, the end of a search. */
export function announce(text: string) {
  announcement.value = text
  clearTimeout(announcementEnd)
  // the same words can be said again, and nobody finds them later
  announcementEnd = setTimeout(() => (announcement.value = ''), 5000)
}

/**
 * Covers the screen on view until the work has ended, but for its way back: whoever does not want to wait can leave, so
 * that what follows must not count on them.
 */
export async function coverWhile<T>(work: Promise<T>, text = '') {
  const cover = { page: topPage(), text }
  covers.push(cover)
  try {
    return await work
  } finally {
    covers.splice(covers.indexOf(cover), 1)
  }
}

let lastId = 0

const put = <K extends keyof Questions>(kind: K, ask: Questions[K]['ask']) =>
  new Promise<Questions[K]['answer']>(resolve => {
    const id = ++lastId
    const answer = (value: Questions[K]['answer']) => {
      const index = questions.findIndex(question => question.id === id)
      if (index >= 0) questions.splice(index, 1)
      resolve(value)
    }
    questions.push({ id, kind, ask, answer } as Question)
  })

/** True when confirmed, false when declined; nothing when the user went back instead. */
export const showModal = (options: ModalOptions) => put('modal', options)
/** The value chosen; nothing when the sheet was closed. */
export const showActionSheet = (choices: readonly Choice[], title?: string) => put('actionSheet', { choices, title })
/** One wheel a column; the values chosen, or nothing. */
export const showPicker = (ask: Questions['picker']['ask']) => put('picker', ask)
/** "2027-01-31", "2027-01" or "09:30"; nothing when closed. */
export const showDatePicker = (ask: Questions['date']['ask'] = {}) => put('date', ask)
/** `hold` is what a long press does. */
export const previewImages = (urls: readonly string[], start = 0, hold?: () => void) => put('images', { urls, start, hold })
