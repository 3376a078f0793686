import { deleteProduct } from '@/api/scanner'
import { emitEvent } from '@/utils/screen/events'

/** Deletes a scan from the history, by its own id or its product's; lists that show it hear of it. */
export async function deleteScan(id: string) {
  await deleteProduct(id)
  emitEvent('scanDeleted', id)
}
