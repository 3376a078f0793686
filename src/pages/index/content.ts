import { computed, reactive } from 'vue'
import { getCoupons, type CouponRecord } from '@/api/coupon'
import { getIndexData, type Banner, type MenuEntry } from '@/api/home'
import { showFailure } from '@/utils/screen/dialogs'
import { useTimers } from '@/utils/screen/page'

/** Nobody waits longer than this for the banners and the menu before they can use the rest. */
const PATIENCE = 5000

/** What the server puts on Home: banners, menu entries, coupons. */
export function useContent() {
  const { after } = useTimers()
  const content = reactive({ banners: [] as Banner[], menus: [] as MenuEntry[], /** Absent until it is known whether there are any. */ coupons: undefined as CouponRecord[] | undefined, waiting: true })
  const isEmpty = computed(() => !content.banners.length && !content.menus.length)
  let running: Promise<void> | undefined

  async function ask() {
    content.waiting = true
    const giveUp = after(PATIENCE, () => (content.waiting = false))
    try {
      const { data } = await getIndexData()
      content.banners = data.banner
      content.menus = data.menus
      void loadCoupons()
    } catch (failure) {
      console.warn('[Home] No content:', failure)
      content.coupons = []
    }
    giveUp()
    content.waiting = false
  }

  /** Asks for what is not there yet. */
  const load = async () => (isEmpty.value ? (running ??= ask().finally(() => (running = undefined))) : undefined)

  async function loadCoupons() {
    try {
      content.coupons = (await getCoupons({ page: 1, limit: 6 })).data.list
    } catch (failure) {
      content.coupons = []
      showFailure(failure)
    }
  }

  return { content, isEmpty, load }
}
