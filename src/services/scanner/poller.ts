import { computed, watch } from 'vue'
import { getTaskStatus, type ScanTask } from '@/api/scanner'
import { t } from '@/locale/translator'
import { getServerTime } from '@/utils/server/clock'
import { getErrorMessage, RefusedError } from '@/utils/server/errors'
import { token } from '@/utils/server/session'
import {
  hasScanEnded,
  storeProcessingProduct,
  processingProducts,
  resetToPending,
  showScanToast,
  type ProcessingProduct,
} from './processingProducts'

const POLL_INTERVAL_MS = 3000
/** How long to wait before the first request: after an upload, a start of the app or a sign-in. */
const FIRST_POLL_DELAY_MS = 1000
const MAX_PARALLEL_POLLS = 3
const MAX_REFUSALS = 3
export const MAX_ANALYSIS_MS = 30 * 60_000

const runningAnalyses = computed(() => processingProducts.value.filter(({ status }) => status === 'ANALYZING'))
/** Whether to ask the server for results: an analysis is running and the user is signed in. */
const shouldPoll = computed(() => token.value !== '' && runningAnalyses.value.length > 0)

let timer: ReturnType<typeof setTimeout> | undefined
watch(
  shouldPoll,
  now => {
    clearTimeout(timer)
    if (now) timer = setTimeout(pollAll, FIRST_POLL_DELAY_MS)
  },
  { immediate: true, flush: 'sync' },
)

async function pollAll() {
  const currentTimer = timer
  const productsToCheck = [...runningAnalyses.value].reverse()
  for (let start = 0; start < productsToCheck.length; start += MAX_PARALLEL_POLLS)
    await Promise.all(productsToCheck.slice(start, start + MAX_PARALLEL_POLLS).map(pollProduct))
  // if polling has stopped and started again meanwhile, another timer is already running
  if (currentTimer === timer && shouldPoll.value) timer = setTimeout(pollAll, POLL_INTERVAL_MS)
}

async function pollProduct(product: ProcessingProduct) {
  const { taskId } = product
  const isRunning = () => runningAnalyses.value.some(other => other.taskId === taskId)
  if (!taskId || !isRunning()) return
  try {
    const { data } = await getTaskStatus(taskId)
    if (isRunning()) handleTaskStatus(product, data)
  } catch (error) {
    // errors other than a refusal, such as a lost connection, say nothing about the analysis
    if (!(error instanceof RefusedError) || !isRunning()) return
    if (++product.retryCount < MAX_REFUSALS) return void storeProcessingProduct(product)
    resetToPending(product, 'productscan.statusCheckFailed', 'productscan.maxRetriesReached', getErrorMessage(error))
  }
}

function handleTaskStatus(product: ProcessingProduct, task: ScanTask) {
  if (task.status === 'COMPLETED' || task.status === 'FAILED') {
    completeScan(product, task)
  } else if (getServerTime() - product.sentTime! > MAX_ANALYSIS_MS) {
    resetToPending(product, 'productscan.timeout', 'productscan.processingTimeout')
  } else {
    // the analysis is shown as 50 to 100%
    product.progress = Math.round(50 + (task.progress ?? 0) / 2)
  }
}

/**
 * Stores the result of an analysis and shows a toast. Does nothing the second time, even after a restart of the app.
 */
export function completeScan(product: ProcessingProduct, { status, productId, errorMessage, result }: ScanTask) {
  if (hasScanEnded(product)) return
  if (status === 'COMPLETED') {
    Object.assign(product, { status, progress: 100, resultId: productId || product.taskId, trouble: undefined })
    showScanToast({ text: t('productscan.analysisSuccess'), icon: 'success' })
  } else {
    const message = errorMessage || result?.errorMessage
    Object.assign(product, {
      status,
      trouble: { title: 'productscan.analysisFailed', reason: 'productscan.analysisError', message },
    })
    showScanToast(t('productscan.analysisFailed'))
  }
  void storeProcessingProduct(product)
}
