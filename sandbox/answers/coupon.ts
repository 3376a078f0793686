import { couponMark, couponRow, COUPONS } from '../coupons'
import { refuse } from '../protocol'
import { open, pageOf, type Feature } from '../world'

const coupon: Feature = world => ({
  'GET coupons': open(call => {
    const { productId, type } = call.query
    // those of products are offered beside them
    const wanted = COUPONS.filter(({ useType, present }) => !present && (Number(type) ? useType === Number(type) : productId || useType === 1))
    return pageOf(wanted, call).list.map(one => ({ ...couponRow(one, call.language), isUse: world.marked.has(couponMark(call.uid, one.id)) }))
  }),
  'POST coupon/receive': ({ uid, body }) => {
    const received = couponMark(uid, body.couponId)
    if (world.marked.has(received)) refuse('You have this coupon already')
    world.marked.add(received)
  },
})

export default coupon
