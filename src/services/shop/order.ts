import { createPreOrder, type PreOrderItem, type PreOrderType } from '@/api/preOrder'
import { hideLoading, showFailure, showLoading } from '@/utils/screen/dialogs'
import { openPage } from '@/utils/screen/pageStack'

export interface GoodsItem {
  id: number
  /** The promotion that the product takes part in: 1 flash sale, 2 bargain, 3 group buy. */
  activityH5?: { type: string | number; id: number } | null
}

/** How orders of the shop begin, from every screen. */
export const $Order = {
  /** Starts a checkout and opens it; says why when the shop refuses. */
  async getPreOrder(type: PreOrderType, items: PreOrderItem[]) {
    showLoading()
    try {
      const { data } = await createPreOrder(type, items)
      openPage('/pages/users/order_confirm/index', { preOrderNo: data.preOrderNo })
    } catch (failure) {
      showFailure(failure)
    } finally {
      hideLoading()
    }
  },

  /**
   * Resolves when the product is to be shown by its plain details. One in a promotion is shown by the
   * promotion's instead: then it fails as a call that was given up, which no screen mentions.
   */
  async goShopDetail({ activityH5 }: GoodsItem, uid?: number | string) {
    const { id } = activityH5 ?? {}
    switch (Number(activityH5?.type)) {
      case 1:
        openPage('/pages/activity/goods_seckill_details/index', { id })
        break
      case 2:
        openPage('/pages/activity/goods_bargain_details/index', { id, startBargainUid: uid })
        break
      case 3:
        openPage('/pages/activity/goods_combination_details/index', { id })
        break
      default:
        return
    }
    throw new DOMException('Shown by its promotion', 'AbortError')
  },
}
