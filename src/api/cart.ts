import { flag, id, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'

const line = record(
  { id, productId: id, storeName: or(text, ''), cartNum: or(number, 1) },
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
export type CartLine = Read<typeof line>

/** "sum" counts pieces, "total" counts lines. */
export const getCartCounts = (numType: boolean, type: 'sum' | 'total', signal?: AbortSignal) =>
  backend.get('cart/count', { numType, type }, { read: record({ count: or(number, 0) }), isBackground: true, signal })
/** Invalid lines contain products that are no longer for sale. */
export const getCartList = (query: Paging & { isValid: boolean }, signal?: AbortSignal) => backend.get('cart/list', query, { read: page(line), signal })

export interface CartItemRequest {
  productId: number
  cartNum: number
  /** True for "buy now", which does not change the cart. */
  isNew: boolean
  /** The id of the variant, or of the product if it has no variants. */
  productAttrUnique: Id
}

/** Pieces added by confirmed requests since the app was opened. They are subtracted when checking whether an unconfirmed request arrived. */
let added = 0

/** Whether the cart contains the added pieces. */
const findAdded =
  ({ cartNum }: CartItemRequest) =>
  async () => {
    const countOthers = async () => (await getCartCounts(true, 'sum')).data.count - added
    const expected = (await countOthers()) + cartNum
    return async () => (await countOthers()) >= expected && SUCCESS
  }

export async function postCartAdd(choice: CartItemRequest) {
  await backend.post('cart/save', choice, { onLostResponse: findAdded(choice) })
  added += choice.cartNum
}
export const changeCartNum = (lineId: Id, count: number) => backend.post('cart/num', { id: lineId, number: count }, { onLostResponse: 'repeatable' })
export const cartDel = (lineIds: Id[]) => backend.post('cart/delete', { ids: lineIds }, { onLostResponse: 'repeatable' })
/** Replaces the variant of a cart line. */
export const getResetCart = (choice: { id: Id; productId: Id; num: number; unique: Id }) => backend.post('cart/resetcart', choice, { onLostResponse: 'repeatable' })
