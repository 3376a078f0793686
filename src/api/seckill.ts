import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

/** Of a sale, or of a part of the day with its sales: 0 closed, 1 to come, 2 running. */
export type SeckillStatus = 0 | 1 | 2
const status = (value: unknown) => [0, 1, 2].find(known => known === number(value)) as SeckillStatus | undefined

/** A part of the day. */
const slot = record(
  { /** "10:00,14:00", from and to. */ time: text, slide: list(record({ sattDir: text })) },
  { statusName: text, status, /** When it ends. */ timeSwap: milliseconds },
)
export type SeckillSlot = Read<typeof slot>

const row = record(
  { id, title: or(text, '') },
  {
    image: text,
    price: text,
    /** Before the sale. */ otPrice: text,
    currency: text,
    /** Pieces left. */ quota: number,
    unitName: text,
    /** How much of it is sold, of 100. */ percent: number,
  },
)
export type SeckillRow = Read<typeof row>

const [needed, more] = promotedProductFields
const sale = record({ ...needed, seckillStatus: or(status, 0) }, { ...more, /** When it ends. */ timeSwap: milliseconds, /** How many one order may take. */ num: number })
const detail = record({ storeSeckill: sale, ...variantFields }, { userCollect: flag })

export const seckillHeaderApi = (signal?: AbortSignal) => backend.get('seckill/header', {}, { read: list(slot), signal })
/** `time`: that of a slot; without one the server chooses. */
export const getSeckillList = (query: Paging & { time?: string }, signal?: AbortSignal) => backend.get('seckill/list', query, { read: page(row), signal })
export const getSeckillDetail = (saleId: Id, signal?: AbortSignal) => backend.get(serverPath`seckill/detail/${saleId}`, {}, { read: detail, signal })
