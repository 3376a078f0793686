import { watch } from 'vue'
import { silenceBindingSpread } from '@/services/account/referrer'
import { formatMpQrCodeData, getUrlParams } from '@/services/shop/scannedCode'
import { token } from '@/utils/server/session'
import { useTimers } from '@/utils/screen/page'
import { Cache } from '@/utils/storage/cache'

/** Milliseconds to wait before the referrer is sent to the server, so that the page's own requests come first. */
const SEND_REFERRER_DELAY_MS = 2000

/**
 * Whether the referrer in a link can be the id of a user. Anybody can write links, and the referrer is sent with every
 * sign-in.
 */
const isUserId = (referrer?: string): referrer is string => /^\d{1,19}$/.test(referrer ?? '')

/**
 * For screens opened by a shared link, or by a scanned code that contains `scene`. Returns the id of the shared
 * product. Stores the id of the user who shared it (`spread`), and registers them as the referrer of the current user,
 * if necessary after sign-in.
 */
export function useSharedLink({ id, scene, spread }: { id?: string; scene?: string; spread?: string }) {
  const linkData = scene ? formatMpQrCodeData(getUrlParams(decodeScene(scene))) : { id, spread }
  const { after } = useTimers()
  if (isUserId(linkData.spread)) {
    Cache.set('spread', linkData.spread)
    watch(token, newToken => newToken && after(SEND_REFERRER_DELAY_MS, () => void silenceBindingSpread()), {
      immediate: true,
    })
  }
  return linkData.id || id
}

/** Decodes the text once more, because some codes are URL-encoded twice. */
function decodeScene(scene: string) {
  try {
    return decodeURIComponent(scene)
  } catch {
    return scene
  }
}
