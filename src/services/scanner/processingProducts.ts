import { ref } from 'vue'
import { uploadPackage } from '@/api/scanner'
import { t } from '@/locale/translator'
import { openRecordStore } from '@/platform/recordStore'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { getErrorMessage } from '@/utils/server/errors'
import { clearOnUserChange } from '@/utils/storage/personal'
import { compressForSlowNetwork } from '@/utils/form/compressImage'
import { getServerTime } from '@/utils/server/clock'
import { hasTimedOut } from '@/utils/server/upload'
import { compressScanPhoto } from './compressScanPhoto'

/** A photographed package that is not in the history yet. Processing continues when the user leaves the screen. */
export interface ProcessingProduct {
  /** Id assigned on this phone. */
  tempId: string
  photo: File
  /** Whether the photo has been compressed, which also removes its metadata. */
  isLight?: true
  /** Object URL of the photo; empty while it is being compressed. */
  image: string
  status: 'PENDING' | 'UPLOADING' | 'ANALYZING' | 'COMPLETED' | 'FAILED'
  /** Progress of the upload, then of the analysis, in percent. */
  progress: number
  startTime: number
  /** When the upload started. */
  sentTime?: number
  /** Id of the latest analysis, which may finish after polling has stopped. */
  taskId?: string
  /** Id for opening the result. */
  resultId?: string
  /** Number of status requests that the server refused. */
  retryCount: number
  /** Why it is pending again, or has failed. */
  trouble?: { title: string; reason: string }
}

/** Uploads are stored as "PENDING", so that they can be repeated if the app is closed. */
const productStore = openRecordStore<ProcessingProduct>('processing_scan_tasks')

/** Newest first. */
export const processingProducts = ref<ProcessingProduct[]>([])

export const hasEnded = ({ status }: { status: string }) => status === 'COMPLETED' || status === 'FAILED'

/** Object URLs of the photos uploaded since the app started, by task id. Saves downloading them again. */
const ownPhotos = new Map<string, string>()
export const getLocalPhoto = (taskId: string) => ownPhotos.get(taskId)

const uploads = new Map<string, AbortController>()
const preparing = new Map<string, Promise<void>>()

const isInList = ({ tempId }: ProcessingProduct) => processingProducts.value.some(product => product.tempId === tempId)

/** Resolves when stored packages from earlier app starts have been restored. */
export const whenRestored = productStore.list().then(products => {
  const known = products.filter(product => !isInList(product)).map(product => ({ ...product, image: product.isLight ? URL.createObjectURL(product.photo) : '' }))
  processingProducts.value = [...processingProducts.value, ...known].sort((a, b) => b.startTime - a.startTime)
  processingProducts.value.filter(({ tempId, isLight }) => !isLight && !preparing.has(tempId)).forEach(prepare)
})

export const storeProcessingProduct = (product: ProcessingProduct) => productStore.put(product.tempId, { ...product, image: '' })

/** Adds a photo to the list. It is uploaded only when the user submits it. */
export async function addPhoto(photo: File) {
  const startTime = getServerTime()
  const tempId = `temp_${startTime}_${Math.random().toString(36).slice(2, 11)}`
  processingProducts.value.unshift({ tempId, photo, image: '', status: 'PENDING', progress: 0, startTime, retryCount: 0 })
  const product = processingProducts.value[0]!
  // store the original too, in case the app is closed during compression
  void storeProcessingProduct(product)
  emitEvent('packageAdded')
  await prepare(product)
}

function prepare(product: ProcessingProduct) {
  const work = compressPhoto(product)
  preparing.set(product.tempId, work)
  return work
}

async function compressPhoto(product: ProcessingProduct) {
  const photo = await compressScanPhoto(product.photo)
  preparing.delete(product.tempId)
  if (!isInList(product)) return
  product.photo = photo
  product.isLight = true
  product.image = URL.createObjectURL(photo)
  await productStore.put(product.tempId, { ...product, image: '', status: 'PENDING' })
}

/** Uploads a pending package. After an error, it is pending again with the reason in `trouble`. */
export async function submitImage(product: ProcessingProduct) {
  if (product.status !== 'PENDING') return
  const call = new AbortController()
  uploads.set(product.tempId, call)
  Object.assign(product, { status: 'UPLOADING', progress: 0, taskId: undefined, sentTime: getServerTime(), retryCount: 0, trouble: undefined })
  try {
    await preparing.get(product.tempId)
    if (hasTimedOut(product.photo)) {
      product.photo = await compressForSlowNetwork(product.photo)
      void storeProcessingProduct(product)
    }
    const onProgress = ({ progress }: { progress: number }) => (product.progress = progress)
    const taskId = await uploadPackage(product.photo, product.tempId, { onProgress, signal: call.signal })
    if (!isInList(product)) return
    Object.assign(product, { status: 'ANALYZING', progress: 100, taskId })
    ownPhotos.set(taskId, product.image)
    void storeProcessingProduct(product)
    showToast({ text: t('productscan.uploadSuccess'), icon: 'success', duration: 1500 })
  } catch (error) {
    if (!isInList(product)) return
    resetToPending(product, t('productscan.uploadFailed'), getErrorMessage(error))
    showToast({ text: product.trouble!.reason, duration: 3000 })
  } finally {
    uploads.delete(product.tempId)
  }
}

/** Lets the user submit the photo again. */
export function resetToPending(product: ProcessingProduct, title: string, reason: string) {
  Object.assign(product, { status: 'PENDING', progress: 0, trouble: { title, reason } })
  void storeProcessingProduct(product)
}

/** Removes a package and its photo, and aborts its upload. */
export function removeProcessingProduct({ tempId, image }: ProcessingProduct) {
  uploads.get(tempId)?.abort()
  processingProducts.value = processingProducts.value.filter(product => product.tempId !== tempId)
  if (image && ![...ownPhotos.values()].includes(image)) URL.revokeObjectURL(image)
  void productStore.delete(tempId)
}
clearOnUserChange(() => {
  ownPhotos.forEach(URL.revokeObjectURL)
  ownPhotos.clear()
  processingProducts.value.forEach(removeProcessingProduct)
})
