import {
  flag,
  id,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
} from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const cartLineSchema = record(
  { id, productId: id, storeName: withDefault(text, ''), cartNum: withDefault(number, 1) },
  {
    image: text,
    /** The chosen options. */
    suk: text,
    price: text,
    currency: text,
    stock: number,
    /** Whether the chosen variant is still available; otherwise the user has to choose another. */
    attrStatus: flag,
  },
)
export type CartLine = Infer<typeof cartLineSchema>

/** Returns how many pieces ("sum") or lines ("total") the cart contains. `numType` is always true. */
export const getCartCounts = (numType: boolean, type: 'sum' | 'total', signal?: AbortSignal) =>
  backend.get(
    'cart/count',
    { numType, type },
    { schema: record({ count: withDefault(number, 0) }), isBackground: true, signal },
  )
/** Returns the lines whose products are for sale, or with `isValid: false` those whose products no longer are. */
export const getCartList = (query: Paging & { isValid: boolean }, signal?: AbortSignal) =>
  backend.get('cart/list', query, { schema: page(cartLineSchema), signal })

export interface AddToCartRequest {
  productId: number
  cartNum: number
  /** Always false: "buy now" creates a pre-order instead. */
  isNew: boolean
  /** The id of the variant, or of the product if it has no variants. */
  productAttrUnique: Id
}

/** Adds a product to the cart. */
export const postCartAdd = (item: AddToCartRequest) => backend.post('cart/save', item, { onLostResponse: 'unknown' })
/** Sets the quantity of a cart line. */
export const changeCartNum = (lineId: Id, count: number) =>
  backend.post('cart/num', { id: lineId, number: count }, { onLostResponse: 'repeatable' })
export const cartDel = (lineIds: Id[]) =>
  backend.post('cart/delete', { ids: lineIds }, { onLostResponse: 'repeatable' })
/** Sets another variant and quantity for a cart line. Despite the name, it does not reset the cart. */
export const getResetCart = (newVariant: { id: Id; productId: Id; num: number; unique: Id }) =>
  backend.post('cart/resetcart', newVariant, { onLostResponse: 'repeatable' })
