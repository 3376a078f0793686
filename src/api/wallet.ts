import { flag, list, number, withDefault, page, record, text, type Id, type Paging } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { shopPaymentSchema } from './order'

const rechargeOptionSchema = record(
  {
    /** What the user pays. */
    price: number,
    id: number,
  },
  {
    /** Bonus that is added to the balance on top of `price`. */
    giveMoney: number,
  },
)

const rechargeOfferSchema = record(
  {
    rechargeQuota: list(rechargeOptionSchema),
    /** Notes for the user. */
    rechargeAttention: list(text),
  },
  {
    /** The currency of `price` and `giveMoney`, and of the user's balance and commission. */
    currency: text,
  },
)

/** Returns the amounts that users can add to their balance. */
export const getRechargeApi = (signal?: AbortSignal) =>
  backend.get('wallet/recharge', undefined, { schema: rechargeOfferSchema, signal })
/**
 * Starts a WeChat payment that adds money to the user's balance. `id` is that of the selected amount, or 0 for an
 * amount that the user has entered.
 */
export const createRecharge = (recharge: { id: Id; price: number }) =>
  backend.post('wallet/recharge', recharge, { schema: shopPaymentSchema, onLostResponse: 'unknown' })
/** Moves money that the user has earned as promoter to their balance. */
export const transferIn = (transfer: { price: number }) =>
  backend.post('wallet/transfer', transfer, { onLostResponse: 'tracked' })

const memberLevelSchema = record({
  /** How many experience points this level requires. */
  experience: number,
})
/** Returns the member levels. */
export const getlevelInfo = (signal?: AbortSignal) =>
  backend.get('member/levels', undefined, { schema: list(memberLevelSchema), signal })

const experienceRecordSchema = record(
  { title: text, experience: number },
  {
    createTime: text,
    /** 1 for earned points; any other value means lost points. */
    type: number,
  },
)
/** Returns how the user has earned and lost experience points. */
export const getlevelExpList = (query: Paging, signal?: AbortSignal) =>
  backend.get('member/experience', query, { schema: page(experienceRecordSchema), signal })

const balanceSchema = record(
  {},
  {
    nowMoney: text,
    /** What the user has spent in total. */
    orderStatusSum: text,
    currency: text,
  },
)
/** Returns the user's balance. */
export const getuserDalance = (signal?: AbortSignal) =>
  backend.get('wallet/balance', undefined, { schema: balanceSchema, signal })

export type BillType = 'all' | 'expenditure' | 'income'

const billSchema = record(
  { title: withDefault(text, ''), number: withDefault(text, '') },
  {
    add_time: text,
    /** Whether it is income: any number except 0 means yes. */
    pm: (value: unknown) => flag(value) ?? Boolean(number(value)),
    currency: text,
  },
)
/** Returns what has changed the user's balance, by month. */
export const getBillList = (query: Paging & { type?: BillType }, signal?: AbortSignal) =>
  backend.get('wallet/bills', query, {
    schema: page(record({ date: withDefault(text, ''), list: list(billSchema) })),
    signal,
  })
