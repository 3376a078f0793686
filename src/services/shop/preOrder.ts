import { createPreOrder, type PreOrderItem, type PreOrderType } from '@/api/preOrder'
import { showLoadingWhile, showError } from '@/utils/screen/dialogs'
import { openPage, getTopPage } from '@/utils/screen/pageStack'

/** A pre-order is what the buyer is about to order. It becomes an order at the checkout. */
export const $Order = {
  /** Creates a pre-order and opens its checkout. Shows errors itself and returns whether it succeeded. */
  async getPreOrder(
    type: PreOrderType,
    items: PreOrderItem[],
    { currency, isVideo = type === 'video' }: { currency?: string; isVideo?: boolean } = {},
  ) {
    const from = getTopPage()
    try {
      const { data } = await showLoadingWhile(createPreOrder(type, items))
      // the user may have opened another page meanwhile
      if (getTopPage() === from)
        openPage('/pages/users/order_confirm/index', {
          preOrderNo: data.preOrderNo,
          type: isVideo ? 'video' : undefined,
          currency,
        })
      return true
    } catch (error) {
      showError(error)
      return false
    }
  },
}
