import { bindReferrer } from '@/api/user'
import { Cache } from '@/utils/storage/cache'

/** Binds a pending referrer in the background. After an error, the next call tries again. */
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
