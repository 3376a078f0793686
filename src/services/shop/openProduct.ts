import type { ProductRow } from '@/api/product'
import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** A promotion that a product takes part in: type 1 is a flash sale, 2 a bargain, 3 a group buy. */
interface PromotionReference {
  type: string | number
  id: Id
}

type ProductPreview = { id: Id; activityH5?: PromotionReference | null } & Partial<ProductRow>

let lastOpened: ProductPreview | undefined

/** Returns what the list knows of the product that was just opened. Its page shows this until it has loaded. */
export const getProductPreview = (id?: string) =>
  lastOpened?.storeName && String(lastOpened.id) === id ? lastOpened : undefined

/**
 * Opens the page of a promotion. `uid` is the user who has started the bargain. With `replacePage` as `open`, the page
 * replaces the current one.
 */
export function openPromotion(
  { type, id }: PromotionReference,
  uid: Id | undefined = useAppStore().uid,
  open: typeof openPage = openPage,
) {
  if (Number(type) === 1) open('/pages/activity/goods_seckill_details/index', { id })
  else if (Number(type) === 2) open('/pages/activity/goods_bargain_details/index', { id, startBargainUid: uid })
  else open('/pages/activity/goods_combination_details/index', { id })
}

/** Opens the page of a product, or of its promotion if it takes part in one. */
export function openProduct(product: ProductPreview, open: typeof openPage = openPage) {
  const { id, activityH5 } = product
  lastOpened = product
  if (activityH5 && [1, 2, 3].includes(Number(activityH5.type))) openPromotion(activityH5, undefined, open)
  else open('/pages/goods_details/index', { id })
}
