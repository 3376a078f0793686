import { computed, watch } from 'vue'
import { getTaskStatus, type ScanTask } from '@/api/scanner'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { getServerTime } from '@/utils/server/clock'
import { getErrorMessage, RefusedError } from '@/utils/server/errors'
import { token } from '@/utils/server/session'
import { hasEnded, storeProcessingProduct, processingProducts, resetToPending, type ProcessingProduct } from './processingProducts'

const POLL_INTERVAL_MS = 3000
/** Delay before the first request after an upload, a start of the app or a sign-in. */
const FIRST_POLL_DELAY_MS = 1000
const MAX_PARALLEL_POLLS = 3
const MAX_REFUSALS = 3
const MAX_ANALYSIS_MS = 30 * 60_000

const running = computed(() => processingProducts.value.filter(({ status }) => status === 'ANALYZING'))
/** Polls while analyses are running and the user is signed in. */
const isNeeded = computed(() => token.value !== '' && running.value.length > 0)

let timer: ReturnType<typeof setTimeout> | undefined
watch(
  isNeeded,
  now => {
    clearTimeout(timer)
    if (now) timer = setTimeout(pollAll, FIRST_POLL_DELAY_MS)
  },
  { immediate: true, flush: 'sync' },
)

async function pollAll() {
  const currentTimer = timer
  const due = [...running.value].reverse()
  for (let at = 0; at < due.length; at += MAX_PARALLEL_POLLS) await Promise.all(due.slice(at, at + MAX_PARALLEL_POLLS).map(pollProduct))
  // a new timer may have been started meanwhile, after a sign-in
  if (currentTimer === timer && isNeeded.value) timer = setTimeout(pollAll, POLL_INTERVAL_MS)
}

async function pollProduct(product: ProcessingProduct) {
  const { taskId } = product
  const isRunning = () => running.value.some(other => other.taskId === taskId)
  if (!taskId || !isRunning()) return
  try {
    const { data } = await getTaskStatus(taskId)
    if (isRunning()) handleTaskStatus(product, data)
  } catch (error) {
    // network errors and missing sign-ins say nothing about the scan
    if (!(error instanceof RefusedError) || !isRunning()) return
    if (++product.retryCount < MAX_REFUSALS) return void storeProcessingProduct(product)
    resetToPending(product, t('productscan.statusCheckFailed'), getErrorMessage(error))
  }
}

function handleTaskStatus(product: ProcessingProduct, task: ScanTask) {
  if (task.status === 'COMPLETED' || task.status === 'FAILED') {
    endScan(product, task)
  } else if (getServerTime() - product.sentTime! > MAX_ANALYSIS_MS) {
    resetToPending(product, t('productscan.timeout'), t('productscan.processingTimeout'))
  } else {
    // the upload counts as the first half
    product.progress = Math.round(50 + (task.progress ?? 0) / 2)
  }
}

/** Completes a scan and shows a toast, once. The final state is stored, so that the toast is not repeated after a restart. */
export function endScan(product: ProcessingProduct, { status, productId, errorMessage, result }: ScanTask) {
  if (hasEnded(product)) return
  if (status === 'COMPLETED') {
    Object.assign(product, { status, progress: 100, resultId: productId || product.taskId, trouble: undefined })
    showToast({ text: t('productscan.analysisSuccess'), icon: 'success' })
  } else {
    const reason = errorMessage || result?.errorMessage || t('productscan.analysisError')
    Object.assign(product, { status, trouble: { title: t('productscan.analysisFailed'), reason } })
    showToast(t('productscan.analysisFailed'))
  }
  void storeProcessingProduct(product)
}
