import { createPreOrder, type PreOrderItem, type PreOrderType } from '@/api/preOrder'
import { abortIfLeft, showLoadingWhile, showError } from '@/utils/screen/dialogs'
import { openPage } from '@/utils/screen/pageStack'
import { isAborted } from '@/utils/server/errors'

/** What each pre-order was created from, as JSON without quantities and variants. */
const contents = new Map<string, string>()
const describeContents = (type: PreOrderType, items: PreOrderItem[]) =>
  JSON.stringify([type, items], (key, value) => (/^(productNum|attrValueId)$/.test(key) ? undefined : value))
/** Returns the same text for two pre-orders that differ only in quantities and variants. */
export const getPreOrderContents = (preOrderNo: string) => contents.get(preOrderNo)

/** A pre-order is what the buyer is about to order. It becomes an order at the checkout. */
export const $Order = {
  /** Creates a pre-order and opens its checkout. Shows errors itself and returns whether it succeeded. */
  async getPreOrder(
    type: PreOrderType,
    items: PreOrderItem[],
    { currency, isVideo = type === 'video' }: { currency?: string; isVideo?: boolean } = {},
  ) {
    try {
      const { data } = await abortIfLeft(showLoadingWhile(createPreOrder(type, items)))
      contents.set(data.preOrderNo, describeContents(type, items))
      openPage('/pages/users/order_confirm/index', {
        preOrderNo: data.preOrderNo,
        type: isVideo ? 'video' : undefined,
        currency,
      })
      return true
    } catch (error) {
      if (!isAborted(error)) showError(error)
      return false
    }
  },
}
