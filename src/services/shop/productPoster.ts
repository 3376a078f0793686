import { imageBase64 } from '@/api/picture'
import { config } from '@/config/app'
import { useAppStore } from '@/store/app'
import { money } from '@/utils/text/money'
import { pictureAddress } from '@/utils/text/pictures'
import { $util } from './util'

export interface PosterGoods {
  storeName: string
  image?: string
  price?: string
  /** Before the reduction. */
  otPrice?: string
  currency?: string
}

const BACKGROUND = '/static/images/posterbackgd.png'

/** A poster of a product. Its code leads to a page of the app and names who shares it. Gives the picture's address on this phone. */
export async function productPoster({ storeName, image, price, otPrice, currency }: PosterGoods, page: string, signal?: AbortSignal) {
  const [{ default: qrcode }, { data }] = await Promise.all([import('qrcode-generator'), imageBase64(pictureAddress(image), signal)])
  const code = qrcode(0, 'M')
  code.addData(`${config.WEB_SITE}/#${page}&spread=${useAppStore().uid ?? ''}`)
  code.make()
  const picture = data.code.startsWith('data:') ? data.code : `data:image/jpeg;base64,${data.code}`
  const isReduced = Number(otPrice) > Number(price)
  return $util.PosterCanvas([BACKGROUND, picture, code.createDataURL(8, 8)], storeName, money(price, currency), isReduced ? money(otPrice, currency) : '')
}
