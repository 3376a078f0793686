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
    /** What was chosen can still be bought; else it is to be chosen again. */
    attrStatus: flag,
  },
)
export type CartLine = Read<typeof line>

/** "sum" counts pieces, "total" lines. */
export const getCartCounts = (numType: boolean, type: 'sum' | 'total', signal?: AbortSignal) =>
  backend.get('cart/count', { numType, type }, { read: record({ count: or(number, 0) }), isBackground: true, signal })
/** Valid lines can be bought; the goods of the others are no longer for sale. */
export const getCartList = (query: Paging & { isValid: boolean }, signal?: AbortSignal) => backend.get('cart/list', query, { read: page(line), signal })

export interface CartItemRequest {
  productId: number
  cartNum: number
  /** True for what is bought at once and leaves the cart as it is. */
  isNew: boolean
  /** The id of the variant, or of a product without any. */
  productAttrUnique: Id
}

/** Pieces that are known to have been added since the app was opened: they do not stand for one whose response was lost. */
let added = 0

/** Whether the cart holds as many pieces more. */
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
/** Puts another variant in a line's place. */
export const getResetCart = (choice: { id: Id; productId: Id; num: number; unique: Id }) => backend.post('cart/resetcart', choice, { onLostResponse: 'repeatable' })
