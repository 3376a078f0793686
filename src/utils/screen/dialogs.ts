import { shallowReactive, shallowRef } from 'vue'
import { getErrorMessage, mayHaveArrived } from '@/utils/server/errors'
import { getTopPage, type OpenPage } from './pageStack'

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

export interface DialogTypes {
  modal: { options: ModalOptions; answer: boolean | undefined }
  actionSheet: { options: { title?: string; choices: readonly Choice[] }; answer: Choice['value'] | undefined }
  picker: { options: { title?: string; columns: readonly (readonly Choice[])[]; selected?: readonly Choice['value'][] }; answer: Choice['value'][] | undefined }
  date: { options: { title?: string; selected?: string; from?: string; to?: string; mode?: 'date' | 'month' | 'time' }; answer: string | undefined }
  images: { options: { urls: readonly string[]; start?: number; onLongPress?: () => void }; answer: undefined }
}

export type DialogRequest = {
  [K in keyof DialogTypes]: { id: number; kind: K; options: DialogTypes[K]['options']; answer: (value: DialogTypes[K]['answer']) => void }
}[keyof DialogTypes]

export const openDialogs = shallowReactive<DialogRequest[]>([])
export const shownToast = shallowRef<Toast>()
/** The screens that are covered while something runs for them, with the words beneath the indicator. */
export const loadingOverlays = shallowReactive<{ readonly page?: OpenPage; readonly text: string }[]>([])

const TOAST_DURATION_MS = 2000
let toastEnd: ReturnType<typeof setTimeout> | undefined

/** One at a time: a later toast takes the place of the one on view. */
export function showToast(toast: string | Toast) {
  const shown = typeof toast === 'string' ? { text: toast } : toast
  shownToast.value = shown
  clearTimeout(toastEnd)
  toastEnd = setTimeout(() => (shownToast.value = undefined), shown.duration ?? TOAST_DURATION_MS)
}

/** After a lost response the text also says what to do next, which takes longer to read. */
export const showError = (failure: unknown) => showToast({ text: getErrorMessage(failure), duration: mayHaveArrived(failure) ? 5000 : TOAST_DURATION_MS })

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
export async function showLoadingWhile<T>(work: Promise<T>, text = '') {
  const cover = { page: getTopPage(), text }
  loadingOverlays.push(cover)
  try {
    return await work
  } finally {
    loadingOverlays.splice(loadingOverlays.indexOf(cover), 1)
  }
}

let lastId = 0

const put = <K extends keyof DialogTypes>(kind: K, ask: DialogTypes[K]['options']) =>
  new Promise<DialogTypes[K]['answer']>(resolve => {
    const id = ++lastId
    const answer = (value: DialogTypes[K]['answer']) => {
      const index = openDialogs.findIndex(question => question.id === id)
      if (index >= 0) openDialogs.splice(index, 1)
      resolve(value)
    }
    openDialogs.push({ id, kind, options: ask, answer } as DialogRequest)
  })

/** True when confirmed, false when declined; nothing when the user went back instead. */
export const showModal = (options: ModalOptions) => put('modal', options)
/** The value chosen; nothing when the sheet was closed. */
export const showActionSheet = (choices: readonly Choice[], title?: string) => put('actionSheet', { choices, title })
/** One wheel a column; the values chosen, or nothing. */
export const showPicker = (ask: DialogTypes['picker']['options']) => put('picker', ask)
/** "2027-01-31", "2027-01" or "09:30"; nothing when closed. */
export const showDatePicker = (ask: DialogTypes['date']['options'] = {}) => put('date', ask)
/** `hold` is what a long press does. */
export const previewImages = (urls: readonly string[], start = 0, hold?: () => void) => put('images', { urls, start, onLongPress: hold })
