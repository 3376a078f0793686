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

/** What a promotion sells, whatever the server calls it. */
export interface PromotedProduct {
  goods: Omit<Offer['product'], 'id'> & { productId: Id; unitName?: string }
  productAttr: ProductAttribute[]
  productValue: Record<string, ProductVariant>
}

type Named = Partial<Extract<PreOrderItem, { productId: number }>>
export type PromotionPurchase = ReturnType<typeof usePromotionPurchase>

/** Choosing and buying in a promotion: `named` says to the checkout in which. */
export function usePromotionPurchase(detail: Loaded<PromotedProduct>, most: MaxQuantityRule, named: () => Named) {
  const variants = useVariants(
    () => detail.data && { product: { ...detail.data.goods, id: detail.data.goods.productId }, attributes: detail.data.productAttr, variants: detail.data.productValue },
    most,
  )
  const showVariants = ref(false)
  const hasSeen = useVariantConfirmation(showVariants)

  const { busy, submit: buy } = useSubmit(async () => {
    if (!useAppStore().isLogin) return toLogin()
    // what it sells may have failed to load beside what is on view
    if (!detail.data) await detail.refetch()
    if (!detail.data) return showToast(detail.state.errorMessage)
    if (!hasSeen()) return
    if (!variants.canBuy) return showToast(t('goodsDetails.goodsStockNotEnough'))
    const { goods, productAttr } = detail.data
    // where there is nothing to choose, no variant is named
    const attrValueId = productAttr.length ? Number(variants.selected!.unique) : 0
    const hasBegun = await $Order.getPreOrder('buyNow', [{ productId: Number(goods.productId), attrValueId, productNum: variants.count, ...named() }], { currency: goods.currency })
    // who comes back has bought it, or changed their mind
    if (hasBegun) showVariants.value = false
    // refused, or bought: there may be less of it now
    void detail.refetchInBackground()
  })
  /** One more was wanted than may be bought at once. */
  function sayLimit(most: number) {
    // the shop has one form of each unit ("boxes"), which is right after any number in Chinese alone
    const unit = translator.locale.startsWith('zh') ? (detail.data?.goods.unitName ?? '') : ''
    showToast(t('seckill.atOnce', { count: `${most}${unit}` }))
  }

  return { variants, showVariants, busy, buy, sayLimit }
}
