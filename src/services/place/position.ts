import { getPosition, type Position } from '@/platform/position'
import { locationCache } from '@/utils/storage/cache'

type Accuracy = Parameters<typeof getPosition>[0]

let running: Promise<Position> | undefined

/** A new fix, kept for all readers. Callers at the same moment share one question to the phone. */
export function fixPosition(accuracy: Accuracy) {
  running ??= getPosition(accuracy)
    .then(({ latitude, longitude }) => {
      locationCache.cacheLocation(latitude, longitude)
      return { latitude, longitude }
    })
    .finally(() => (running = undefined))
  return running
}

/** The position last known while it is young enough, else a new fix, else the old one; nothing when there is none at all. */
export async function findPosition(maxAge: number, accuracy: Accuracy): Promise<Position | undefined> {
  const known = locationCache.getCachedLocation() ?? undefined
  if (known && !locationCache.isLocationExpired(maxAge)) return known
  return fixPosition(accuracy).catch(error => {
    console.warn('[Position] No new fix:', error)
    return known
  })
}
