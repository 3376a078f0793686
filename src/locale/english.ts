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

/** All English texts, which define the available keys. The groups are not merged, because that would take longer than all look-ups during startup. */
export const english = [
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

type Joined<Groups> = (Groups extends unknown ? (groups: Groups) => void : never) extends (joined: infer All) => void ? All : never
type English = Joined<(typeof english)[number]>
type MessageKey = keyof English
type AnyText = { [K in MessageKey]: English[K] extends string ? K : never }[MessageKey]
/** Currency names in the app's texts. Amounts are formatted with `money` instead. */
type CurrencyText =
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
/** Keys whose value is a text, not a list. */
export type TextKey = Exclude<AnyText, CurrencyText>
export type ListKey = Exclude<MessageKey, AnyText>
export type MessageList<K extends ListKey> = English[K]
/** The last parts of a group's keys, for keys built at run time: `` `certStatus.${status}` ``. */
export type KeysIn<Group extends string> = TextKey extends infer K ? (K extends `${Group}.${infer Rest}` ? Rest : never) : never
/** Common prefixes of keys, for example "certStatus" or "scanDetail.units". */
export type TextGroup = TextKey extends infer K ? (K extends `${infer A}.${infer B}.${string}` ? `${A}.${B}` : K extends `${infer A}.${string}` ? A : never) : never
