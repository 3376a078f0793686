import {
  flag,
  id,
  list,
  milliseconds,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
} from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

// The server calls a flash sale "seckill". It takes place in a time slot of the day.

/** Status of a flash sale or of its time slot: 0 ended, 1 upcoming, 2 running. */
export type FlashSaleStatus = 0 | 1 | 2
const statusSchema = (value: unknown) =>
  [0, 1, 2].find(status => status === number(value)) as FlashSaleStatus | undefined

/** A time slot of the day with flash sales. `slide` are the pictures shown above its products. */
const timeSlotSchema = record(
  { /** Start and end, for example "10:00,14:00". */ time: text, slide: list(record({ sattDir: text })) },
  { statusName: text, status: statusSchema, /** When the slot ends. */ timeSwap: milliseconds },
)
export type FlashSaleTimeSlot = Infer<typeof timeSlotSchema>

const seckillRowSchema = record(
  { id, title: withDefault(text, '') },
  {
    image: text,
    price: text,
    /** Price before the sale. */
    otPrice: text,
    currency: text,
    /** Pieces left. */
    quota: number,
    unitName: text,
    /** Percentage sold. */
    percent: number,
  },
)
export type FlashSaleProduct = Infer<typeof seckillRowSchema>

const [requiredFields, optionalFields] = promotedProductFields
const seckillSchema = record(
  { ...requiredFields, seckillStatus: withDefault(statusSchema, 0) },
  {
    ...optionalFields,
    /** When the sale ends. */
    timeSwap: milliseconds,
    /** Maximum quantity per order. Not used: the app allows one piece. */
    num: number,
  },
)
const seckillDetailSchema = record({ storeSeckill: seckillSchema, ...variantFields }, { userCollect: flag })

/** Returns the time slots with flash sales. */
export const seckillHeaderApi = (signal?: AbortSignal) =>
  backend.get('seckill/header', {}, { schema: list(timeSlotSchema), signal })
/** Returns the flash sales of a time slot. Without `time`, the server chooses the slot. */
export const getSeckillList = (query: Paging & { time?: string }, signal?: AbortSignal) =>
  backend.get('seckill/list', query, { schema: page(seckillRowSchema), signal })
export const getSeckillDetail = (seckillId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`seckill/detail/${seckillId}`, {}, { schema: seckillDetailSchema, signal })
