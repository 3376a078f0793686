import { id, number, or, text } from '@/utils/server/read'
import { pictures } from './product'

/** Fields that all promotions have for their product: first the required ones, then the optional ones. */
export const promotedProductFields = [
  { productId: id, storeName: or(text, ''), sliderImage: or(pictures, []) },
  {
    image: text,
    price: text,
    /** Price without the promotion. */
    otPrice: text,
    currency: text,
    unitName: text,
    /** The description, as HTML. */
    content: text,
    /** Actual sales and an additional number; the app shows the sum. */
    sales: number,
    ficti: number,
    stock: number,
    /** Remaining quantity of the promotion, and the quantity to display. */
    quota: number,
    quotaShow: number,
  },
] as const
