import { showToast, type Toast } from './dialogs'
import { getErrorMessage } from '@/utils/server/errors'
import { usePage } from './page'
import { goBack, openPageUrl, openPages, getTopPage, type OpenPage } from './pageStack'

export interface Tip extends Omit<Toast, 'text' | 'icon'> {
  /** A text, or whatever a call failed with. */
  title: unknown
  icon?: 'success' | 'none'
  /** Called when the toast is on view. */
  success?: () => void
}

const BACK = 3

/** What follows the toast: a function, an address to go on to, or (`tab` 3) so many pages back. */
export type FollowUp = (() => void) | string | { tab?: number; url?: string | number }

/** The follow-up belongs to its page: it ends when the page closes, and moves nothing once another stands on top. */
function tip(page: OpenPage | undefined, { title, icon, success, duration = 1500, mask }: Tip, followUp?: FollowUp) {
  showToast({ text: getErrorMessage(title), icon: icon === 'success' ? icon : undefined, duration, mask })
  success?.()
  if (!followUp) return
  setTimeout(() => {
    if (typeof followUp === 'function') return openPages.value.some(({ id }) => id === page?.id) && followUp()
    if (getTopPage()?.id !== page?.id) return
    const { tab, url } = typeof followUp === 'string' ? { url: followUp } : followUp
    if (tab === BACK) goBack(Number(url) || 1)
    // what the page was for is done: going back should not lead there again
    else if (url) openPageUrl(String(url), 'replace')
  }, duration)
}

/** A toast, and what follows it. */
export const Tips = (options: Tip, followUp?: FollowUp) => tip(getTopPage(), options, followUp)

/** The same for answers that come late, when another page may be on top: it knows the page that asked. */
export function useTips() {
  const { page } = usePage()
  return (options: Tip, followUp?: FollowUp) => tip(page, options, followUp)
}
