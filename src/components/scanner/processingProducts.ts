import { computed, reactive, ref, watch } from 'vue'
import { sortNewestFirst, type ScanRecord } from '@/api/scanner'
import { t } from '@/locale/translator'
import { deleteScan } from '@/services/scanner/deleteScan'
import { completeScan, MAX_ANALYSIS_MS } from '@/services/scanner/poller'
import {
  hasScanEnded,
  processingProducts,
  removeProcessingProduct,
  submitImage,
  type ProcessingProduct,
} from '@/services/scanner/processingProducts'
import { useSubmit } from '@/utils/form/submit'
import type { PagedList } from '@/utils/load/pagedList'
import { showLoadingWhile, showModal, showToast } from '@/utils/screen/dialogs'
import { usePage, useTimers } from '@/utils/screen/page'
import { getServerTime } from '@/utils/server/clock'
import { RefusedError } from '@/utils/server/errors'
import { PAGE_SIZE } from './scanHistory'

/**
 * Milliseconds for which the button "Cancel" ignores taps after it has replaced "Submit": they may be the second tap of
 * a double tap.
 */
const DOUBLE_TAP_MS = 400

/**
 * Milliseconds for which a completed or failed scan is still listed as in progress, before it is shown in the history
 * only.
 */
const FINISHED_SHOWN_MS = { COMPLETED: 2000, FAILED: 3000 }

/** Minimum time in milliseconds between two requests for the scan history. */
const MIN_REQUEST_INTERVAL_MS = 3000

/** Whether the result of a scan that was sent at this time may still arrive. */
const mayStillArrive = (sentTime = 0) => getServerTime() - sentTime < MAX_ANALYSIS_MS
const isRunning = (scan: ScanRecord) => !hasScanEnded(scan) && mayStillArrive(scan.scannedAt)

/**
 * Returns the scans that are waiting, in progress or have just ended, with functions to submit, cancel, retry and
 * remove them. Also returns the scan history, without the unfinished scans among these.
 */
export function useProcessingProducts(history: PagedList<ScanRecord>, startNewScan: () => void) {
  const { isVisible } = usePage()
  const { after, every } = useTimers()

  /**
   * Returns the entry of a scan in the history if it says that the scan has ended. The history has priority over the
   * status that `poller.ts` requests.
   */
  const findFinishedScan = ({ taskId }: ProcessingProduct) =>
    history.items.find(scan => scan.taskId === taskId && hasScanEnded(scan))
  const finishedProducts = computed(() => processingProducts.value.filter(findFinishedScan))
  watch(
    finishedProducts,
    products =>
      products.forEach(product => {
        completeScan(product, findFinishedScan(product)!)
        after(FINISHED_SHOWN_MS[product.status as keyof typeof FINISHED_SHOWN_MS], () =>
          removeProcessingProduct(product),
        )
      }),
    { immediate: true },
  )

  /**
   * The state of the history to show. The refetches below do not change it before they end: an error in place of the
   * list, or the text at its end, would blink.
   */
  const shownState = reactive({ ...history.state })
  let isRefetching = false
  const updateShownState = () => void (isRefetching || Object.assign(shownState, history.state))
  watch(history.state, updateShownState, { flush: 'sync' })
  async function refetchHistory() {
    if (history.state.loading) return
    isRefetching = true
    // usually, only the newest scans are still running
    await (history.items.slice(PAGE_SIZE).some(isRunning) ? history.refetchInBackground() : history.refetchFirstPage())
    isRefetching = false
    updateShownState()
  }

  // Refetches the history until it contains the results of all recent scans, including uploads that have failed, which may
  // have arrived, and scans that the user has cancelled. The interval grows, because some scans never end; whenever a scan
  // ends or fails, it is short again.
  const isHistoryOutdated = computed(
    () =>
      isVisible.value &&
      (history.items.some(isRunning) ||
        processingProducts.value.some(
          product => product.status !== 'UPLOADING' && mayStillArrive(product.sentTime) && !findFinishedScan(product),
        )),
  )
  watch(
    () =>
      isHistoryOutdated.value &&
      processingProducts.value.filter(product => hasScanEnded(product) || product.trouble).length,
    (endedCount, previousCount, onCleanup) => {
      if (endedCount === false) return
      // not at first, when the history has just loaded
      if (typeof previousCount === 'number') void refetchHistory()
      let stop = () => {}
      const start = performance.now()
      const refetchLater = () => {
        stop = after(Math.max(MIN_REQUEST_INTERVAL_MS, (performance.now() - start) / 10), () => {
          void refetchHistory()
          refetchLater()
        })
      }
      refetchLater()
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
    if (
      !(await showModal({
        title: t('productscan.deleteConfirmTitle'),
        content,
        confirmText: t('commons.delete'),
        danger: true,
      }))
    )
      return
    if (hasScanEnded(product)) await deleteEnded(product)
    removeProcessingProduct(product)
    showToast({ text: t('productscan.deleteSuccess'), icon: 'success', duration: 1500 })
  })

  async function deleteEnded(product: ProcessingProduct) {
    try {
      await showLoadingWhile(deleteScan(product.taskId!), t('productscan.deleting'))
    } catch (error) {
      // the server rejects the request if the scan never reached its history: then there is nothing to delete
      if (!(error instanceof RefusedError) || findFinishedScan(product)) throw error
    }
  }

  return reactive({
    products: processingProducts,
    now,
    /** The scan history without the unfinished scans that are also in `products`. */
    remainingHistory: reactive({
      ...history,
      state: shownState,
      items: computed(() =>
        sortNewestFirst(
          history.items.filter(
            scan => hasScanEnded(scan) || !processingProducts.value.some(({ taskId }) => taskId === scan.taskId),
          ),
        ),
      ),
    }),
    submit: submitImage,
    async cancel(product: ProcessingProduct) {
      if (Math.abs(getServerTime() - product.sentTime!) < DOUBLE_TAP_MS) return
      const isConfirmed = await showModal({
        title: t('productscan.cancelScanConfirm'),
        confirmText: t('productscan.stopScan'),
        cancelText: t('productscan.keepScanning'),
      })
      // the scan may have ended while the dialog was open
      if (!isConfirmed || (product.status !== 'UPLOADING' && product.status !== 'ANALYZING')) return
      removeProcessingProduct(product)
      // the server completes the scan nevertheless
      void refetchHistory()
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
