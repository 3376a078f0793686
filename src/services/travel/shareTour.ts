import { config } from '@/config/app'
import { useAppStore } from '@/store/app'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { createShortLink } from '../share/shortLink'

interface SharedTour {
  code: string
  title: string
  content: string
  image: string
  /** Language of the linked web page. */
  language: string
}

/** Returns what to share of a tour: its texts and picture, and a short link if possible. */
export async function createTourShareData({ code, title, content, image, language }: SharedTour) {
  const pageUrl = `${config.WEB_SITE}/${language}/share/travel?productId=${encodeURIComponent(code)}`
  const shortUrl = await createShortLink({ originalUrl: pageUrl, userId: useAppStore().uid ?? '', description: title })
  return { title, content, url: shortUrl ?? pageUrl, image: toPictureUrl(image) }
}
