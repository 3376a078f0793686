import { shallowReactive, shallowRef } from 'vue'
import { getErrorMessage, mayHaveArrived, SignInRequiredError } from '@/utils/server/errors'
import { getTopPage, type OpenPage } from './pageStack'

/** A short message that disappears by itself. */
export interface Toast {
  text: string
  icon?: 'success' | 'fail'
  /** Duration in milliseconds. */
  duration?: number
  /** Blocks touches while the toast is visible. */
  mask?: boolean
  /** Shows the toast below the title bar, so that it does not cover the form field it refers to. */
  high?: boolean
}

/** An option of an action sheet or a picker. */
export interface Choice {
  text: string
  value: string | number
  disabled?: boolean
  /**
   * The options of the picker's next column while this option is selected. Only for pickers that are opened with a
   * single column.
   */
  children?: Choice[]
}

export interface ModalOptions {
  title?: string
  content?: string
  /** By default the translations of "dialog.modal.confirm" and "dialog.modal.cancel". */
  confirmText?: string
  cancelText?: string
  /** False for a dialog with only the confirm button, whose default text is then "I understand". */
  showCancel?: boolean
  /** Marks the confirm button as a destructive action. */
  danger?: boolean
}

/** The options of each kind of dialog, and the answer that it resolves to. */
export interface DialogTypes {
  modal: { options: ModalOptions; answer: boolean | undefined }
  actionSheet: { options: { title?: string; choices: readonly Choice[] }; answer: Choice['value'] | undefined }
  picker: {
    options: { title?: string; columns: readonly (readonly Choice[])[]; selected?: readonly Choice['value'][] }
    answer: Choice['value'][] | undefined
  }
  date: {
    options: { title?: string; selected?: string; from?: string; to?: string; mode?: 'date' | 'month' | 'time' }
    answer: string | undefined
  }
  images: { options: { urls: readonly string[]; start?: number; onLongPress?: () => void }; answer: undefined }
}

/** An open dialog, as rendered by `DialogHost`. */
export type DialogRequest = {
  [K in keyof DialogTypes]: {
    id: number
    kind: K
    options: DialogTypes[K]['options']
    answer: (value: DialogTypes[K]['answer']) => void
  }
}[keyof DialogTypes]

/**
 * The open dialogs, the topmost last. Of several modals, only the first is shown until it is answered. Calling a
 * dialog's `answer` closes it.
 */
export const openDialogs = shallowReactive<DialogRequest[]>([])
export const shownToast = shallowRef<Toast>()
/** Pages covered by a loading indicator, with the text below it. */
export const loadingOverlays = shallowReactive<{ readonly page?: OpenPage; readonly text: string }[]>([])

const TOAST_DURATION_MS = 2000
let toastTimer: ReturnType<typeof setTimeout> | undefined

/** Shows a toast, replacing the current one. */
export function showToast(toast: string | Toast) {
  const shown = typeof toast === 'string' ? { text: toast } : toast
  shownToast.value = shown
  clearTimeout(toastTimer)
  toastTimer = setTimeout(() => (shownToast.value = undefined), shown.duration ?? TOAST_DURATION_MS)
}

/**
 * Shows an error. If the request may have arrived, the message can be long, so it stays longer. If the user must sign
 * in, it is shown at the top, where it does not cover the button of the sign-in screen.
 */
export const showError = (error: unknown) =>
  showToast({
    text: getErrorMessage(error),
    duration: mayHaveArrived(error) ? 5000 : TOAST_DURATION_MS,
    high: error instanceof SignInRequiredError,
  })

/** The text that screen readers read out: see `announce`. */
export const announcement = shallowRef('')
let announcementTimer: ReturnType<typeof setTimeout> | undefined

/** Announces content that appears later than the tap that caused it, such as search results, to screen readers. */
export function announce(text: string) {
  announcement.value = text
  clearTimeout(announcementTimer)
  // cleared so that the same text can be announced again, and is not found by screen readers later
  announcementTimer = setTimeout(() => (announcement.value = ''), 5000)
}

/**
 * Covers the current page with a loading indicator until the promise settles. The user can still go back, so the page
 * may be closed by then.
 */
export async function showLoadingWhile<T>(task: Promise<T>, text = '') {
  const overlay = { page: getTopPage(), text }
  loadingOverlays.push(overlay)
  try {
    return await task
  } finally {
    loadingOverlays.splice(loadingOverlays.indexOf(overlay), 1)
  }
}

/**
 * Waits for a request whose response opens something: a page, a dialog or another app. If the user has left the current
 * page by then, throws an abort error, which `useSubmit` ignores: nothing must cover what they look at now. The
 * request's own error is hidden too, so this is not for saving what the user has entered.
 */
export async function abortIfLeft<T>(request: Promise<T>) {
  const page = getTopPage()
  const requireSamePage = () => {
    if (getTopPage() !== page) throw new DOMException('The user has left the page', 'AbortError')
  }
  const response = await request.catch(error => {
    // then the sign-in screen has opened, and the message says why
    if (!(error instanceof SignInRequiredError)) requireSamePage()
    throw error
  })
  requireSamePage()
  return response
}

let lastId = 0

const openDialog = <K extends keyof DialogTypes>(kind: K, options: DialogTypes[K]['options']) =>
  new Promise<DialogTypes[K]['answer']>(resolve => {
    const id = ++lastId
    const answer = (value: DialogTypes[K]['answer']) => {
      const index = openDialogs.findIndex(dialog => dialog.id === id)
      if (index >= 0) openDialogs.splice(index, 1)
      resolve(value)
    }
    openDialogs.push({ id, kind, options, answer } as DialogRequest)
  })

/** Resolves to true if confirmed, false if declined, and undefined if the user went back. */
export const showModal = (options: ModalOptions) => openDialog('modal', options)
/** Resolves to the chosen value, or undefined if the sheet was closed. */
export const showActionSheet = (choices: readonly Choice[], title?: string) =>
  openDialog('actionSheet', { choices, title })
/** Resolves to the chosen value of each column, or undefined if the picker was closed. */
export const showPicker = (options: DialogTypes['picker']['options']) => openDialog('picker', options)
/** Resolves to "2027-01-31", "2027-01" or "09:30", depending on the mode, or undefined if the picker was closed. */
export const showDatePicker = (options: DialogTypes['date']['options'] = {}) => openDialog('date', options)
/** Shows images in full screen. `onLongPress` is called on a long press. */
export const previewImages = (urls: readonly string[], start = 0, onLongPress?: () => void) =>
  openDialog('images', { urls, start, onLongPress })
