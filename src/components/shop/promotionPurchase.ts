import { ref } from 'vue'
import type { PreOrderItem } from '@/api/preOrder'
import type { ProductAttribute, ProductVariant } from '@/api/product'
import { t, translator } from '@/locale/translator'
import { $Order } from '@/services/shop/preOrder'
import { useAppStore } from '@/store/app'
import { useSubmit } from '@/utils/form/submit'
import type { Loaded } from '@/utils/load/load'
import { abortIfLeft, showToast } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'
import { toLogin } from '@/utils/server/session'
import { useVariantConfirmation } from './variantConfirmation'
import { useVariantSelection, type ProductWithVariants, type MaxQuantityRule } from './variants'

/** A product in a promotion, with its options and variants. */
export interface PromotedProduct {
  goods: Omit<ProductWithVariants['product'], 'id'> & { productId: Id; unitName?: string }
  productAttr: ProductAttribute[]
  productValue: Record<string, ProductVariant>
}

type PreOrderFields = Partial<Extract<PreOrderItem, { productId: number }>>
export type PromotionPurchase = ReturnType<typeof usePromotionPurchase>

/**
 * The selected variant of a product in a promotion, and a function to buy it. `getPreOrderFields` returns the fields
 * that identify the promotion in the order.
 */
export function usePromotionPurchase(
  detail: Loaded<PromotedProduct>,
  getMaxQuantity: MaxQuantityRule,
  getPreOrderFields: () => PreOrderFields,
) {
  const variants = useVariantSelection(
    () =>
      detail.data && {
        product: { ...detail.data.goods, id: detail.data.goods.productId },
        attributes: detail.data.productAttr,
        variants: detail.data.productValue,
      },
    getMaxQuantity,
  )
  const showVariants = ref(false)
  const confirmVariant = useVariantConfirmation(showVariants)

  const { busy, submit: buy } = useSubmit(async () => {
    if (!useAppStore().isLogin) return toLogin()
    // the page of a group buy shows the button before the product is loaded, and also if loading it has failed
    if (!detail.data) await abortIfLeft(detail.refetch())
    if (!detail.data) return showToast(detail.state.errorMessage)
    if (!confirmVariant()) return
    if (!variants.canBuy) return showToast(t('goodsDetails.goodsStockNotEnough'))
    const { goods, productAttr } = detail.data
    // products without options have no variants, and so no variant id
    const attrValueId = productAttr.length ? Number(variants.selected!.unique) : 0
    const isOrderCreated = await $Order.getPreOrder(
      'buyNow',
      [{ productId: Number(goods.productId), attrValueId, productNum: variants.count, ...getPreOrderFields() }],
      {
        currency: goods.currency,
      },
    )
    // so that the sheet is closed when the user returns from the checkout
    if (isOrderCreated) showVariants.value = false
    // updates the stock
    void detail.refetchInBackground()
  })
  /** Shows a message with the maximum quantity per order, unless fewer pieces are left. */
  function showLimitMessage(limit: number) {
    if (variants.selected!.maxCount < limit) return
    // the server sends units without plural forms, so they are shown only in Chinese, which has no plurals
    const unit = translator.locale.startsWith('zh') ? (detail.data?.goods.unitName ?? '') : ''
    showToast(t('seckill.atOnce', { count: `${limit}${unit}` }))
  }

  return { variants, showVariants, busy, buy, showLimitMessage }
}
