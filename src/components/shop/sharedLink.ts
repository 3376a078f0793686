import { watch } from 'vue'
import { silenceBindingSpread } from '@/services/account/referrer'
import { formatMpQrCodeData, getUrlParams } from '@/services/shop/scannedCode'
import { token } from '@/utils/server/session'
import { useTimers } from '@/utils/screen/page'
import { Cache } from '@/utils/storage/cache'

/** Milliseconds to wait before linking the referrer, so that the page's own requests are sent first. */
const BINDING_DELAY_MS = 2000

/** Checks the referrer id, because links can be forged and the id is sent with each sign-in until it is linked. */
const isUserId = (referrer?: string): referrer is string => /^\d{1,19}$/.test(referrer ?? '')

/**
 * Returns the id in a shared link or scanned code (`scene`). Stores the id of the user who shared it, and links it to
 * the current user as their referrer after sign-in.
 */
export function useSharedLink({ id, scene, spread }: { id?: string; scene?: string; spread?: string }) {
  const linkData = scene ? formatMpQrCodeData(getUrlParams(decodeScene(scene))) : { id, spread }
  const { after } = useTimers()
  if (isUserId(linkData.spread)) {
    Cache.set('spread', linkData.spread)
    watch(token, now => now && after(BINDING_DELAY_MS, () => void silenceBindingSpread()), { immediate: true })
  }
  return linkData.id || id
}

/** Some codes are URL-encoded twice. */
function decodeScene(scene: string) {
  try {
    return decodeURIComponent(scene)
  } catch {
    return scene
  }
}
