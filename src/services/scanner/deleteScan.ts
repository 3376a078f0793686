import { deleteProduct } from '@/api/scanner'
import { emitEvent } from '@/utils/screen/events'
import { processingProducts, removeProcessingProduct } from './processingProducts'

/** Deletes a scan from the history, by its own id or its product's; lists that show it hear of it. */
export async function deleteScan(id: string) {
  await deleteProduct(id)
  // one that has just ended may still stand above the history
  processingProducts.value.filter(({ taskId, resultId }) => taskId === id || resultId === id).forEach(removeProcessingProduct)
  emitEvent('scanDeleted', id)
}
