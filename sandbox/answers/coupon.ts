import { CURRENCY } from '../goods'
import { refuse } from '../protocol'
import { say, texts } from '../texts'
import { open, pageOf, type Feature } from '../world'

/** `useType`: 1 for anything, 2 for some products, 3 for a category. */
const COUPONS = [
  { id: 1, useType: 1, name: 'First dinner | العشاء الأول | 首次晚餐', money: 5, minPrice: 30, day: 14 },
  { id: 2, useType: 1, name: 'Family dinner | عشاء عائلي | 家庭晚餐', money: 10, minPrice: 80, day: 14 },
  { id: 3, useType: 1, name: 'Weekend trip | رحلة نهاية الأسبوع | 周末出游', money: 25, minPrice: 300, day: 30 },
  { id: 4, useType: 2, name: 'For this product | لهذا المنتج | 本品专享', money: 3, minPrice: 20, day: 7 },
  { id: 5, useType: 3, name: 'For the whole shelf | للفئة كلها | 品类通用', money: 8, minPrice: 60, useStartTimeStr: '2027-01-01', useEndTimeStr: '2027-03-31' },
]

const coupon: Feature = world => {
  const key = (uid: number | undefined, id: unknown) => `${uid}:COUPON:${Number(id)}`
  return {
    'GET coupons': open(call => {
      const { productId, type } = call.query
      // those of products are offered beside them
      const wanted = COUPONS.filter(({ useType }) => (Number(type) ? useType === Number(type) : productId || useType === 1))
      return pageOf(wanted, call).list.map(one => ({ ...one, name: say(texts(one.name), call.language), currency: CURRENCY, isUse: world.marked.has(key(call.uid, one.id)) }))
    }),
    'POST coupon/receive': ({ uid, body }) => {
      const received = key(uid, body.couponId)
      if (world.marked.has(received)) refuse('You have this coupon already')
      world.marked.add(received)
    },
  }
}

export default coupon
