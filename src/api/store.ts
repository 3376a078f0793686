import { id, number, withDefault, page, record, text, type Paging, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const pickUpStoreSchema = record(
  { id, name: withDefault(text, '') },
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
export type PickUpStore = Infer<typeof pickUpStoreSchema>

/**
 * Returns the stores where orders can be picked up, nearest first. Both coordinates are empty if the position is
 * unknown.
 */
export const storeListApi = (query: Paging & { latitude: number | ''; longitude: number | '' }, signal?: AbortSignal) =>
  backend.get('store/list', query, { schema: page(pickUpStoreSchema), signal, noAuth: true })
