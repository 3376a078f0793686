import { refuse } from '../protocol'
import type { Feature } from '../world'

const coupon: Feature = world => ({
  'POST coupon/receive': ({ uid, body }) => {
    const received = `${uid}:COUPON:${body.couponId}`
    if (world.marked.has(received)) refuse('You have this coupon already')
    world.marked.add(received)
  },
})

export default coupon
