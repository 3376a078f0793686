import { bindReferrer } from '@/api/user'
import { Cache } from '@/utils/storage/cache'

/**
 * If a link of another user has brought this user to the app, tells the server. Shows no errors: the next call tries
 * again, but not for another user of this phone.
 */
export async function silenceBindingSpread() {
  const spread = Cache.get('spread') ?? Cache.get('referrer')
  if (!spread) return
  Cache.clear('spread')
  Cache.set('referrer', spread)
  try {
    await bindReferrer(spread)
    Cache.clear('referrer')
  } catch (error) {
    console.warn('[Referrer] Not bound:', error)
  }
}
