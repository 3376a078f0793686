import { computed, reactive, ref, watch } from 'vue'
import { newestFirst, type ScanRecord } from '@/api/scanner'
import { t } from '@/locale/translator'
import { processingProducts, removeProcessingProduct, submitImage, type ProcessingProduct } from '@/services/scanner/processingProducts'
import '@/services/scanner/poller'
import type { PagedList } from '@/utils/load/pagedList'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { usePage, useTimers } from '@/utils/screen/page'

/** The second tap of two on "Submit" falls on "Cancel", which took its place: it is not meant. */
const DOUBLE_TAP = 400

/** How long an ended scan is on view before only the history has it. */
const FAREWELL = { COMPLETED: 2000, FAILED: 3000 }

/** The packages on their way as the list shows them, and what the user does with them. */
export function useProcessing(history: PagedList<ScanRecord>, startAnew: () => void) {
  const { isOnView } = usePage()
  const { after, every } = useTimers()

  const ended = computed(() => processingProducts.value.filter(({ status }) => status === 'COMPLETED' || status === 'FAILED'))
  watch(() => ended.value.length, (now, before) => now > before && isOnView.value && void history.renew())
  // however it ended, it leaves only for its place in the history
  const arrived = computed(() => ended.value.filter(({ taskId }) => history.items.some(scan => scan.taskId === taskId)))
  watch(arrived, products => products.forEach(product => after(FAREWELL[product.status as keyof typeof FAREWELL], () => removeProcessingProduct(product))), { immediate: true })

  const now = ref(Date.now())
  watch(
    () => isOnView.value && processingProducts.value.length > 0,
    (isNeeded, _, onCleanup) => {
      now.value = Date.now()
      if (isNeeded) onCleanup(every(1000, () => (now.value = Date.now())))
    },
    { immediate: true },
  )

  return reactive({
    products: processingProducts,
    now,
    /** The history without what still stands above it. */
    rest: reactive({ ...history, items: computed(() => newestFirst(history.items.filter(({ taskId }) => !processingProducts.value.some(product => product.taskId === taskId)))) }),
    submit: submitImage,
    async cancel(product: ProcessingProduct) {
      if (Date.now() - product.sentTime! < DOUBLE_TAP) return
      const isMeant = await showModal({ title: t('productscan.cancelScanConfirm'), confirmText: t('productscan.stopScan'), cancelText: t('productscan.keepScanning') })
      // it may have ended while the question stood
      if (!isMeant || (product.status !== 'UPLOADING' && product.status !== 'ANALYZING')) return
      removeProcessingProduct(product)
      showToast({ text: t('productscan.cancelled'), icon: 'success' })
    },
    async remove(product: ProcessingProduct) {
      const content = t('productscan.deleteConfirmContent', { name: t('productscan.thisProduct') })
      if (!(await showModal({ title: t('productscan.deleteConfirmTitle'), content, confirmText: t('commons.delete'), danger: true }))) return
      removeProcessingProduct(product)
      showToast({ text: t('productscan.deleteSuccess'), icon: 'success', duration: 1500 })
    },
    async retry(product: ProcessingProduct) {
      if (!(await showModal({ title: t('productscan.retryConfirm'), confirmText: t('productscan.retryTitle') }))) return
      removeProcessingProduct(product)
      startAnew()
    },
  })
}
