import { id, number, withDefault, text } from '@/utils/server/read'
import { pictureListSchema } from './product'

/** The product's fields in flash sales and group buys: first the required ones, then the optional ones. */
export const promotedProductFields = [
  { productId: id, storeName: withDefault(text, ''), sliderImage: withDefault(pictureListSchema, []) },
  {
    image: text,
    price: text,
    /** Price without the promotion. */
    otPrice: text,
    currency: text,
    unitName: text,
    /** The description, as HTML. */
    content: text,
    /** Sold pieces, and a number that the shop adds. The app shows the sum. */
    sales: number,
    ficti: number,
    stock: number,
    /** Pieces left in the promotion, and the purchase limit to show. */
    quota: number,
    quotaShow: number,
  },
] as const
