import { CACHE_DURATIONS } from '@/config/stored'
import { getPosition, type Position } from '@/platform/position'
import { locationCache } from '@/utils/storage/cache'

const SECOND_MS = 1000

/** For each purpose: the maximum age of a cached position, and the options for requesting a new one. */
const PURPOSES = {
  /** Finding the user's city. */
  city: { maxAge: CACHE_DURATIONS.LOCATION, timeout: 10 * SECOND_MS },
  /** Distances in a list. */
  distances: { maxAge: CACHE_DURATIONS.LOCATION / 2, timeout: 5 * SECOND_MS, precise: true },
  /** Distance to a single place. */
  distance: { maxAge: 600 * SECOND_MS, timeout: 10 * SECOND_MS, precise: true },
  /** The exact current position, never cached. */
  here: { maxAge: -1, timeout: 10 * SECOND_MS, precise: true },
}
export type PositionPurpose = keyof typeof PURPOSES

/** Returns the last known position. With a purpose, returns it only if it is recent enough. */
export function getLastPosition(purpose?: PositionPurpose): Position | undefined {
  if (purpose && locationCache.isLocationExpired(PURPOSES[purpose].maxAge)) return undefined
  return locationCache.getCachedLocation() ?? undefined
}

let running: { fix: Promise<Position>; precise?: boolean } | undefined

/** Requests the position. Concurrent callers share one request, unless only the new one needs a precise position. */
function requestPosition({ timeout, precise }: { timeout: number; precise?: boolean }) {
  if (running && (running.precise || !precise)) return running.fix
  const fix = getPosition({ timeout, precise }).then(({ latitude, longitude }) => {
    locationCache.cacheLocation(latitude, longitude)
    return { latitude, longitude }
  })
  const request = (running = { fix, precise })
  const end = () => void (running === request && (running = undefined))
  fix.then(end, end)
  return fix
}

/** Returns the cached position if it is recent enough for the purpose, otherwise requests a new one. Throws if there is none. */
export const findPosition = async (purpose: PositionPurpose): Promise<Position> => getLastPosition(purpose) ?? requestPosition(PURPOSES[purpose])

/** Tracks the position that a screen measures distances from. Starts with the last known one, however old. */
export function createPositionTracker(purpose: PositionPurpose) {
  let current = getLastPosition()
  return {
    get: () => current,
    /** Requests a new position unless the cached one is recent enough. Returns whether distances must be updated. */
    async update() {
      const recent = getLastPosition(purpose)
      const previous = current
      current = recent ?? (await findPosition(purpose).catch(error => void console.warn('[Position] Not found:', error)))
      return !recent && Boolean(previous || current)
    },
  }
}
