import { id, number, or, page, record, text, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const store = record(
  { id, name: or(text, '') },
  {
    phone: text,
    address: text,
    detailedAddress: text,
    image: text,
    latitude: number,
    longitude: number,
    /** Metres from the position that was sent. */
    distance: number,
  },
)
/** A store in which orders are picked up. */
export type PickUpStore = Read<typeof store>

/** The nearest first. Without a position both coordinates are empty. */
export const storeListApi = (query: Paging & { latitude: number | ''; longitude: number | '' }, signal?: AbortSignal) =>
  backend.get('store/list', query, { read: page(store), signal, noAuth: true })
