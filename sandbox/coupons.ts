import { CURRENCY } from './goods'
import { say, texts } from './texts'

/** `useType`: 1 for anything, 2 for some products, 3 for a category. A present is nobody's to take: its owner has it from the start. */
export const COUPONS = [
  { id: 1, useType: 1, name: 'First dinner | العشاء الأول | 首次晚餐', money: 5, minPrice: 30, day: 14 },
  { id: 2, useType: 1, name: 'Family dinner | عشاء عائلي | 家庭晚餐', money: 10, minPrice: 80, day: 14 },
  { id: 3, useType: 1, name: 'Weekend trip | رحلة نهاية الأسبوع | 周末出游', money: 25, minPrice: 300, day: 30 },
  { id: 4, useType: 2, name: 'For this product | لهذا المنتج | 本品专享', money: 3, minPrice: 20, day: 7 },
  { id: 5, useType: 3, name: 'For the whole shelf | للفئة كلها | 品类通用', money: 8, minPrice: 60, useStartTimeStr: '2027-01-01', useEndTimeStr: '2027-03-31' },
  { id: 6, useType: 1, name: 'Welcome back | أهلاً بعودتك | 欢迎回来', money: 5, minPrice: 30, useStartTimeStr: '2026-12-01', useEndTimeStr: '2027-12-31', present: true },
  { id: 7, useType: 1, name: 'A gift for Eid | هدية العيد | 开斋节礼券', money: 12, minPrice: 60, useStartTimeStr: '2026-12-01', useEndTimeStr: '2027-12-31', present: true },
  { id: 8, useType: 1, name: 'For the whole family | للعائلة كلها | 全家优惠', money: 30, minPrice: 200, useStartTimeStr: '2026-12-01', useEndTimeStr: '2027-12-31', present: true },
]
type Coupon = (typeof COUPONS)[number]

/** What tells, among the marks of the world, that a user has a coupon. */
export const couponMark = (uid: number | undefined, id: unknown) => `${uid}:COUPON:${Number(id)}`

export const couponRow = ({ present: _, ...coupon }: Coupon, language: string) => ({ ...coupon, name: say(texts(coupon.name), language), currency: CURRENCY })
