/*
 * Serves the shop's catalogue: details, lists, search, categories, reviews and collected goods.
 * Paged lists of goods go through `rows`, which cuts the page first and only then builds rows in
 * the caller's language. Reviews from `world.goodsReviews` come before those of `goodsReviews` and
 * are joined on each call, so counts and lists rest on the same data. Collected goods are kept in
 * `world.marked` under keys made of user and product.
 */
import { matchesSearch } from '../../src/utils/text/search'
import { categoryTree, goodsDetail, goodsOf, goodsRow, isOnSale, type Goods } from '../goods'
import { goodsReviews } from '../goodsReviews'
import { only, TERSE } from '../terse'
import { say, texts } from '../texts'
import { open, pageOf, type Feature } from '../world'
import type { Call } from '../protocol'

const HOT = ['dates | تمر | 椰枣', 'honey | عسل | 蜜', 'prayer mat | سجادة صلاة | 礼拜毯', 'coffee | قهوة | 咖啡', 'scarf | حجاب | 头巾', 'olive | زيتون | 橄榄'].map(texts)

/** Filters reviews by the app's `type`: 1 good, 2 average, 3 poor. */
const isOfKind = (score: number, kind: number) => !kind || (kind === 1 ? score > 3 : kind === 2 ? score === 3 : score < 3)

const product: Feature = world => {
  const one = ({ params }: Call) => goodsOf(world.goods, params.id)
  const reviews = (call: Call) => {
    const of = one(call)
    return [...(world.goodsReviews.get(of.id) ?? []), ...goodsReviews(of, call.language)]
  }
  const rows = (goods: readonly Goods[], call: Call) => {
    const { list, ...page } = pageOf(goods, call)
    return { ...page, list: list.map(of => goodsRow(of, call.language)) }
  }
  // `filter` returns a new array, so sorting it leaves the order of `world.goods` alone.
  const bySales = () => world.goods.filter(isOnSale).sort((a, b) => b.sold - a.sold)
  // `Number` gives "7" and 7 the same key, which `collect/cancel` and the product detail rely on
  // to find it again.
  const keep = (uid: number | undefined, id: unknown) => world.marked.add(`${uid}:PRODUCT:${Number(id)}`)

  return {
    'GET product/detail/:id': open(call => {
      const of = one(call)
      const { productInfo, ...rest } = goodsDetail(of, call.language, world.marked.has(`${call.uid}:PRODUCT:${of.id}`))
      return { ...rest, productInfo: of.id === TERSE.product ? only(productInfo, 'id', 'storeName', 'image', 'price', 'currency', 'stock') : productInfo }
    }),
    'GET product/good': open(({ language }) => ({ list: world.goods.filter(({ id }) => id > 2 && id < 12).map(of => goodsRow(of, language)) })),
    'GET product/hot': open(call => rows(bySales(), call)),
    'GET products': open(call => {
      const { keyword = '', priceOrder, salesOrder, news, cid } = call.query
      // Each word has to match within the names of any language. Without a keyword the list is
      // empty, and `every` then lets all goods through.
      const words = keyword.split(/\s+/).filter(Boolean)
      // An absent `cid` or `news` becomes NaN and "0" becomes 0; both are falsy and switch that
      // filter off.
      const found = world.goods
        .filter(isOnSale)
        .filter(of => !Number(cid) || of.category === Number(cid) || of.kind === Number(cid))
        .filter(of => !Number(news) || of.id > 80)
        .filter(({ name }) => words.every(word => matchesSearch(Object.values(name).join(' '), word)))
      // `priceOrder` wins when both orders are given, and anything but `desc` sorts upwards.
      // Downwards, prices 5 and 8 compare as -1 * (5 - 8) = 3, which puts 8 first.
      const up = (priceOrder || salesOrder) === 'desc' ? -1 : 1
      if (priceOrder) found.sort((a, b) => up * (a.price - b.price))
      else if (salesOrder) found.sort((a, b) => up * (a.sold - b.sold))
      return rows(found, call)
    }),
    'GET category': open(({ language }) => categoryTree(language)),
    'GET search/keyword': open(({ language }) => HOT.map(word => ({ title: say(word, language) }))),

    'GET reply/config/:id': open(call => {
      const scores = reviews(call).map(({ score }) => score)
      // Scores of 5, 4, 3 and 1 give 2 good, 1 average and 1 poor, a `replyChance` of 0.5 and a
      // `replyStar` of 13, which is the sum and not the mean.
      const count = (kind: number) => scores.filter(score => isOfKind(score, kind)).length
      return {
        sumCount: scores.length,
        goodCount: count(1),
        inCount: count(2),
        poorCount: count(3),
        replyChance: scores.length ? Number((count(1) / scores.length).toFixed(2)) : 0,
        replyStar: scores.reduce((sum, score) => sum + score, 0),
      }
    }),
    'GET reply/product/:id': open(call => ({ productReply: reviews(call)[0] })),
    'GET reply/list/:id': open(call =>
      pageOf(
        reviews(call).filter(({ score }) => isOfKind(score, Number(call.query.type))),
        call,
      ),
    ),

    'POST collect/add': ({ uid, body }) => void keep(uid, goodsOf(world.goods, body.id).id),
    'POST collect/all': ({ uid, body }) => void body.id.forEach((id: unknown) => keep(uid, id)),
    'POST collect/cancel/:id': ({ uid, params }) => void world.marked.delete(`${uid}:PRODUCT:${Number(params.id)}`),
  }
}

export default product
