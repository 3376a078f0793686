import { ref } from 'vue'
import { uploadPackage } from '@/api/scanner'
import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { openRecordStore } from '@/platform/recordStore'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { getErrorMessage, isRefused, mayHaveArrived } from '@/utils/server/errors'
import { checkLogin } from '@/utils/server/session'
import { clearOnUserChange } from '@/utils/storage/personal'
import { getServerTime } from '@/utils/server/clock'
import { compressScanPhoto } from './compressScanPhoto'

/**
 * A photographed package whose result is not in the history yet. Its upload and analysis continue when the user leaves
 * the screen.
 */
export interface ProcessingProduct {
  /** Identifies the package on this phone. */
  tempId: string
  photo: File
  /** Whether the photo has been compressed, which also removes its metadata. */
  isLight?: true
  /** Object URL of the photo; empty while it is being compressed. */
  image: string
  status: 'PENDING' | 'UPLOADING' | 'ANALYZING' | 'COMPLETED' | 'FAILED'
  /** The percentage to show: 0 to 100 during the upload, then 50 to 100 during the analysis. */
  progress: number
  /** When the photo was added. */
  startTime: number
  /** When the upload started. */
  sentTime?: number
  /** Id of the latest analysis on the server. */
  taskId?: string
  /** Id with which the page of the result is opened. */
  resultId?: string
  /** How often the server has refused to return the progress. */
  retryCount: number
  /**
   * Why the analysis has failed, or must be started again. `message` comes from the server and replaces `reason`. Older
   * versions of the app have stored texts instead of their keys.
   */
  trouble?: { title: TextKey; reason: TextKey; message?: string }
}

const productStore = openRecordStore<ProcessingProduct>('processing_scan_tasks')

/** All packages that are not in the history yet, newest first. */
export const processingProducts = ref<ProcessingProduct[]>([])

/** Whether the analysis has finished, successfully or not. */
export const hasScanEnded = ({ status }: { status: string }) => status === 'COMPLETED' || status === 'FAILED'

/**
 * URLs of the photos on this phone that were uploaded since the app was started, by the id of their analysis. Saves
 * downloading them again.
 */
const localPhotoUrls = new Map<string, string>()
export const getLocalPhotoUrl = (taskId: string) => localPhotoUrls.get(taskId)

const uploadControllers = new Map<string, AbortController>()
const photoCompressions = new Map<string, Promise<void>>()

const isInList = ({ tempId }: ProcessingProduct) => processingProducts.value.some(product => product.tempId === tempId)

const createFailure = (title: TextKey, reason: TextKey, message?: string) =>
  ({ status: 'PENDING', progress: 0, trouble: { title, reason, message } }) as const

/** Shows a toast about a scan, unless its user has signed out meanwhile: uploads that have started continue. */
export const showScanToast: typeof showToast = toast => void (checkLogin() && showToast(toast))

/** Converts a stored package. If the app was closed during the upload, it has failed. */
const restoreProduct = (product: ProcessingProduct): ProcessingProduct => ({
  ...product,
  image: product.isLight ? URL.createObjectURL(product.photo) : '',
  ...(product.status === 'UPLOADING' && createFailure('productscan.uploadFailed', 'request.mayHaveArrived')),
})

/** Resolves when `processingProducts` contains the packages from before the last start of the app. */
export const restoringProducts = productStore.list().then(products => {
  const restoredProducts = products.filter(product => !isInList(product)).map(restoreProduct)
  processingProducts.value = [...processingProducts.value, ...restoredProducts].sort(
    (a, b) => b.startTime - a.startTime,
  )
  processingProducts.value
    .filter(({ tempId, isLight }) => !isLight && !photoCompressions.has(tempId))
    .forEach(startCompression)
})

export const storeProcessingProduct = (product: ProcessingProduct) =>
  productStore.put(product.tempId, { ...product, image: '' })

/** Adds a photographed package to the list. `submitImage` uploads it later. */
export async function addPackagePhoto(photo: File) {
  const startTime = getServerTime()
  const tempId = `temp_${startTime}_${Math.random().toString(36).slice(2, 11)}`
  processingProducts.value.unshift({
    tempId,
    photo,
    image: '',
    status: 'PENDING',
    progress: 0,
    startTime,
    retryCount: 0,
  })
  const product = processingProducts.value[0]!
  // store the original photo: the app may be closed before the compressed one is ready
  void storeProcessingProduct(product)
  emitEvent('packageAdded')
  await startCompression(product)
}

function startCompression(product: ProcessingProduct) {
  const compression = compressProductPhoto(product)
  photoCompressions.set(product.tempId, compression)
  return compression
}

async function compressProductPhoto(product: ProcessingProduct) {
  const photo = await compressScanPhoto(product.photo)
  photoCompressions.delete(product.tempId)
  if (!isInList(product)) return
  product.photo = photo
  product.isLight = true
  product.image = URL.createObjectURL(photo)
  await storeProcessingProduct(product)
}

/**
 * Uploads the photo of a package, which starts its analysis. After an error, the package is "PENDING" again and
 * `trouble` says why.
 */
export async function submitImage(product: ProcessingProduct) {
  if (product.status !== 'PENDING') return
  const upload = new AbortController()
  uploadControllers.set(product.tempId, upload)
  Object.assign(product, {
    status: 'UPLOADING',
    progress: 0,
    taskId: undefined,
    sentTime: getServerTime(),
    retryCount: 0,
    trouble: undefined,
  })
  void storeProcessingProduct(product)
  try {
    await photoCompressions.get(product.tempId)
    const onProgress = ({ progress }: { progress: number }) => (product.progress = progress)
    const taskId = await uploadPackage(product.photo, product.tempId, { onProgress, signal: upload.signal })
    if (!isInList(product)) return
    Object.assign(product, { status: 'ANALYZING', progress: 100, taskId })
    localPhotoUrls.set(taskId, product.image)
    void storeProcessingProduct(product)
    showScanToast({ text: t('productscan.uploadSuccess'), icon: 'success', duration: 1500 })
  } catch (error) {
    if (!isInList(product)) return
    const message = getErrorMessage(error)
    const reason = mayHaveArrived(error) ? 'request.mayHaveArrived' : 'commons.networkException'
    resetToPending(product, 'productscan.uploadFailed', reason, isRefused(error) ? message : undefined)
    showScanToast({ text: message, duration: 3000 })
  } finally {
    uploadControllers.delete(product.tempId)
  }
}

/** Makes a package "PENDING" again, so that the user can submit it once more. */
export function resetToPending(product: ProcessingProduct, ...failure: Parameters<typeof createFailure>) {
  Object.assign(product, createFailure(...failure))
  void storeProcessingProduct(product)
}

/** Removes a package from the list, deletes its photo from this phone, and aborts its upload. */
export function removeProcessingProduct({ tempId, image }: ProcessingProduct) {
  uploadControllers.get(tempId)?.abort()
  processingProducts.value = processingProducts.value.filter(product => product.tempId !== tempId)
  if (image && ![...localPhotoUrls.values()].includes(image)) URL.revokeObjectURL(image)
  void productStore.delete(tempId)
}
clearOnUserChange(() => {
  localPhotoUrls.forEach(URL.revokeObjectURL)
  localPhotoUrls.clear()
  processingProducts.value.forEach(removeProcessingProduct)
}, 'processing_scan_tasks')
