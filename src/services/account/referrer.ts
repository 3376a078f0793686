import { bindReferrer } from '@/api/user'
import { Cache } from '@/utils/storage/cache'

/** Binds a referrer that is still pending. Nobody waits for it; after a failure the next occasion tries again. */
export async function silenceBindingSpread() {
  const spread = Cache.get('spread')
  if (!spread) return
  try {
    await bindReferrer(spread)
    Cache.clear('spread')
  } catch (failure) {
    console.warn('[Referrer] Not bound:', failure)
  }
}
