import { watch } from 'vue'
import { silenceBindingSpread } from '@/services/account/referrer'
import { formatMpQrCodeData, getUrlParams } from '@/services/shop/scannedCode'
import { token } from '@/utils/server/session'
import { useTimers } from '@/utils/screen/page'
import { Cache } from '@/utils/storage/cache'

/** The screen comes first. */
const BINDING_DELAY = 2000

/** It goes out with every sign-in until it is bound, and anybody can write a link. */
const isUserId = (referrer?: string): referrer is string => /^\d{1,19}$/.test(referrer ?? '')

/**
 * The id of what a link or a scanned code (`scene`) leads to. Whoever shared it is remembered, and bound to the user once
 * somebody is signed in.
 */
export function useSharedLink({ id, scene, spread }: { id?: string; scene?: string; spread?: string }) {
  const named = scene ? formatMpQrCodeData(getUrlParams(decoded(scene))) : { id, spread }
  const { after } = useTimers()
  if (isUserId(named.spread)) {
    Cache.set('spread', named.spread)
    watch(token, now => now && after(BINDING_DELAY, () => void silenceBindingSpread()), { immediate: true })
  }
  return named.id || id
}

/** Some codes are encoded twice. */
function decoded(scene: string) {
  try {
    return decodeURIComponent(scene)
  } catch {
    return scene
  }
}
