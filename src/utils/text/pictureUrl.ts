import { config } from '@/config/app'
import { t } from '@/locale/translator'

/** A picture as the server names it: whole, without its scheme, or beneath the server's own address. */
export function toPictureUrl(given?: string | null) {
  const address = given ?? ''
  if (address.startsWith('//')) return `https:${address}`
  return address.startsWith('/') && !address.startsWith('/static/') ? `${config.HTTP_REQUEST_URL}${address}` : address
}

/** What a picture among several is called for those who hear the screen. */
export const pictureLabel = (index: number) => `${t('publish.image')} ${index + 1}`
