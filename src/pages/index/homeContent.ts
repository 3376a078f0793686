import { computed, ref } from 'vue'
import { getCoupons } from '@/api/coupon'
import { getIndexData } from '@/api/home'
import { useLoad } from '@/utils/load/load'
import { showToast } from '@/utils/screen/dialogs'
import { useTimers } from '@/utils/screen/page'

/** How long the placeholders of the banners and the menu are shown if the server does not respond. */
const SKELETON_TIMEOUT_MS = 5000

/** The content of the Home tab: banners, menu entries and coupons. It is loaded by `loadIfEmpty`. */
export function useHomeContent() {
  const { after } = useTimers()
  const home = useLoad(getIndexData, { immediate: false })
  const coupons = useLoad(signal => getCoupons({ page: 1, limit: 6 }, signal), { immediate: false })
  const isEmpty = computed(() => !home.data?.banner.length && !home.data?.menus.length)
  const showSkeleton = ref(true)
  let pendingLoad: Promise<void> | undefined

  async function loadHome() {
    showSkeleton.value = true
    const cancelTimeout = after(SKELETON_TIMEOUT_MS, () => (showSkeleton.value = false))
    await home.refetchInBackground()
    cancelTimeout()
    showSkeleton.value = false
    if (home.data) void loadCoupons()
  }

  async function loadCoupons() {
    await coupons.refetchInBackground()
    if (coupons.state.errorMessage) showToast(coupons.state.errorMessage)
  }

  /** Loads the banners, menu entries and coupons if there are no banners or menu entries yet. */
  const loadIfEmpty = async () =>
    isEmpty.value ? (pendingLoad ??= loadHome().finally(() => (pendingLoad = undefined))) : undefined

  return { home, coupons, isEmpty, showSkeleton, loadIfEmpty }
}
