import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

/** Status of a sale or time slot: 0 ended, 1 upcoming, 2 running. */
export type SeckillStatus = 0 | 1 | 2
const status = (value: unknown) => [0, 1, 2].find(known => known === number(value)) as SeckillStatus | undefined

/** A time slot. */
const slot = record(
  { /** Start and end, for example "10:00,14:00". */ time: text, slide: list(record({ sattDir: text })) },
  { statusName: text, status, /** End time. */ timeSwap: milliseconds },
)
export type SeckillSlot = Read<typeof slot>

const row = record(
  { id, title: or(text, '') },
  {
    image: text,
    price: text,
    /** Price before the sale. */ otPrice: text,
    currency: text,
    /** Pieces left. */ quota: number,
    unitName: text,
    /** Percentage sold. */ percent: number,
  },
)
export type SeckillRow = Read<typeof row>

const [needed, more] = promotedProductFields
const sale = record({ ...needed, seckillStatus: or(status, 0) }, { ...more, /** End time. */ timeSwap: milliseconds, /** Maximum quantity per order. */ num: number })
const detail = record({ storeSeckill: sale, ...variantFields }, { userCollect: flag })

export const seckillHeaderApi = (signal?: AbortSignal) => backend.get('seckill/header', {}, { read: list(slot), signal })
/** `time` selects a time slot; the server chooses one if it is not set. */
export const getSeckillList = (query: Paging & { time?: string }, signal?: AbortSignal) => backend.get('seckill/list', query, { read: page(row), signal })
export const getSeckillDetail = (saleId: Id, signal?: AbortSignal) => backend.get(serverPath`seckill/detail/${saleId}`, {}, { read: detail, signal })
