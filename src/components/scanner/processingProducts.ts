import { computed, reactive, ref, watch } from 'vue'
import { sortNewestFirst, type ScanRecord } from '@/api/scanner'
import { t } from '@/locale/translator'
import { deleteScan } from '@/services/scanner/deleteScan'
import { endScan } from '@/services/scanner/poller'
import { hasEnded, processingProducts, removeProcessingProduct, submitImage, type ProcessingProduct } from '@/services/scanner/processingProducts'
import { useSubmit } from '@/utils/form/submit'
import type { PagedList } from '@/utils/load/pagedList'
import { showLoadingWhile, showModal, showToast } from '@/utils/screen/dialogs'
import { usePage, useTimers } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError } from '@/utils/server/errors'

/** Milliseconds after "Submit" during which "Cancel", which replaces it, ignores taps: they belong to a double tap. */
const DOUBLE_TAP = 400

/** Milliseconds for which a finished scan stays in this list before it moves to the history. */
const FAREWELL = { COMPLETED: 2000, FAILED: 3000 }

/** Minimum milliseconds between two requests for the history. */
const PAUSE = 3000

/** Scans in progress, with their actions, and the history without them. */
export function useProcessingProducts(history: PagedList<ScanRecord>, startAnew: () => void) {
  const { isVisible: isVisible } = usePage()
  const { after, every } = useTimers()

  // A scan that is finished in the history is finished, whatever its own status requests return.
  const rowOf = ({ taskId }: ProcessingProduct) => history.items.find(scan => scan.taskId === taskId && hasEnded(scan))
  const arrived = computed(() => processingProducts.value.filter(rowOf))
  watch(
    arrived,
    products =>
      products.forEach(product => {
        endScan(product, rowOf(product)!)
        after(FAREWELL[product.status as keyof typeof FAREWELL], () => removeProcessingProduct(product))
      }),
    { immediate: true },
  )

  // Reloads the history until it contains all finished scans: at once when a scan finishes, then at growing intervals, because some may never appear.
  const isBehind = computed(() => isVisible.value && processingProducts.value.some(product => product.taskId && !rowOf(product)))
  watch(
    () => isBehind.value && processingProducts.value.filter(hasEnded).length,
    (ended, _, onCleanup) => {
      if (ended === false) return
      let stop = () => {}
      const start = performance.now()
      const ask = () => {
        if (!history.state.loading) void history.refetchInBackground()
        stop = after(Math.max(PAUSE, (performance.now() - start) / 10), ask)
      }
      ask()
      onCleanup(() => stop())
    },
    { immediate: true },
  )

  const now = ref(getServerTime())
  watch(
    () => isVisible.value && processingProducts.value.length > 0,
    (isNeeded, _, onCleanup) => {
      now.value = getServerTime()
      if (isNeeded) onCleanup(every(1000, () => (now.value = getServerTime())))
    },
    { immediate: true },
  )

  const { submit: remove } = useSubmit(async (product: ProcessingProduct) => {
    const content = t('productscan.deleteConfirmContent', { name: t('productscan.thisProduct') })
    if (!(await showModal({ title: t('productscan.deleteConfirmTitle'), content, confirmText: t('commons.delete'), danger: true }))) return
    if (hasEnded(product)) await deleteEnded(product)
    removeProcessingProduct(product)
    showToast({ text: t('productscan.deleteSuccess'), icon: 'success', duration: 1500 })
  })

  async function deleteEnded(product: ProcessingProduct) {
    try {
      await showLoadingWhile(deleteScan(product.taskId!), t('productscan.deleting'))
    } catch (failure) {
      // The server may reject the request for a scan that is not in the history; there is nothing to delete then.
      if (!(failure instanceof RefusedError) || rowOf(product)) throw failure
    }
  }

  return reactive({
    products: processingProducts,
    now,
    /** The history without the scans listed as in progress. */
    remainingHistory: reactive({
      ...history,
      items: computed(() => sortNewestFirst(history.items.filter(scan => hasEnded(scan) || !processingProducts.value.some(({ taskId }) => taskId === scan.taskId)))),
    }),
    submit: submitImage,
    async cancel(product: ProcessingProduct) {
      if (Math.abs(getServerTime() - product.sentTime!) < DOUBLE_TAP) return
      const isMeant = await showModal({ title: t('productscan.cancelScanConfirm'), confirmText: t('productscan.stopScan'), cancelText: t('productscan.keepScanning') })
      // The scan may have finished while the dialog was open.
      if (!isMeant || (product.status !== 'UPLOADING' && product.status !== 'ANALYZING')) return
      removeProcessingProduct(product)
      showToast({ text: t('productscan.cancelled'), icon: 'success' })
    },
    remove,
    async retry(product: ProcessingProduct) {
      if (!(await showModal({ title: t('productscan.retryConfirm'), confirmText: t('productscan.retryTitle') }))) return
      removeProcessingProduct(product)
      startAnew()
    },
  })
}
