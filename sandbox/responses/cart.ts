/*
 * Keeps the carts of all users in one list, `world.cart`, and works on the lines that carry the
 * caller's uid. Names, prices and stock are looked up in the goods when rows are built, and
 * `checkStock` is asked before a count is stored.
 */
import { SHOP_CURRENCY, findProduct, isOnSale, checkStock, getVariantName, findVariant, type CartLine } from '../goods'
import { refuse, type Call } from '../protocol'
import { translate } from '../texts'
import { paginate, type Feature } from '../world'

const cart: Feature = world => {
  const getLines = ({ uid }: Call) => world.cart.filter(line => line.uid === uid)
  const getProduct = ({ productId }: CartLine) => world.goods.find(({ id }) => id === productId)!
  const findLine = (call: Call) =>
    getLines(call).find(({ id }) => id === Number(call.body.id)) ?? refuse('This is no longer in your cart')

  function toCartRow(line: CartLine, language: string) {
    const product = getProduct(line)
    // A variant may not be found: the row then falls back to the product's picture and price and
    // shows a stock of 0.
    const variant = findVariant(product, line.variantId)
    return {
      id: line.id,
      productId: product.id,
      image: variant?.picture ?? product.picture,
      storeName: translate(product.name, language),
      suk: variant && getVariantName(variant, language),
      price: String(variant?.price ?? product.price),
      currency: SHOP_CURRENCY,
      cartNum: line.count,
      stock: variant?.stock ?? 0,
      attrStatus: Boolean(variant?.stock),
    }
  }

  return {
    'GET cart/count': call => {
      // Two lines with counts 2 and 3 give 5 for type "sum" and 2 otherwise; lines off sale are
      // left out.
      const valid = getLines(call).filter(line => isOnSale(getProduct(line)))
      return { count: call.query.type === 'sum' ? valid.reduce((sum, { count }) => sum + count, 0) : valid.length }
    },
    'GET cart/list': call => {
      const isValid = call.query.isValid === 'true'
      const { list, ...page } = paginate(
        getLines(call).filter(line => isOnSale(getProduct(line)) === isValid),
        call,
      )
      return { ...page, list: list.map(line => toCartRow(line, call.language)) }
    },
    'POST cart/save': call => {
      const { productId, cartNum, productAttrUnique } = call.body
      const product = findProduct(world.goods, productId)
      const existing = getLines(call).find(
        line => line.productId === product.id && line.variantId === Number(productAttrUnique),
      )
      // Stock is checked for the total: with 2 in the cart, adding 3 asks for 5. The result
      // replaces the old count instead of being added to it.
      const line = checkStock(product, productAttrUnique, Number(cartNum) + (existing?.count ?? 0))
      if (existing) existing.count = line.count
      else
        world.cart.unshift({
          ...line,
          id: Math.max(0, ...world.cart.map(({ id }) => id)) + 1,
          uid: call.uid!,
          productId: product.id,
        })
    },
    'POST cart/num': call => {
      const line = findLine(call)
      line.count = checkStock(getProduct(line), line.variantId, call.body.number).count
    },
    'POST cart/resetcart': call => {
      const line = findLine(call)
      Object.assign(line, checkStock(findProduct(world.goods, line.productId), call.body.unique, call.body.num))
    },
    'POST cart/delete': call => {
      const deletedIds = new Set((call.body.ids as unknown[]).map(Number))
      // Lines of other users stay even if their ids were sent.
      const remaining = world.cart.filter(({ id, uid }) => uid !== call.uid || !deletedIds.has(id))
      // Emptied and refilled in place, so that whatever holds this array sees the change.
      world.cart.splice(0, world.cart.length, ...remaining)
    },
  }
}

export default cart
