import { createPreOrder, type PreOrderItem, type PreOrderType } from '@/api/preOrder'
import { coverWhile, showFailure } from '@/utils/screen/dialogs'
import { openPage, topPage } from '@/utils/screen/pageStack'

/** How orders of the shop begin, from every screen. */
export const $Order = {
  /**
   * Starts a checkout and opens it, with what is known of the goods: their currency, and whether they are those of a video.
   * Says why when the shop refuses; the answer tells whether it began.
   */
  async getPreOrder(type: PreOrderType, items: PreOrderItem[], { currency, isVideo = type === 'video' }: { currency?: string; isVideo?: boolean } = {}) {
    const from = topPage()
    try {
      const { data } = await coverWhile(createPreOrder(type, items))
      // whoever left meanwhile is not called back
      if (topPage() === from) openPage('/pages/users/order_confirm/index', { preOrderNo: data.preOrderNo, type: isVideo ? 'video' : undefined, currency })
      return true
    } catch (failure) {
      showFailure(failure)
      return false
    }
  },
}
