import { deleteProduct } from '@/api/scanner'
import { emitEvent } from '@/utils/screen/events'
import { processingProducts, removeProcessingProduct } from './processingProducts'

/** Deletes a scan from the history and emits `scanDeleted`. `id` is that of the product or of its analysis. */
export async function deleteScan(id: string) {
  await deleteProduct(id)
  // if the analysis has just finished, the package is still in the list above the history
  processingProducts.value
    .filter(({ taskId, resultId }) => taskId === id || resultId === id)
    .forEach(removeProcessingProduct)
  emitEvent('scanDeleted', id)
}
