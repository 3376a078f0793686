import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { isNativeApp } from '@/platform/system'

/**
 * Returns the full URL of a picture. The server sends full URLs, URLs without a scheme, and paths on the server.
 * Pictures of the app itself ("/static/…") remain unchanged. Phones block URLs with "http:".
 */
export function toPictureUrl(given?: string | null) {
  const address = isNativeApp ? (given ?? '').replace(/^http:/i, 'https:') : (given ?? '')
  if (address.startsWith('//')) return `https:${address}`
  return address.startsWith('/') && !address.startsWith('/static/') ? `${config.HTTP_REQUEST_URL}${address}` : address
}

/** The label of one of several pictures for screen readers. */
export const getPictureLabel = (index: number) => `${t('publish.image')} ${index + 1}`
