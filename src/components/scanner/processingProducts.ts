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
const DOUBLE_TAP_MS = 400

/** Milliseconds for which a finished scan stays in this list before it moves to the history. */
const FINISHED_SHOWN_MS = { COMPLETED: 2000, FAILED: 3000 }

/** Minimum milliseconds between two requests for the history. */
const MIN_REQUEST_INTERVAL_MS = 3000

/** Scans in progress, with their actions, and the history without them. */
export function useProcessingProducts(history: PagedList<ScanRecord>, startNewScan: () => void) {
  const { isVisible } = usePage()
  const { after, every } = useTimers()

  // A scan that is finished in the history is finished, whatever its own status requests return.
  const findFinishedScan = ({ taskId }: ProcessingProduct) => history.items.find(scan => scan.taskId === taskId && hasEnded(scan))
  const finishedProducts = computed(() => processingProducts.value.filter(findFinishedScan))
  watch(
    finishedProducts,
    products =>
      products.forEach(product => {
        endScan(product, findFinishedScan(product)!)
        after(FINISHED_SHOWN_MS[product.status as keyof typeof FINISHED_SHOWN_MS], () => removeProcessingProduct(product))
      }),
    { immediate: true },
  )

  // Reloads the history until it contains all finished scans: at once when a scan finishes, then at growing intervals, because some may never appear.
  const isHistoryOutdated = computed(() => isVisible.value && processingProducts.value.some(product => product.taskId && !findFinishedScan(product)))
  watch(
    () => isHistoryOutdated.value && processingProducts.value.filter(hasEnded).length,
    (ended, _, onCleanup) => {
      if (ended === false) return
      let stop = () => {}
      const start = performance.now()
      const refetchHistory = () => {
        if (!history.state.loading) void history.refetchInBackground()
        stop = after(Math.max(MIN_REQUEST_INTERVAL_MS, (performance.now() - start) / 10), refetchHistory)
      }
      refetchHistory()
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
    } catch (error) {
      // The server may reject the request for a scan that is not in the history; there is nothing to delete then.
      if (!(error instanceof RefusedError) || findFinishedScan(product)) throw error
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
      if (Math.abs(getServerTime() - product.sentTime!) < DOUBLE_TAP_MS) return
      const isConfirmed = await showModal({ title: t('productscan.cancelScanConfirm'), confirmText: t('productscan.stopScan'), cancelText: t('productscan.keepScanning') })
      // The scan may have finished while the dialog was open.
      if (!isConfirmed || (product.status !== 'UPLOADING' && product.status !== 'ANALYZING')) return
      removeProcessingProduct(product)
      showToast({ text: t('productscan.cancelled'), icon: 'success' })
    },
    remove,
    async retry(product: ProcessingProduct) {
      if (!(await showModal({ title: t('productscan.retryConfirm'), confirmText: t('productscan.retryTitle') }))) return
      removeProcessingProduct(product)
      startNewScan()
    },
  })
}
