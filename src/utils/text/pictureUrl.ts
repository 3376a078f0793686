import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isNativeApp } from '@/platform/system'

/** Replaces "http:" with "https:" on phones, which block it for pictures, videos and frames. */
export const toSecureUrl = (url: string) => (isNativeApp ? url.replace(/^http:/i, 'https:') : url)

/**
 * Returns the full URL of a picture or video. The server sends full URLs, URLs without a scheme, and paths on the
 * server. Pictures of the app itself ("/static/…") remain unchanged.
 */
export function toPictureUrl(given?: string | null) {
  const address = toSecureUrl(given ?? '')
  if (address.startsWith('//')) return `https:${address}`
  return address.startsWith('/') && !address.startsWith('/static/') ? `${config.HTTP_REQUEST_URL}${address}` : address
}

/** The label of one of several pictures for screen readers. */
export const getPictureLabel = (index: number) => `${t('publish.image')} ${index + 1}`
