/*
 * Supplies sample balance changes for one user and the helpers that prepare them for display. The
 * rows are kept as text with ages in days, and each call turns them into records with times
 * counted back from the present, so the history always looks recent. Titles stay in their
 * three-language form in the records and are translated only when a language is known. Grouping by
 * month relies on the order of the rows it receives, so choose one balance type or sort by time
 * first.
 */
import dayjs from 'dayjs'
import { translate, parseTranslations } from './texts'

/** The balances of a user, named like their fields in the user record: money, commission, points and experience. */
export type BalanceType = 'nowMoney' | 'brokeragePrice' | 'integral' | 'experience'

/** One change of a balance; negative for deductions. */
export interface BalanceChange {
  /**
   * The same user, 1, in all sample rows.
   */
  uid: number
  /**
   * Tells which balance the amount belongs to. Amounts of different types must not be added
   * together.
   */
  holding: BalanceType
  /**
   * In the unit of its balance, so it can have decimals for money, such as -62.9.
   */
  amount: number
  /** The reason for the change, in three languages: "English | العربية | 中文". */
  title: string
  /**
   * Milliseconds since the Unix epoch, as `Date.now()` counts them.
   */
  at: number
}

/**
 * In milliseconds. Fractions of a day work too: 0.4 days are 34,560,000 ms, or 9.6 hours.
 */
const DAY = 86_400_000

/** Each row: balance type | days ago | amount | reason. The current balance is the sum of the amounts. */
const ROWS = `
integral | 0.4 | 86 | Order TS2026121908 | الطلب TS2026121908 | 订单 TS2026121908
integral | 1.2 | -240 | Discount on an order | خصم على طلب | 订单抵扣
integral | 1.6 | 50 | A friend joined: Yusuf | انضم صديق: يوسف | 好友加入：优素福
integral | 4 | 20 | Checked in at Nasi Kandar House | تسجيل زيارة مطعم ناسي كاندار | 餐厅打卡
integral | 9 | 64 | Order TS2026121021 | الطلب TS2026121021 | 订单 TS2026121021
integral | 16 | 100 | Survey completed | إكمال الاستبيان | 完成问卷
integral | 23 | 10 | A review with photos | تقييم مع صور | 带图评价
integral | 31 | -150 | Discount on an order | خصم على طلب | 订单抵扣
integral | 38 | 50 | A friend joined: Aisha | انضمت صديقة: عائشة | 好友加入：阿伊莎
integral | 44 | 42 | Order TS2026111706 | الطلب TS2026111706 | 订单 TS2026111706
integral | 52 | 20 | Checked in at Warung Hijau | تسجيل زيارة وارونغ هيجاو | 餐厅打卡
integral | 66 | 50 | A friend joined: Omar | انضم صديق: عمر | 好友加入：奥马尔
nowMoney | 0.6 | -62.9 | Order TS2026121908 | الطلب TS2026121908 | 订单 TS2026121908
nowMoney | 3 | 50 | Recharge | شحن الرصيد | 充值
nowMoney | 5 | -18.5 | Order TS2026121433 | الطلب TS2026121433 | 订单 TS2026121433
nowMoney | 8 | 18.5 | Refund of TS2026121433 | استرداد مبلغ TS2026121433 | 退款 TS2026121433
nowMoney | 12 | -24.9 | Order TS2026120702 | الطلب TS2026120702 | 订单 TS2026120702
nowMoney | 17 | 40 | From commission | من العمولة | 佣金转入
nowMoney | 33 | -32 | Order TS2026111604 | الطلب TS2026111604 | 订单 TS2026111604
nowMoney | 35 | -14 | Order TS2026111427 | الطلب TS2026111427 | 订单 TS2026111427
nowMoney | 37 | 5 | Recharge bonus | مكافأة الشحن | 充值赠送
nowMoney | 37 | 100 | Recharge | شحن الرصيد | 充值
nowMoney | 41 | -46 | Order TS2026110819 | الطلب TS2026110819 | 订单 TS2026110819
nowMoney | 44 | -9.4 | Order TS2026110511 | الطلب TS2026110511 | 订单 TS2026110511
nowMoney | 47 | 30 | From commission | من العمولة | 佣金转入
nowMoney | 63 | -38 | Order TS2026101708 | الطلب TS2026101708 | 订单 TS2026101708
nowMoney | 70 | 50 | Recharge | شحن الرصيد | 充值
nowMoney | 95 | -21.3 | Order TS2026091525 | الطلب TS2026091525 | 订单 TS2026091525
nowMoney | 101 | 30 | Recharge | شحن الرصيد | 充值
experience | 0.4 | 63 | Order TS2026121908 | الطلب TS2026121908 | 订单 TS2026121908
experience | 1.3 | 10 | Daily sign-in | الحضور اليومي | 每日签到
experience | 2.3 | 10 | Daily sign-in | الحضور اليومي | 每日签到
experience | 8 | -19 | Returned order TS2026121433 | إرجاع الطلب TS2026121433 | 退货订单 TS2026121433
experience | 9 | 64 | Order TS2026121021 | الطلب TS2026121021 | 订单 TS2026121021
experience | 12 | 25 | Order TS2026120702 | الطلب TS2026120702 | 订单 TS2026120702
experience | 33 | 42 | Order TS2026111604 | الطلب TS2026111604 | 订单 TS2026111604
experience | 41 | 46 | Order TS2026110819 | الطلب TS2026110819 | 订单 TS2026110819
experience | 70 | 99 | Order TS2026101004 | الطلب TS2026101004 | 订单 TS2026101004`

/**
 * Each call builds new records, so a caller can add or change rows without affecting another. Rows
 * run from newest to oldest within a type, but the types follow one another, so the whole array is
 * not in order of time.
 */
export const createSampleLedger = (): BalanceChange[] =>
  ROWS.trim()
    .split('\n')
    .map((row): BalanceChange => {
      // The title contains the separator itself, so the rest element collects its three parts and
      // `join` below restores them. The separator includes both spaces; without them a row would
      // not split.
      const [holding, days, amount, ...title] = row.split(' | ')
      return {
        uid: 1,
        holding: holding as BalanceType,
        amount: Number(amount),
        title: title.join(' | '),
        at: Date.now() - Number(days) * DAY,
      }
    })

/** Returns a display time such as "2027-01-31 09:05", as the server does. */
export const formatDisplayTime = (at: number) => dayjs(at).format('YYYY-MM-DD HH:mm')

/**
 * Needs nothing but the title, so other objects that have one in the same three-language form can
 * be passed too.
 */
export const translateTitle = ({ title }: Pick<BalanceChange, 'title'>, language: string) =>
  translate(parseTranslations(title), language)

/** Groups rows by month. A month can continue on the next page. */
export function groupByMonth<T>(rows: readonly T[], getTime: (row: T) => number) {
  // Compares each row only with the latest group, which takes one pass and keeps the order. Rows
  // from January, January and December give two groups; January, December, January would give
  // three, with January twice.
  const months: { date: string; list: T[] }[] = []
  for (const row of rows) {
    // The month is taken in the local time zone, so a change close to midnight on the last day can
    // fall into different months on different machines.
    const date = dayjs(getTime(row)).format('YYYY-MM')
    // On the first row there is no group yet; the optional chaining then gives undefined, which
    // differs from any month and opens the first group.
    if (months.at(-1)?.date !== date) months.push({ date, list: [] })
    months.at(-1)!.list.push(row)
  }
  // Empty input gives an empty array.
  return months
}
