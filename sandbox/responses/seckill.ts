/*
 * Serves the flash sales: the slots of the day, the sales in a slot and the details of one sale. A
 * sale holds the quantities and refers to a product, so each answer joins the two and takes the
 * reduced price from getSalePrice. Prices are sent as text, with the usual one in otPrice. Nothing
 * is changed here; the sales and the marked products belong to the world.
 */
import { getBannerUrl } from '../banners'
import {
  getTodaySlots,
  getRemainingQuantity,
  isInSlot,
  findSaleProduct,
  getSalePrice,
  getSaleStatus,
} from '../flashSales'
import { toProductOptions, SHOP_CURRENCY, toProductDetail } from '../goods'
import { refuse } from '../protocol'
import { translate } from '../texts'
import { paginate, type Feature } from '../world'

const BANNERS = [
  ['wrapped-gift', 'Ramadan pantry | مؤونة رمضان | 斋月食材', 'Up to 40% off today | خصم حتى 40% اليوم | 今日低至六折'],
  ['honey-pot', 'Sweet things | حلويات | 甜蜜时光', 'While they last | حتى نفاد الكمية | 售完为止'],
] as const

const seckill: Feature = world => ({
  'GET seckill/header': ({ language }) =>
    getTodaySlots().map(({ time, end, status, statusName }) => ({
      time,
      statusName: translate(statusName, language),
      status,
      timeSwap: String(end / 1000),
      slide: BANNERS.map(([icon, title, line]) => ({ sattDir: getBannerUrl(language, icon, title, line) })),
    })),

  'GET seckill/list': call => {
    const slots = getTodaySlots()
    // Without a matching time the slot with status 2 is used, so the slots of a day must include
    // one.
    const slot = slots.find(({ time }) => time === call.query.time) ?? slots.find(({ status }) => status === 2)!
    // Cuts the page before the products are looked up. The other fields of the page are passed on
    // as they are.
    const { list, ...page } = paginate(
      world.flashSales.filter(sale => isInSlot(sale, slot)),
      call,
    )
    // The percentage is the part already sold: 30 of 40 gives 75.
    return {
      ...page,
      list: list.map(sale => {
        const { id, name, picture, price, unit } = findSaleProduct(world, sale)
        return {
          id,
          title: translate(name, call.language),
          image: picture,
          price: String(getSalePrice(sale, price)),
          otPrice: String(price),
          currency: SHOP_CURRENCY,
          quota: getRemainingQuantity(sale),
          unitName: translate(unit, call.language),
          percent: Math.round((sale.sold / sale.total) * 100),
        }
      }),
    }
  },

  'GET seckill/detail/:id': ({ params, uid, language }) => {
    const sale =
      world.flashSales.find(({ id }) => id === Number(params.id)) ?? refuse('This sale is not there any more')
    const product = findSaleProduct(world, sale)
    // Marked products are stored as "uid:PRODUCT:id", so the mark belongs to the product and not
    // to the sale.
    const { productInfo, userCollect } = toProductDetail(
      product,
      language,
      world.marked.has(`${uid}:PRODUCT:${product.id}`),
    )
    const { status, end } = getSaleStatus(sale)
    const quota = getRemainingQuantity(sale)
    // The product's fields are spread first so that the price and quantities of the sale replace
    // them. Each variant gets its own sale price and remaining quantity, while quotaShow is the
    // total of the whole sale.
    return {
      storeSeckill: {
        ...productInfo,
        productId: product.id,
        price: String(getSalePrice(sale, product.price)),
        otPrice: String(product.price),
        sales: sale.sold,
        ficti: 0,
        quota,
        quotaShow: sale.total,
        num: 1,
        seckillStatus: status,
        timeSwap: String(end / 1000),
      },
      userCollect,
      ...toProductOptions(product, language, variant => ({
        price: String(getSalePrice(sale, variant.price)),
        stock: variant.stock,
        quota: getRemainingQuantity(sale, variant),
        quotaShow: sale.total,
      })),
    }
  },
})

export default seckill
