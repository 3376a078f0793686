import { CACHE_DURATIONS } from '@/config/stored'
import { getPosition, type Position } from '@/platform/position'
import { locationCache } from '@/utils/storage/cache'

const SECOND = 1000

/** How old a position may be for what it is wanted for, and how the phone is asked for a new one. */
const PURPOSES = {
  /** Which city the user is in. */
  city: { maxAge: CACHE_DURATIONS.LOCATION, timeout: 10 * SECOND },
  /** How far the places of a list are. */
  distances: { maxAge: CACHE_DURATIONS.LOCATION / 2, timeout: 5 * SECOND, precise: true },
  /** How far one place is. */
  distance: { maxAge: 600 * SECOND, timeout: 10 * SECOND, precise: true },
  /** Where the user stands at this moment: always asked for anew. */
  here: { maxAge: -1, timeout: 10 * SECOND, precise: true },
}
export type PositionPurpose = keyof typeof PURPOSES

/** The position last known, however old; with a purpose, only one that is young enough for it. */
export function getLastPosition(purpose?: PositionPurpose): Position | undefined {
  if (purpose && locationCache.isLocationExpired(PURPOSES[purpose].maxAge)) return undefined
  return locationCache.getCachedLocation() ?? undefined
}

let running: { fix: Promise<Position>; precise?: boolean } | undefined

/** Callers at the same moment share one question to the phone. */
function ask({ timeout, precise }: { timeout: number; precise?: boolean }) {
  if (running && (running.precise || !precise)) return running.fix
  const fix = getPosition({ timeout, precise }).then(({ latitude, longitude }) => {
    locationCache.cacheLocation(latitude, longitude)
    return { latitude, longitude }
  })
  const mine = (running = { fix, precise })
  const end = () => void (running === mine && (running = undefined))
  fix.then(end, end)
  return fix
}

/** Where the phone is: the position last known while it is young enough for the purpose, else a new one. Fails where there is none. */
export const findPosition = async (purpose: PositionPurpose): Promise<Position> => getLastPosition(purpose) ?? ask(PURPOSES[purpose])

/** The position that a screen measures distances from. An old one serves only until the phone has answered. */
export function createPositionTracker(purpose: PositionPurpose) {
  let current = getLastPosition()
  return {
    get: () => current,
    /** Asks the phone, unless the position is young enough. Tells whether another one serves now, or none. */
    async update() {
      const young = getLastPosition(purpose)
      const former = current
      current = young ?? (await findPosition(purpose).catch(error => void console.warn('[Position] Not found:', error)))
      return !young && Boolean(former || current)
    },
  }
}
