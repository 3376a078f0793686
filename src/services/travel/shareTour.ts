import { config } from '@/config/app'
import { useAppStore } from '@/store/app'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { createShortLink } from '../share/shortLink'

interface SharedTour {
  code: string
  title: string
  content: string
  image: string
  /** The part of the web site that the link leads to. */
  language: string
}

/** What the share sheet says of a tour; its link is a short one where that can be had. */
export async function createTourShare({ code, title, content, image, language }: SharedTour) {
  const page = `${config.WEB_SITE}/${language}/share/travel?productId=${encodeURIComponent(code)}`
  const short = await createShortLink({ originalUrl: page, userId: useAppStore().uid ?? '', description: title })
  return { title, content, url: short ?? page, image: toPictureUrl(image) }
}
