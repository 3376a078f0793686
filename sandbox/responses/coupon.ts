/*
 * Lists the coupons on offer and the user's own ones, and passes requests to receive a coupon on
 * to receiveCoupon.
 */
import { toCouponRow, COUPONS, getUserCoupons, getCouponUse, receiveCoupon } from '../coupons'
import { allowGuests, paginate, type Feature } from '../world'

const coupon: Feature = world => ({
  'GET coupons': allowGuests(call => {
    // A type other than 0 selects that useType, even with a productId. Without a type, a productId
    // lets all kinds through; otherwise only useType 1 remains. Gifts are left out in each case.
    const { productId, type } = call.query
    // coupons for specific products are included
    const coupons = COUPONS.filter(
      ({ useType, isGift: present }) =>
        !present && (Number(type) ? useType === Number(type) : productId || useType === 1),
    )
    return paginate(coupons, call).list.map(coupon => ({
      ...toCouponRow(coupon, call.language),
      isUse: getCouponUse(world, call.uid, coupon),
    }))
  }),
  'GET coupon/list': call => {
    const isUnusable = call.query.type === 'unusable'
    // Comparing two booleans splits the coupons into two lists without overlap: unused ones that
    // still work, and those marked unusable or overdue.
    const coupons = getUserCoupons(world, call.uid).filter(
      ({ validStr }) => isUnusable === ['unusable', 'overdue'].includes(validStr),
    )
    return paginate(
      coupons.map(coupon => toCouponRow(coupon, call.language)),
      call,
    )
  },
  'POST coupon/receive': ({ uid, body }) => receiveCoupon(world, uid, body.couponId),
})

export default coupon
