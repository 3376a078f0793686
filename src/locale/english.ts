import account from './messages/en/account.json'
import bargains from './messages/en/bargains.json'
import certification from './messages/en/certification.json'
import core from './messages/en/core.json'
import coupons from './messages/en/coupons.json'
import home from './messages/en/home.json'
import message from './messages/en/message.json'
import payouts from './messages/en/payouts.json'
import planner from './messages/en/planner.json'
import points from './messages/en/points.json'
import procurement from './messages/en/procurement.json'
import promoter from './messages/en/promoter.json'
import refunds from './messages/en/refunds.json'
import sales from './messages/en/sales.json'
import scanner from './messages/en/scanner.json'
import sending from './messages/en/sending.json'
import shop from './messages/en/shop.json'
import shopOrders from './messages/en/shopOrders.json'
import survey from './messages/en/survey.json'
import trade from './messages/en/trade.json'
import travel from './messages/en/travel.json'
import user from './messages/en/user.json'
import wallet from './messages/en/wallet.json'

/**
 * All English texts, which define the available keys. The files are not merged: during startup, that would take longer
 * than searching them one after the other.
 */
export const englishMessages = [
  core,
  account,
  home,
  scanner,
  message,
  trade,
  planner,
  travel,
  user,
  survey,
  shop,
  shopOrders,
  coupons,
  refunds,
  wallet,
  sales,
  bargains,
  points,
  promoter,
  certification,
  procurement,
  payouts,
  sending,
] as const

/** The intersection of the types in a union. */
type Intersection<Union> = (Union extends unknown ? (member: Union) => void : never) extends (all: infer All) => void
  ? All
  : never
type English = Intersection<(typeof englishMessages)[number]>
type MessageKey = keyof English
/** Keys whose value is a text, not a list. */
type AnyTextKey = { [K in MessageKey]: English[K] extends string ? K : never }[MessageKey]
/**
 * Keys of texts that name a fixed currency. They must not be used: `utils/text/money.ts` formats amounts with their own
 * currency.
 */
type CurrencyTextKey =
  | 'symbol.currency'
  | 'symbol.unit'
  | 'commons.currencySymbol'
  | 'homeIndex.yuan'
  | 'travelProductDetail.priceSymbol'
  | 'userMoney.totalAssets'
  | 'userMoney.totalConsumption'
  | 'userMoney.totalRecharge'
  | 'usersGetCoupon.yuan'
  | 'usersPromoterList.currency'
  | 'usersSpreadMoney.currencySymbol'
/** The keys of all texts that screens may show. */
export type TextKey = Exclude<AnyTextKey, CurrencyTextKey>
/** Keys whose value is a list. */
export type ListKey = Exclude<MessageKey, AnyTextKey>
/** The type of the list with this key. Its items are texts or records. */
export type MessageList<K extends ListKey> = English[K]
/** The keys of a group without the group's name, for keys built at run time: `` `certStatus.${status}` ``. */
export type KeysInGroup<Group extends string> = TextKey extends infer K
  ? K extends `${Group}.${infer Rest}`
    ? Rest
    : never
  : never
/** Common prefixes of keys, for example "certStatus" or "scanDetail.units". */
export type TextGroup = TextKey extends infer K
  ? K extends `${infer A}.${infer B}.${string}`
    ? `${A}.${B}`
    : K extends `${infer A}.${string}`
      ? A
      : never
  : never
