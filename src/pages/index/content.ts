import { computed, ref } from 'vue'
import { getCoupons } from '@/api/coupon'
import { getIndexData } from '@/api/home'
import { useLoad } from '@/utils/load/load'
import { showToast } from '@/utils/screen/dialogs'
import { useTimers } from '@/utils/screen/page'

/** Maximum time to wait for the banners and the menu before the rest is shown, in milliseconds. */
const CONTENT_TIMEOUT_MS = 5000

/** Loads the content of the home page: banners, menu entries and coupons. */
export function useContent() {
  const { after } = useTimers()
  const home = useLoad(getIndexData, { immediate: false })
  const coupons = useLoad(signal => getCoupons({ page: 1, limit: 6 }, signal), { immediate: false })
  const isEmpty = computed(() => !home.data?.banner.length && !home.data?.menus.length)
  const isWaiting = ref(true)
  let running: Promise<void> | undefined

  async function loadHome() {
    isWaiting.value = true
    const cancelTimeout = after(CONTENT_TIMEOUT_MS, () => (isWaiting.value = false))
    await home.refetchInBackground()
    cancelTimeout()
    isWaiting.value = false
    if (home.data) void loadCoupons()
  }

  async function loadCoupons() {
    await coupons.refetchInBackground()
    if (coupons.state.errorMessage) showToast(coupons.state.errorMessage)
  }

  /** Loads the content that is still missing. */
  const load = async () => (isEmpty.value ? (running ??= loadHome().finally(() => (running = undefined))) : undefined)

  return { home, coupons, isEmpty, isWaiting, load }
}
