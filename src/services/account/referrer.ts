import { bindReferrer } from '@/api/user'
import { Cache } from '@/utils/storage/cache'

const DAY_MS = 86_400_000

/**
 * If a link of another user has brought this user to the app, tells the server. Shows no errors: further calls try again
 * for a day, because the server may only be busy, but not for another user of this phone.
 */
export async function silenceBindingSpread() {
  const spread = Cache.get('spread')
  if (spread) Cache.set('referrer', spread, DAY_MS)
  Cache.clear('spread')
  const referrer = Cache.get('referrer')
  if (!referrer) return
  try {
    await bindReferrer(referrer)
    Cache.clear('referrer')
  } catch (error) {
    console.warn('[Referrer] Not bound:', error)
  }
}
