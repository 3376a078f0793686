import { linkCreate, type LinkRequest } from '@/api/link'

/** Returns a short link, or undefined if that fails: the original link can be shared too. */
export async function createShortLink(link: LinkRequest) {
  try {
    return (await linkCreate(link)).data?.shortUrl || undefined
  } catch (error) {
    console.warn('[Share] No short link:', error)
    return undefined
  }
}
