import { bindReferrer } from '@/api/user'
import { RefusedError } from '@/utils/server/errors'
import { Cache } from '@/utils/storage/cache'

/**
 * If a link of another user has brought this user to the app, tells the server. Shows no errors: the next call tries
 * again, unless the server has refused.
 */
export async function silenceBindingSpread() {
  const spread = Cache.get('spread')
  if (!spread) return
  try {
    await bindReferrer(spread)
  } catch (error) {
    console.warn('[Referrer] Not bound:', error)
    if (!(error instanceof RefusedError)) return
  }
  Cache.clear('spread')
}
