import { linkCreate, type LinkRequest } from '@/api/link'
import { abortIfLeft } from '@/utils/screen/dialogs'

/**
 * Returns a short link for something that the user shares, or undefined if that fails: the original link can be shared
 * too.
 */
export const createShortLink = (link: LinkRequest) =>
  abortIfLeft(
    linkCreate(link).then(
      ({ data }) => data?.shortUrl || undefined,
      error => void console.warn('[Share] No short link:', error),
    ),
  )
