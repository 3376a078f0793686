import { showToast, type Toast } from './dialogs'
import { getErrorMessage } from '@/utils/server/errors'
import { usePage } from './page'
import { goBack, openPageUrl, openPages, getTopPage, type OpenPage } from './pageStack'

/** The toast that `Tips` shows. */
export interface Tip extends Omit<Toast, 'text' | 'icon'> {
  /** A text, or an error whose message is shown. */
  title: unknown
  icon?: 'success' | 'none'
  /** Called once the toast is visible. */
  success?: () => void
}

const GO_BACK_TAB = 3

/**
 * What to do after the toast: call a function, replace the page with that of a URL, or go back `url` pages if `tab` is
 * 3.
 */
export type FollowUp = (() => void) | string | { tab?: number; url?: string | number }

/**
 * Shows a toast and then runs the follow-up, unless the page has closed. Navigation also requires the page to be on
 * top.
 */
function showTip(
  page: OpenPage | undefined,
  { title, icon, success, duration = 1500, mask }: Tip,
  followUp?: FollowUp,
) {
  showToast({ text: getErrorMessage(title), icon: icon === 'success' ? icon : undefined, duration, mask })
  success?.()
  if (!followUp) return
  setTimeout(() => {
    if (typeof followUp === 'function') return openPages.value.some(({ id }) => id === page?.id) && followUp()
    if (getTopPage()?.id !== page?.id) return
    const { tab, url } = typeof followUp === 'string' ? { url: followUp } : followUp
    if (tab === GO_BACK_TAB) goBack(Number(url) || 1)
    // replaces the page, so that going back does not return to a finished task
    else if (url) openPageUrl(String(url), 'replace')
  }, duration)
}

/** Shows a toast, with an optional follow-up for the current page. */
export const Tips = (options: Tip, followUp?: FollowUp) => showTip(getTopPage(), options, followUp)

/** Like `Tips`, but for the page of the calling component, which may be covered when a response arrives. */
export function useTips() {
  const { page } = usePage()
  return (options: Tip, followUp?: FollowUp) => showTip(page, options, followUp)
}
