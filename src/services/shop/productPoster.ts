import { config } from '@/config/app'
import { useAppStore } from '@/store/app'
import { money } from '@/utils/text/money'
import { qrCode } from '@/utils/text/qrCode'
import { fetchImageDataUrl, POSTER_BACKGROUND } from './posterParts'
import { PosterCanvas } from './posters'

export interface PosterProduct {
  storeName: string
  image?: string
  price?: string
  /** Before the reduction. */
  otPrice?: string
  currency?: string
}

/** Creates a poster with a QR code that links to `page` and contains the user's id as referrer. Returns an object URL. */
export async function createProductPoster({ storeName, image, price, otPrice, currency }: PosterProduct, page: string, signal?: AbortSignal) {
  const [code, picture] = await Promise.all([qrCode(`${config.WEB_SITE}/#${page}&spread=${useAppStore().uid ?? ''}`), fetchImageDataUrl(image, signal)])
  const isReduced = Number(otPrice) > Number(price)
  return PosterCanvas([POSTER_BACKGROUND, picture, code], storeName, money(price, currency), isReduced ? money(otPrice, currency) : '')
}
