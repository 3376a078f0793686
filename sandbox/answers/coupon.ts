/*
 * Lists the coupons on offer, which come from the fixed COUPONS, and those a person holds, which
 * come from the world.
 */
import { couponRow, COUPONS, couponsOf, isUseOf, receiveCoupon } from '../coupons'
import { open, pageOf, type Feature } from '../world'

const coupon: Feature = world => ({
  'GET coupons': open(call => {
    // A numeric type decides alone. With 0 or none, a productId admits every useType, and
    // otherwise only useType 1 remains.
    const { productId, type } = call.query
    // coupons for specific products are included
    const wanted = COUPONS.filter(({ useType, present }) => !present && (Number(type) ? useType === Number(type) : productId || useType === 1))
    return pageOf(wanted, call).list.map(one => ({ ...couponRow(one, call.language), isUse: isUseOf(world, call.uid, one) }))
  }),
  'GET coupon/list': call => {
    const isOver = call.query.type === 'unusable'
    // Both sides are booleans: unusable asks for unusable and overdue coupons, any other type for
    // the rest.
    const held = couponsOf(world, call.uid).filter(({ validStr }) => isOver === ['unusable', 'overdue'].includes(validStr))
    return pageOf(
      held.map(one => couponRow(one, call.language)),
      call,
    )
  },
  'POST coupon/receive': ({ uid, body }) => receiveCoupon(world, uid, body.couponId),
})

export default coupon
