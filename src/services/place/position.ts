import { CACHE_DURATIONS } from '@/config/stored'
import { getPosition, type Position } from '@/platform/position'
import { Cache, locationCache } from '@/utils/storage/cache'

const SECOND_MS = 1000
const DAY_MS = 86_400 * SECOND_MS

/**
 * What a position is needed for determines how old it may be, how long to wait for a new one, and how precise it must
 * be.
 */
const POSITION_OPTIONS = {
  /** To find the user's country. */
  country: { maxAge: DAY_MS, timeout: 10 * SECOND_MS },
  /** To find the user's city. */
  city: { maxAge: CACHE_DURATIONS.LOCATION, timeout: 10 * SECOND_MS },
  /** To show distances in a list. */
  distances: { maxAge: CACHE_DURATIONS.LOCATION / 2, timeout: 5 * SECOND_MS, precise: true },
  /** To show the distance to a single place. */
  distance: { maxAge: 600 * SECOND_MS, timeout: 10 * SECOND_MS, precise: true },
  /** To know where the user is at this moment: always a new position. */
  here: { maxAge: -1, timeout: 10 * SECOND_MS, precise: true },
}
export type PositionPurpose = keyof typeof POSITION_OPTIONS

/**
 * Returns the last known position, however old. With a purpose, returns undefined if the position is too old for that
 * purpose.
 */
export function getLastPosition(purpose?: PositionPurpose): Position | undefined {
  if (purpose && locationCache.isLocationExpired(POSITION_OPTIONS[purpose].maxAge)) return undefined
  return locationCache.getCachedLocation() ?? undefined
}

/** Whether the user may be in another country than at the last position: some 20 km away, or if that is unknown. */
function isFarFromLastPosition({ latitude, longitude }: Position) {
  const last = getLastPosition('country')
  return !last || Math.hypot(last.latitude - latitude, last.longitude - longitude) > 0.2
}

let currentRequest: { position: Promise<Position>; precise?: boolean } | undefined
let endFirstRequest = () => {}
/** Resolves when the first request since the start of the app has ended. */
const firstRequest = new Promise<void>(resolve => (endFirstRequest = resolve))

/** Locates the phone. Joins a running request, unless that one is less precise than needed. */
function requestPosition({ timeout, precise }: { timeout: number; precise?: boolean }) {
  if (currentRequest && (currentRequest.precise || !precise)) return currentRequest.position
  const position = getPosition({ timeout, precise }).then(({ latitude, longitude }) => {
    // the list begins with the nearest country
    if (isFarFromLastPosition({ latitude, longitude })) Cache.clear('countryList')
    locationCache.cacheLocation(latitude, longitude)
    return { latitude, longitude }
  })
  const request = (currentRequest = { position, precise })
  const clearRequest = () => void (currentRequest === request && (currentRequest = undefined))
  position.then(clearRequest, clearRequest)
  position.then(endFirstRequest, endFirstRequest)
  return position
}

/**
 * Returns the cached position if it is recent enough for the purpose, otherwise locates the phone. Throws if that
 * fails.
 */
export const findPosition = async (purpose: PositionPurpose): Promise<Position> =>
  getLastPosition(purpose) ?? requestPosition(POSITION_OPTIONS[purpose])

/**
 * Waits until the phone has been located after the start of the app, or could not be. Starts no request itself, so it
 * never opens a permission dialog.
 */
export async function waitForPosition() {
  await firstRequest
  await currentRequest?.position.catch(() => {})
}

/** Holds the position from which a screen measures distances. At first, this is the last known one, however old. */
export function createPositionTracker(purpose: 'distance' | 'distances') {
  let current = getLastPosition()
  return {
    get: () => current,
    /**
     * Locates the phone if the last position is too old. If that fails, an older one is used, as long as it is recent
     * enough to find the city. Returns whether the distances must be loaded again.
     */
    async update() {
      const previous = current
      const located = getLastPosition(purpose)
        ? undefined
        : await findPosition(purpose).catch(error => void console.warn('[Position] Not found:', error))
      current = located ?? getLastPosition('city')
      // differs from the previous position if another screen has located the phone meanwhile
      const isUnchanged =
        !located && previous && previous.latitude === current?.latitude && previous.longitude === current.longitude
      return !isUnchanged && Boolean(previous || current)
    },
  }
}
