import { flag, list, number, or, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { shopPayment } from './order'

const rechargeOption = record(
  {
    /** What is paid. */
    price: number,
    id: number,
  },
  {
    /** What comes on top. */
    giveMoney: number,
  },
)

const rechargeOffer = record(
  {
    rechargeQuota: list(rechargeOption),
    /** What there is to know, point by point. */
    rechargeAttention: list(text),
  },
  {
    /** That of the balance, of the commission and of all amounts here. */
    currency: text,
  },
)

export const getRechargeApi = (signal?: AbortSignal) => backend.get('wallet/recharge', undefined, { read: rechargeOffer, signal })
/** Begins to pay for an option, or for another amount (`id` 0), by WeChat. */
export const createRecharge = (recharge: { id: Id; price: number }) => backend.post('wallet/recharge', recharge, { read: shopPayment, onLostResponse: 'repeatable' })
/** Moves commission into the balance. */
export const transferIn = (transfer: { price: number }) => backend.post('wallet/transfer', transfer, { onLostResponse: 'tracked' })

const memberLevel = record({
  /** The points from which it is reached. */
  experience: number,
})
export const getlevelInfo = (signal?: AbortSignal) => backend.get('member/levels', undefined, { read: list(memberLevel), signal })

const experienceRecord = record(
  { title: text, experience: number },
  {
    createTime: text,
    /** 1 for points that were earned, else they were taken. */
    type: number,
  },
)
export const getlevelExpList = (query: Paging, signal?: AbortSignal) => backend.get('member/experience', query, { read: page(experienceRecord), signal })

const balance = record(
  {},
  {
    nowMoney: text,
    /** All that was ever spent. */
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
    /** Money that came in: any number but 0 says so. */
    pm: (value: unknown) => flag(value) ?? Boolean(number(value)),
    currency: text,
  },
)
/** What changed the balance, under the month in which it did. */
export const getBillList = (query: Paging & { type?: BillType }, signal?: AbortSignal) =>
  backend.get('wallet/bills', query, { read: page(record({ date: or(text, ''), list: list(bill) })), signal })
