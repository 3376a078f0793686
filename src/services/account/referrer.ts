import { bindReferrer } from '@/api/user'
import { Cache } from '@/utils/storage/cache'

/**
 * If a link of another user has brought this user to the app, tells the server. Shows no errors: the next call tries
 * again.
 */
export async function silenceBindingSpread() {
  const spread = Cache.get('spread')
  if (!spread) return
  try {
    await bindReferrer(spread)
    Cache.clear('spread')
  } catch (error) {
    console.warn('[Referrer] Not bound:', error)
  }
}
