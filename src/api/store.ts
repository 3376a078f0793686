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
    /** Distance in metres from the given position. */
    distance: number,
  },
)
/** A store where orders can be picked up. */
export type PickUpStore = Read<typeof store>

/** Returns the nearest stores first. Both coordinates are empty if the position is unknown. */
export const storeListApi = (query: Paging & { latitude: number | ''; longitude: number | '' }, signal?: AbortSignal) =>
  backend.get('store/list', query, { read: page(store), signal, noAuth: true })
