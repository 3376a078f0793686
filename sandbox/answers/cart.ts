/*
 * Keeps the carts of all people as lines in one shared array, world.cart, from which each request
 * picks the caller's own. Names, prices and stock are looked up in the goods when the cart is
 * listed. Adding, recounting and swapping a variant all go through pick, whose result is written
 * to the line.
 */
import { CURRENCY, goodsOf, isOnSale, pick, variantName, variantOf, type CartLine } from '../goods'
import { refuse, type Call } from '../protocol'
import { say } from '../texts'
import { pageOf, type Feature } from '../world'

const cart: Feature = world => {
  const linesOf = ({ uid }: Call) => world.cart.filter(line => line.uid === uid)
  // Assumes that the product of a line still exists in world.goods, on sale or not.
  const goods = ({ productId }: CartLine) => world.goods.find(({ id }) => id === productId)!
  const one = (call: Call) => linesOf(call).find(({ id }) => id === Number(call.body.id)) ?? refuse('This is no longer in your cart')

  // A line whose variant is gone falls back to the product's picture and price, with stock 0 and
  // attrStatus false.
  function record(line: CartLine, language: string) {
    const of = goods(line)
    const variant = variantOf(of, line.variantId)
    return {
      id: line.id,
      productId: of.id,
      image: variant?.picture ?? of.picture,
      storeName: say(of.name, language),
      suk: variant && variantName(variant, language),
      price: String(variant?.price ?? of.price),
      currency: CURRENCY,
      cartNum: line.count,
      stock: variant?.stock ?? 0,
      attrStatus: Boolean(variant?.stock),
    }
  }

  return {
    'GET cart/count': call => {
      const valid = linesOf(call).filter(line => isOnSale(goods(line)))
      // Lines of 2 and 3 pieces give 5 for sum and 2 otherwise.
      return { count: call.query.type === 'sum' ? valid.reduce((sum, { count }) => sum + count, 0) : valid.length }
    },
    'GET cart/list': call => {
      const isValid = call.query.isValid === 'true'
      const { list, ...page } = pageOf(
        linesOf(call).filter(line => isOnSale(goods(line)) === isValid),
        call,
      )
      return { ...page, list: list.map(line => record(line, call.language)) }
    },
    'POST cart/save': call => {
      const { productId, cartNum, productAttrUnique } = call.body
      const of = goodsOf(world.goods, productId)
      const known = linesOf(call).find(line => line.productId === of.id && line.variantId === Number(productAttrUnique))
      // Includes what is already in the cart, so the whole amount passes through pick: 2 more on
      // top of 3 asks for 5.
      const line = pick(of, productAttrUnique, Number(cartNum) + (known?.count ?? 0))
      // New lines go to the front and take the highest id of all carts plus one; the 0 covers an
      // empty array.
      if (known) known.count = line.count
      else world.cart.unshift({ ...line, id: Math.max(0, ...world.cart.map(({ id }) => id)) + 1, uid: call.uid!, productId: of.id })
    },
    'POST cart/num': call => {
      const line = one(call)
      line.count = pick(goods(line), line.variantId, call.body.number).count
    },
    'POST cart/resetcart': call => {
      const line = one(call)
      Object.assign(line, pick(goodsOf(world.goods, line.productId), call.body.unique, call.body.num))
    },
    'POST cart/delete': call => {
      const gone = new Set((call.body.ids as unknown[]).map(Number))
      const kept = world.cart.filter(({ id, uid }) => uid !== call.uid || !gone.has(id))
      // Refills the same array, so that references to world.cart stay valid.
      world.cart.splice(0, world.cart.length, ...kept)
    },
  }
}

export default cart
