import { linkCreate, type LinkRequest } from '@/api/link'

/** The short address of a link; nothing when there is none to be had: callers share the long one then. */
export async function createShortLink(link: LinkRequest) {
  try {
    return (await linkCreate(link)).data?.shortUrl || undefined
  } catch (error) {
    console.warn('[Share] No short link:', error)
    return undefined
  }
}
