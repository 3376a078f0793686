import { reserveProductId } from '@/api/trade'
import { t } from '@/locale/translator'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError } from '@/utils/server/errors'
import type { Id } from '@/utils/server/read'
import { storage } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'

let asked: Promise<Id> | undefined
clearOnUserChange(() => (asked = undefined))

async function reserve() {
  const now = getServerTime()
  const { data } = await reserveProductId()
  if (data.productId === undefined) throw new RefusedError(t('supplierPub.noProductId'))
  return { productId: data.productId, expiresAt: now + (data.expiresIn ?? 0) * 1000 }
}

/** Returns the id for uploading the photos of a new product. The server reserves it for a limited time; all photos share it. */
export async function getReservedProductId(): Promise<Id> {
  const held = storage.getItem('reservedProduct')
  if (held && held.expiresAt > getServerTime()) return held.productId
  if (asked) return asked
  const mine = reserve()
    .then(reserved => {
      // another user may have signed in meanwhile
      if (asked === mine) storage.setItem('reservedProduct', reserved)
      return reserved.productId
    })
    .finally(() => {
      if (asked === mine) asked = undefined
    })
  return (asked = mine)
}
