import { reserveProductId } from '@/api/trade'
import { t } from '@/locale/translator'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { storage } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'

let pendingReservation: Promise<Id> | undefined
clearOnUserChange(() => (pendingReservation = undefined))

async function requestReservation() {
  const now = getServerTime()
  const { data } = await reserveProductId()
  if (data.productId === undefined) throw new RefusedError(t('supplierPub.noProductId'))
  return { productId: data.productId, expiresAt: now + (data.expiresIn ?? 0) * 1000 }
}

/**
 * Returns the id of a product that is not published yet, so that its photos can be uploaded. The server reserves it for
 * some time.
 */
export async function getReservedProductId(): Promise<Id> {
  const stored = storage.getItem('reservedProduct')
  if (stored && stored.expiresAt > getServerTime()) return stored.productId
  if (pendingReservation) return pendingReservation
  const reservation = requestReservation()
    .then(reserved => {
      // another user may have signed in meanwhile
      if (pendingReservation === reservation) storage.setItem('reservedProduct', reserved)
      return reserved.productId
    })
    .finally(() => {
      if (pendingReservation === reservation) pendingReservation = undefined
    })
  return (pendingReservation = reservation)
}
