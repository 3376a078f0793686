import { flag, list, number, or, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { shopPayment } from './order'

const rechargeOption = record(
  {
    /** The amount to pay. */
    price: number,
    id: number,
  },
  {
    /** The bonus. */
    giveMoney: number,
  },
)

const rechargeOffer = record(
  {
    rechargeQuota: list(rechargeOption),
    /** Notes for the user. */
    rechargeAttention: list(text),
  },
  {
    /** Currency of the balance, the commission and all amounts here. */
    currency: text,
  },
)

export const getRechargeApi = (signal?: AbortSignal) => backend.get('wallet/recharge', undefined, { read: rechargeOffer, signal })
/** Starts a WeChat payment for an option or, with `id` 0, for any other amount. */
export const createRecharge = (recharge: { id: Id; price: number }) => backend.post('wallet/recharge', recharge, { read: shopPayment, onLostResponse: 'repeatable' })
/** Transfers commission to the balance. */
export const transferIn = (transfer: { price: number }) => backend.post('wallet/transfer', transfer, { onLostResponse: 'tracked' })

const memberLevel = record({
  /** Points required for the level. */
  experience: number,
})
export const getlevelInfo = (signal?: AbortSignal) => backend.get('member/levels', undefined, { read: list(memberLevel), signal })

const experienceRecord = record(
  { title: text, experience: number },
  {
    createTime: text,
    /** 1 for earned points; any other value means deducted. */
    type: number,
  },
)
export const getlevelExpList = (query: Paging, signal?: AbortSignal) => backend.get('member/experience', query, { read: page(experienceRecord), signal })

const balance = record(
  {},
  {
    nowMoney: text,
    /** Total amount spent. */
    orderStatusSum: text,
    currency: text,
  },
)
export const getuserDalance = (signal?: AbortSignal) => backend.get('wallet/balance', undefined, { read: balance, signal })

export type BillType = 'all' | 'expenditure' | 'income'

const bill = record(
  { title: or(text, ''), number: or(text, '') },
  {
    add_time: text,
    /** Whether it is income: any number except 0 means yes. */
    pm: (value: unknown) => flag(value) ?? Boolean(number(value)),
    currency: text,
  },
)
/** Returns the balance changes, grouped by month. */
export const getBillList = (query: Paging & { type?: BillType }, signal?: AbortSignal) =>
  backend.get('wallet/bills', query, { read: page(record({ date: or(text, ''), list: list(bill) })), signal })
