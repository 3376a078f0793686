import { id, number, or, text } from '@/utils/server/read'
import { pictures } from './product'

/** What every promotion knows of the product it sells: what it always has, then the rest. */
export const promotedProductFields = [
  { productId: id, storeName: or(text, ''), sliderImage: or(pictures, []) },
  {
    image: text,
    price: text,
    /** Outside the promotion. */
    otPrice: text,
    currency: text,
    unitName: text,
    /** The description, as HTML. */
    content: text,
    /** Real and added sales, shown as their sum. */
    sales: number,
    ficti: number,
    stock: number,
    /** What may still be bought in it, as it stands and as it is told. */
    quota: number,
    quotaShow: number,
  },
] as const
