import { SHOP_CURRENCY } from './goods'
import { refuse } from './protocol'
import { translate, parseTranslations } from './texts'
import type { World } from './world'

const formatDayFromNow = (days: number) => new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)
const createDates = (from: number, until: number) => ({
  useStartTimeStr: formatDayFromNow(from),
  useEndTimeStr: formatDayFromNow(until),
})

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
  isGift?: boolean
}

/**
 * `useType`: 1 any product, 2 some products, 3 a category. A gift cannot be claimed; the sample user has it from the
 * beginning.
 */
export const COUPONS: Coupon[] = [
  { id: 1, useType: 1, name: 'First dinner | العشاء الأول | 首次晚餐', money: 5, minPrice: 30, day: 14 },
  { id: 2, useType: 1, name: 'Family dinner | عشاء عائلي | 家庭晚餐', money: 10, minPrice: 80, day: 14 },
  { id: 3, useType: 1, name: 'Weekend trip | رحلة نهاية الأسبوع | 周末出游', money: 25, minPrice: 300, day: 30 },
  { id: 4, useType: 2, name: 'For this product | لهذا المنتج | 本品专享', money: 3, minPrice: 20, day: 7 },
  {
    id: 5,
    useType: 3,
    name: 'For the whole shelf | للفئة كلها | 品类通用',
    money: 8,
    minPrice: 60,
    ...createDates(0, 90),
  },
  {
    id: 6,
    useType: 1,
    name: 'Welcome back | أهلاً بعودتك | 欢迎回来',
    money: 5,
    minPrice: 30,
    ...createDates(-31, 333),
    isGift: true,
  },
  {
    id: 7,
    useType: 1,
    name: 'A gift for Eid | هدية العيد | 开斋节礼券',
    money: 12,
    minPrice: 60,
    ...createDates(-31, 333),
    isGift: true,
  },
  {
    id: 8,
    useType: 1,
    name: 'For the whole family | للعائلة كلها | 全家优惠',
    money: 30,
    minPrice: 200,
    ...createDates(-31, 333),
    isGift: true,
  },
  {
    id: 9,
    useType: 3,
    name: 'Lanterns for Ramadan | فوانيس رمضان | 斋月灯饰',
    money: 6.5,
    minPrice: 40,
    ...createDates(20, 50),
    isGift: true,
  },
  { id: 10, useType: 2, name: 'Honey week | أسبوع العسل | 蜂蜜周', money: 4, ...createDates(-60, -30), isGift: true },
]

/** The entry in `world.marked` while a user has the coupon. */
const getCouponMark = (uid: number | undefined, id: unknown) => `${uid}:COUPON:${Number(id)}`
/** The entry in `world.marked` once the user has used the coupon. */
const getUsedCouponMark = (uid: number | undefined, id: unknown) => `${uid}:SPENT_COUPON:${Number(id)}`

const changeCouponCount = (world: World, uid: number | undefined, change: number) => {
  const { record } = world.person(uid)!
  record.couponCount = (record.couponCount ?? 0) + change
}

export function receiveCoupon(world: World, uid: number | undefined, id: unknown) {
  if (!COUPONS.some(coupon => coupon.id === id && !coupon.isGift)) refuse('This coupon is no longer offered')
  if (world.marked.has(getCouponMark(uid, id))) refuse('You have this coupon already')
  world.marked.add(getCouponMark(uid, id))
  changeCouponCount(world, uid, 1)
}

export function spendCoupon(world: World, uid: number, id: unknown) {
  if (!world.marked.delete(getCouponMark(uid, id))) return
  world.marked.add(getUsedCouponMark(uid, id))
  changeCouponCount(world, uid, -1)
}

/** Returns a coupon to the user after an order was cancelled. */
export function returnCoupon(world: World, uid: number, id: unknown) {
  if (!world.marked.delete(getUsedCouponMark(uid, id))) return
  world.marked.add(getCouponMark(uid, id))
  changeCouponCount(world, uid, 1)
}

/** Returns the `isUse` value of the API: 0 not received, 1 received, 2 used, so that it can be received again. */
export const getCouponUse = (world: World, uid: number | undefined, { id }: Coupon) =>
  world.marked.has(getCouponMark(uid, id)) ? 1 : world.marked.has(getUsedCouponMark(uid, id)) ? 2 : 0

const getToday = () => formatDayFromNow(0)
function getValidity({ useStartTimeStr = '', useEndTimeStr }: Coupon) {
  if (useEndTimeStr && useEndTimeStr < getToday()) return 'overdue'
  return useStartTimeStr > getToday() ? 'notStart' : 'usable'
}

/** Returns the user's coupons with their status: "usable", "notStart", "overdue", or "unusable" if used. */
export const getUserCoupons = (world: World, uid: number | undefined) =>
  COUPONS.flatMap(coupon => {
    // the validity starts on the day of receipt
    const couponWithDates = { ...createDates(0, coupon.day ?? 0), ...coupon }
    return [
      ...(world.marked.has(getCouponMark(uid, coupon.id))
        ? [{ ...couponWithDates, validStr: getValidity(couponWithDates) }]
        : []),
      ...(world.marked.has(getUsedCouponMark(uid, coupon.id)) ? [{ ...couponWithDates, validStr: 'unusable' }] : []),
    ]
  })

export const toCouponRow = ({ isGift: _, ...coupon }: Coupon, language: string) => ({
  ...coupon,
  name: translate(parseTranslations(coupon.name), language),
  currency: SHOP_CURRENCY,
})
