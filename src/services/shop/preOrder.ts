import { createPreOrder, type PreOrderItem, type PreOrderType } from '@/api/preOrder'
import { showLoadingWhile, showError } from '@/utils/screen/dialogs'
import { openPage, getTopPage } from '@/utils/screen/pageStack'

/** How orders of the shop begin, from every screen. */
export const $Order = {
  /**
   * Starts a checkout and opens it, with what is known of the goods: their currency, and whether they are those of a video.
   * Says why when the shop refuses; the answer tells whether it began.
   */
  async getPreOrder(type: PreOrderType, items: PreOrderItem[], { currency, isVideo = type === 'video' }: { currency?: string; isVideo?: boolean } = {}) {
    const from = getTopPage()
    try {
      const { data } = await showLoadingWhile(createPreOrder(type, items))
      // whoever left meanwhile is not called back
      if (getTopPage() === from) openPage('/pages/users/order_confirm/index', { preOrderNo: data.preOrderNo, type: isVideo ? 'video' : undefined, currency })
      return true
    } catch (failure) {
      showError(failure)
      return false
    }
  },
}
