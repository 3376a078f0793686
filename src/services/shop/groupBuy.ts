import { getCombinationDetail } from '@/api/combination'
import type { Id } from '@/utils/server/read'

/** Loads a product that can be bought in groups, in the format of `usePromotionPurchase`. */
export async function loadGroupBuy(id: Id, signal?: AbortSignal) {
  const { data } = await getCombinationDetail(id, signal)
  const { quota, quotaShow, onceNum } = data.storeCombination
  return { data: { ...data, goods: { ...data.storeCombination, quota: quota ?? quotaShow, onceNum: onceNum || 1 } } }
}
