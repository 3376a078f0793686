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

/** Creates the share data of a tour, with a short link if possible. */
export async function createTourShare({ code, title, content, image, language }: SharedTour) {
  const page = `${config.WEB_SITE}/${language}/share/travel?productId=${encodeURIComponent(code)}`
  const short = await createShortLink({ originalUrl: page, userId: useAppStore().uid ?? '', description: title })
  return { title, content, url: short ?? page, image: toPictureUrl(image) }
}
