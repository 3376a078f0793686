import { matchesSearch } from '../../src/utils/text/search'
import { getShopCategories, toProductDetail, findProduct, toProductRow, isOnSale, type ShopProduct } from '../goods'
import { createSampleProductReviews } from '../goodsReviews'
import { pickFields, MINIMAL_RECORD_IDS } from '../terse'
import { translate, parseTranslations } from '../texts'
import { allowGuests, paginate, type Feature } from '../world'
import type { Call } from '../protocol'

const POPULAR_SEARCHES = [
  'dates | تمر | 椰枣',
  'honey | عسل | 蜜',
  'prayer mat | سجادة صلاة | 礼拜毯',
  'coffee | قهوة | 咖啡',
  'scarf | حجاب | 头巾',
  'olive | زيتون | 橄榄',
].map(parseTranslations)

/** Whether a review matches the filter of the app: 0 all, 1 good, 2 average, 3 poor. */
const matchesFilter = (score: number, kind: number) =>
  !kind || (kind === 1 ? score > 3 : kind === 2 ? score === 3 : score < 3)

const product: Feature = world => {
  const findRequestedProduct = ({ params }: Call) => findProduct(world.goods, params.id)
  const getReviews = (call: Call) => {
    const product = findRequestedProduct(call)
    return [...(world.goodsReviews.get(product.id) ?? []), ...createSampleProductReviews(product, call.language)]
  }
  const paginateProducts = (goods: readonly ShopProduct[], call: Call) => {
    const { list, ...page } = paginate(goods, call)
    return { ...page, list: list.map(product => toProductRow(product, call.language)) }
  }
  const getProductsBySales = () => world.goods.filter(isOnSale).sort((a, b) => b.sold - a.sold)
  const addFavorite = (uid: number | undefined, id: unknown) => world.marked.add(`${uid}:PRODUCT:${Number(id)}`)

  return {
    'GET product/detail/:id': allowGuests(call => {
      const product = findRequestedProduct(call)
      const { productInfo, ...rest } = toProductDetail(
        product,
        call.language,
        world.marked.has(`${call.uid}:PRODUCT:${product.id}`),
      )
      return {
        ...rest,
        productInfo:
          product.id === MINIMAL_RECORD_IDS.product
            ? pickFields(productInfo, 'id', 'storeName', 'image', 'price', 'currency', 'stock')
            : productInfo,
      }
    }),
    'GET product/good': allowGuests(({ language }) => ({
      list: world.goods.filter(({ id }) => id > 2 && id < 12).map(product => toProductRow(product, language)),
    })),
    'GET product/hot': allowGuests(call => paginateProducts(getProductsBySales(), call)),
    'GET products': allowGuests(call => {
      const { keyword = '', priceOrder, salesOrder, news, cid } = call.query
      const words = keyword.split(/\s+/).filter(Boolean)
      const found = world.goods
        .filter(isOnSale)
        .filter(product => !Number(cid) || product.category === Number(cid) || product.kind === Number(cid))
        .filter(product => !Number(news) || product.id > 80)
        .filter(({ name }) => words.every(word => matchesSearch(Object.values(name).join(' '), word)))
      const direction = (priceOrder || salesOrder) === 'desc' ? -1 : 1
      if (priceOrder) found.sort((a, b) => direction * (a.price - b.price))
      else if (salesOrder) found.sort((a, b) => direction * (a.sold - b.sold))
      return paginateProducts(found, call)
    }),
    'GET category': allowGuests(({ language }) => getShopCategories(language)),
    'GET search/keyword': allowGuests(({ language }) =>
      POPULAR_SEARCHES.map(term => ({ title: translate(term, language) })),
    ),

    'GET reply/config/:id': allowGuests(call => {
      const scores = getReviews(call).map(({ score }) => score)
      const count = (kind: number) => scores.filter(score => matchesFilter(score, kind)).length
      return {
        sumCount: scores.length,
        goodCount: count(1),
        inCount: count(2),
        poorCount: count(3),
        replyChance: scores.length ? Number((count(1) / scores.length).toFixed(2)) : 0,
        replyStar: scores.reduce((sum, score) => sum + score, 0),
      }
    }),
    'GET reply/product/:id': allowGuests(call => ({ productReply: getReviews(call)[0] })),
    'GET reply/list/:id': allowGuests(call =>
      paginate(
        getReviews(call).filter(({ score }) => matchesFilter(score, Number(call.query.type))),
        call,
      ),
    ),

    'POST collect/add': ({ uid, body }) => void addFavorite(uid, findProduct(world.goods, body.id).id),
    'POST collect/all': ({ uid, body }) => void body.id.forEach((id: unknown) => addFavorite(uid, id)),
    'POST collect/cancel/:id': ({ uid, params }) => void world.marked.delete(`${uid}:PRODUCT:${Number(params.id)}`),
  }
}

export default product
