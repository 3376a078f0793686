import { deleteProduct } from '@/api/scanner'
import { emitEvent } from '@/utils/screen/events'
import { processingProducts, removeProcessingProduct } from './processingProducts'

/** Deletes a scan from the history by its task or product id, and emits `scanDeleted`. */
export async function deleteScan(id: string) {
  await deleteProduct(id)
  // a scan that has just finished may still be listed above the history
  processingProducts.value.filter(({ taskId, resultId }) => taskId === id || resultId === id).forEach(removeProcessingProduct)
  emitEvent('scanDeleted', id)
}
