import { CURRENCY } from './goods'
import { refuse } from './protocol'
import { say, texts } from './texts'
import type { World } from './world'

const dayFrom = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
const dates = (from: number, until: number) => ({ useStartTimeStr: dayFrom(from), useEndTimeStr: dayFrom(until) })

interface Coupon {
  id: number
  useType: number
  name: string
  money: number
  minPrice?: number
  /** Days of validity after receipt; not set for coupons with fixed dates. */
  day?: number
  useStartTimeStr?: string
  useEndTimeStr?: string
  present?: boolean
}

/** `useType`: 1 any product, 2 some products, 3 a category. A `present` cannot be received; its owner has it from the beginning. */
export const COUPONS: Coupon[] = [
  { id: 1, useType: 1, name: 'First dinner | العشاء الأول | 首次晚餐', money: 5, minPrice: 30, day: 14 },
  { id: 2, useType: 1, name: 'Family dinner | عشاء عائلي | 家庭晚餐', money: 10, minPrice: 80, day: 14 },
  { id: 3, useType: 1, name: 'Weekend trip | رحلة نهاية الأسبوع | 周末出游', money: 25, minPrice: 300, day: 30 },
  { id: 4, useType: 2, name: 'For this product | لهذا المنتج | 本品专享', money: 3, minPrice: 20, day: 7 },
  { id: 5, useType: 3, name: 'For the whole shelf | للفئة كلها | 品类通用', money: 8, minPrice: 60, ...dates(0, 90) },
  { id: 6, useType: 1, name: 'Welcome back | أهلاً بعودتك | 欢迎回来', money: 5, minPrice: 30, ...dates(-31, 333), present: true },
  { id: 7, useType: 1, name: 'A gift for Eid | هدية العيد | 开斋节礼券', money: 12, minPrice: 60, ...dates(-31, 333), present: true },
  { id: 8, useType: 1, name: 'For the whole family | للعائلة كلها | 全家优惠', money: 30, minPrice: 200, ...dates(-31, 333), present: true },
  { id: 9, useType: 3, name: 'Lanterns for Ramadan | فوانيس رمضان | 斋月灯饰', money: 6.5, minPrice: 40, ...dates(20, 50), present: true },
  { id: 10, useType: 2, name: 'Honey week | أسبوع العسل | 蜂蜜周', money: 4, ...dates(-60, -30), present: true },
]

/** The entries in `world.marked` for a coupon that a user has, or had. */
const couponMark = (uid: number | undefined, id: unknown) => `${uid}:COUPON:${Number(id)}`
const spentMark = (uid: number | undefined, id: unknown) => `${uid}:SPENT_COUPON:${Number(id)}`

const count = (world: World, uid: number | undefined, change: number) => {
  const { record } = world.person(uid)!
  record.couponCount = (record.couponCount ?? 0) + change
}

export function receiveCoupon(world: World, uid: number | undefined, id: unknown) {
  if (!COUPONS.some(one => one.id === id && !one.present)) refuse('This coupon is no longer offered')
  if (world.marked.has(couponMark(uid, id))) refuse('You have this coupon already')
  world.marked.add(couponMark(uid, id))
  count(world, uid, 1)
}

export function spendCoupon(world: World, uid: number, id: unknown) {
  if (!world.marked.delete(couponMark(uid, id))) return
  world.marked.add(spentMark(uid, id))
  count(world, uid, -1)
}

/** Returns a coupon to the user after an order was cancelled. */
export function returnCoupon(world: World, uid: number, id: unknown) {
  if (!world.marked.delete(spentMark(uid, id))) return
  world.marked.add(couponMark(uid, id))
  count(world, uid, 1)
}

/** Returns 1 while the user has the coupon, and 2 if it was used and can be received again. */
export const isUseOf = (world: World, uid: number | undefined, { id }: Coupon) => (world.marked.has(couponMark(uid, id)) ? 1 : world.marked.has(spentMark(uid, id)) ? 2 : 0)

const today = () => dayFrom(0)
function stateOf({ useStartTimeStr = '', useEndTimeStr }: Coupon) {
  if (useEndTimeStr && useEndTimeStr < today()) return 'overdue'
  return useStartTimeStr > today() ? 'notStart' : 'usable'
}

/** Returns the user's coupons with their status: "usable", "notStart", "overdue", or "unusable" if used. */
export const couponsOf = (world: World, uid: number | undefined) =>
  COUPONS.flatMap(coupon => {
    // the validity starts on the day of receipt
    const dated = { ...dates(0, coupon.day ?? 0), ...coupon }
    return [
      ...(world.marked.has(couponMark(uid, coupon.id)) ? [{ ...dated, validStr: stateOf(dated) }] : []),
      ...(world.marked.has(spentMark(uid, coupon.id)) ? [{ ...dated, validStr: 'unusable' }] : []),
    ]
  })

export const couponRow = ({ present: _, ...coupon }: Coupon, language: string) => ({ ...coupon, name: say(texts(coupon.name), language), currency: CURRENCY })
