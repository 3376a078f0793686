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

/** A photographed package on its way into the history. It lives here, whatever is on view. */
export interface ProcessingProduct {
  /** The phone's own name for it. */
  tempId: string
  photo: File
  /** The photo is small enough to be sent, and bare of what the camera wrote into it. */
  isLight?: true
  /** Address of the photo for this run of the app; empty while the photo is being made smaller. */
  image: string
  status: 'PENDING' | 'UPLOADING' | 'ANALYZING' | 'COMPLETED' | 'FAILED'
  /** Of the upload, then of the analysis, in percent. */
  progress: number
  startTime: number
  /** When its upload began. */
  sentTime?: number
  /** Of its latest analysis, which may end after nobody asks for it any more. */
  taskId?: string
  /** Opens the finished product. */
  resultId?: string
  /** Questions for its state that the server refused. */
  retryCount: number
  /** Why it waits again, or failed. */
  trouble?: { title: string; reason: string }
}

/** An upload is not kept as one: when the app did not survive it, the photo waits again. */
const kept = openRecordStore<ProcessingProduct>('processing_scan_tasks')

/** The newest first. */
export const processingProducts = ref<ProcessingProduct[]>([])

export const hasEnded = ({ status }: { status: string }) => status === 'COMPLETED' || status === 'FAILED'

/** Photos that were sent in this run of the app, by their task: nobody loads them back to look at them. */
const ownPhotos = new Map<string, string>()
export const getLocalPhoto = (taskId: string) => ownPhotos.get(taskId)

const uploads = new Map<string, AbortController>()
const preparing = new Map<string, Promise<void>>()

const isInList = ({ tempId }: ProcessingProduct) => processingProducts.value.some(product => product.tempId === tempId)

/** What earlier runs of the app left. */
export const whenRestored = kept.list().then(products => {
  const known = products.filter(product => !isInList(product)).map(product => ({ ...product, image: product.isLight ? URL.createObjectURL(product.photo) : '' }))
  processingProducts.value = [...processingProducts.value, ...known].sort((a, b) => b.startTime - a.startTime)
  processingProducts.value.filter(({ tempId, isLight }) => !isLight && !preparing.has(tempId)).forEach(prepare)
})

export const storeProcessingProduct = (product: ProcessingProduct) => kept.put(product.tempId, { ...product, image: '' })

/** A package waits at once, and is not sent before the user says so. */
export async function addPhoto(photo: File) {
  const startTime = getServerTime()
  const tempId = `temp_${startTime}_${Math.random().toString(36).slice(2, 11)}`
  processingProducts.value.unshift({ tempId, photo, image: '', status: 'PENDING', progress: 0, startTime, retryCount: 0 })
  const product = processingProducts.value[0]!
  // as it came, for an app that is closed before it is smaller
  void storeProcessingProduct(product)
  emitEvent('packageAdded')
  await prepare(product)
}

function prepare(product: ProcessingProduct) {
  const work = makeSmall(product)
  preparing.set(product.tempId, work)
  return work
}

async function makeSmall(product: ProcessingProduct) {
  const photo = await compressScanPhoto(product.photo)
  preparing.delete(product.tempId)
  if (!isInList(product)) return
  product.photo = photo
  product.isLight = true
  product.image = URL.createObjectURL(photo)
  await kept.put(product.tempId, { ...product, image: '', status: 'PENDING' })
}

/** Sends a waiting package, once. What fails waits again and says why. */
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
  } catch (failure) {
    if (!isInList(product)) return
    resetToPending(product, t('productscan.uploadFailed'), getErrorMessage(failure))
    showToast({ text: product.trouble!.reason, duration: 3000 })
  } finally {
    uploads.delete(product.tempId)
  }
}

/** The photo is still there: the user can send it anew. */
export function resetToPending(product: ProcessingProduct, title: string, reason: string) {
  Object.assign(product, { status: 'PENDING', progress: 0, trouble: { title, reason } })
  void storeProcessingProduct(product)
}

/** Drops a package with its photo; an upload on its way is given up. */
export function removeProcessingProduct({ tempId, image }: ProcessingProduct) {
  uploads.get(tempId)?.abort()
  processingProducts.value = processingProducts.value.filter(product => product.tempId !== tempId)
  if (image && ![...ownPhotos.values()].includes(image)) URL.revokeObjectURL(image)
  void kept.delete(tempId)
}
clearOnUserChange(() => {
  ownPhotos.forEach(URL.revokeObjectURL)
  ownPhotos.clear()
  processingProducts.value.forEach(removeProcessingProduct)
})
