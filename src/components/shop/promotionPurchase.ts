import { ref } from 'vue'
import type { PreOrderItem } from '@/api/preOrder'
import type { ProductAttribute, ProductVariant } from '@/api/product'
import { t, translator } from '@/locale/translator'
import { $Order } from '@/services/shop/preOrder'
import { useAppStore } from '@/store/app'
import { useSubmit } from '@/utils/form/submit'
import type { Loaded } from '@/utils/load/load'
import { showToast } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'
import { toLogin } from '@/utils/server/session'
import { useVariantConfirmation } from './variantConfirmation'
import { useVariants, type Offer, type MaxQuantityRule } from './variants'

/** The product of any kind of promotion. */
export interface PromotedProduct {
  goods: Omit<Offer['product'], 'id'> & { productId: Id; unitName?: string }
  productAttr: ProductAttribute[]
  productValue: Record<string, ProductVariant>
}

type PreOrderFields = Partial<Extract<PreOrderItem, { productId: number }>>
export type PromotionPurchase = ReturnType<typeof usePromotionPurchase>

/** Selects and buys a product in a promotion; `getPreOrderFields` returns the fields that identify the promotion at checkout. */
export function usePromotionPurchase(detail: Loaded<PromotedProduct>, getMaxQuantity: MaxQuantityRule, getPreOrderFields: () => PreOrderFields) {
  const variants = useVariants(
    () => detail.data && { product: { ...detail.data.goods, id: detail.data.goods.productId }, attributes: detail.data.productAttr, variants: detail.data.productValue },
    getMaxQuantity,
  )
  const showVariants = ref(false)
  const hasSeen = useVariantConfirmation(showVariants)

  const { busy, submit: buy } = useSubmit(async () => {
    if (!useAppStore().isLogin) return toLogin()
    // The page may show data from elsewhere although this request failed.
    if (!detail.data) await detail.refetch()
    if (!detail.data) return showToast(detail.state.errorMessage)
    if (!hasSeen()) return
    if (!variants.canBuy) return showToast(t('goodsDetails.goodsStockNotEnough'))
    const { goods, productAttr } = detail.data
    // Products without options have no variant id.
    const attrValueId = productAttr.length ? Number(variants.selected!.unique) : 0
    const isOrderCreated = await $Order.getPreOrder('buyNow', [{ productId: Number(goods.productId), attrValueId, productNum: variants.count, ...getPreOrderFields() }], {
      currency: goods.currency,
    })
    // Closes the sheet, so that it is not open when the user returns from the checkout.
    if (isOrderCreated) showVariants.value = false
    // The stock may have changed.
    void detail.refetchInBackground()
  })
  /** Shows the maximum quantity per order. */
  function sayLimit(limit: number) {
    // Units from the server have no plural forms, so they are only shown in Chinese, which needs none.
    const unit = translator.locale.startsWith('zh') ? (detail.data?.goods.unitName ?? '') : ''
    showToast(t('seckill.atOnce', { count: `${limit}${unit}` }))
  }

  return { variants, showVariants, busy, buy, sayLimit }
}
