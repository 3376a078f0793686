import { linkCreate, type LinkRequest } from '@/api/link'

/** Creates a short link. Returns undefined on errors; callers then use the original link. */
export async function createShortLink(link: LinkRequest) {
  try {
    return (await linkCreate(link)).data?.shortUrl || undefined
  } catch (error) {
    console.warn('[Share] No short link:', error)
    return undefined
  }
}
