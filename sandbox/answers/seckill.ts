/*
 * Answers the flash sale pages: the time slots with their banners, the sales of one slot, and a
 * single sale. A sale is joined with its product through `saleGoods`, and the sale price and
 * remaining quota are computed for each answer. Prices leave as strings, and slot ends as strings
 * in seconds.
 */
import { banner } from '../banners'
import { daySlots, leftOf, runsIn, saleGoods, salePrice, stateOf } from '../flashSales'
import { choicesOf, CURRENCY, goodsDetail } from '../goods'
import { refuse } from '../protocol'
import { say } from '../texts'
import { pageOf, type Feature } from '../world'

/**
 * Each entry is an icon, a title and a line, in the order `banner` takes them; the texts hold
 * English, Arabic and Chinese between bars.
 */
const BANNERS = [
  ['wrapped-gift', 'Ramadan pantry | مؤونة رمضان | 斋月食材', 'Up to 40% off today | خصم حتى 40% اليوم | 今日低至六折'],
  ['honey-pot', 'Sweet things | حلويات | 甜蜜时光', 'While they last | حتى نفاد الكمية | 售完为止'],
] as const

const seckill: Feature = world => ({
  'GET seckill/header': ({ language }) =>
    daySlots().map(({ time, end, status, statusName }) => ({
      time,
      statusName: say(statusName, language),
      status,
      timeSwap: String(end / 1000),
      slide: BANNERS.map(([thing, title, line]) => ({ sattDir: banner(language, thing, title, line) })),
    })),

  'GET seckill/list': call => {
    const slots = daySlots()
    // An unknown or absent time falls back to the slot with status 2, so `daySlots` must supply
    // one.
    const slot = slots.find(({ time }) => time === call.query.time) ?? slots.find(({ status }) => status === 2)!
    const { list, ...page } = pageOf(
      world.flashSales.filter(sale => runsIn(sale, slot)),
      call,
    )
    return {
      ...page,
      list: list.map(sale => {
        // `percent` is the sold share: 37 of 120 gives 31.
        const { id, name, picture, price, unit } = saleGoods(world, sale)
        return {
          id,
          title: say(name, call.language),
          image: picture,
          price: String(salePrice(sale, price)),
          otPrice: String(price),
          currency: CURRENCY,
          quota: leftOf(sale),
          unitName: say(unit, call.language),
          percent: Math.round((sale.sold / sale.total) * 100),
        }
      }),
    }
  },

  'GET seckill/detail/:id': ({ params, uid, language }) => {
    const sale = world.flashSales.find(({ id }) => id === Number(params.id)) ?? refuse('This sale is not there any more')
    const of = saleGoods(world, sale)
    // The mark is looked up by the product's id, not the sale's, so a favourite set on the
    // ordinary product page shows here too.
    const { productInfo, userCollect } = goodsDetail(of, language, world.marked.has(`${uid}:PRODUCT:${of.id}`))
    const { status, end } = stateOf(sale)
    const quota = leftOf(sale)
    // `productInfo` comes first so that the sale's price, sales and quota replace the ordinary
    // ones. `choicesOf` then gives each variant its own sale price and remaining quota.
    return {
      storeSeckill: {
        ...productInfo,
        productId: of.id,
        price: String(salePrice(sale, of.price)),
        otPrice: String(of.price),
        sales: sale.sold,
        ficti: 0,
        quota,
        quotaShow: sale.total,
        num: 1,
        seckillStatus: status,
        timeSwap: String(end / 1000),
      },
      userCollect,
      ...choicesOf(of, language, variant => ({ price: String(salePrice(sale, variant.price)), stock: variant.stock, quota: leftOf(sale, variant), quotaShow: sale.total })),
    }
  },
})

export default seckill
