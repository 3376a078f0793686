import { config } from '@/config/app'
import { useAppStore } from '@/store/app'
import { formatMoney } from '@/utils/text/money'
import { createQrCode } from '@/utils/text/qrCode'
import { fetchImageDataUrl, POSTER_BACKGROUND } from './posterPictures'
import { PosterCanvas } from './posters'

/** The fields of a product that its poster shows. */
export interface PosterProduct {
  storeName: string
  image?: string
  price?: string
  /** The price before the reduction. */
  otPrice?: string
  currency?: string
}

/**
 * Draws a picture with which the user shares a product. Its QR code opens `page` and says who has shared it. Returns
 * its object URL.
 */
export async function createProductPoster(
  { storeName, image, price, otPrice, currency }: PosterProduct,
  page: string,
  signal?: AbortSignal,
) {
  const [qrCodeImage, picture] = await Promise.all([
    createQrCode(`${config.WEB_SITE}/#${page}&spread=${useAppStore().uid ?? ''}`),
    fetchImageDataUrl(image, signal),
  ])
  const isReduced = Number(otPrice) > Number(price)
  return PosterCanvas(
    [POSTER_BACKGROUND, picture, qrCodeImage],
    storeName,
    formatMoney(price, currency),
    isReduced ? formatMoney(otPrice, currency) : '',
  )
}
