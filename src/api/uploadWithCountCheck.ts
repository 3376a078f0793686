import type { LostResponseOptions, Envelope } from '@/utils/server/backend'
import { NotSentError } from '@/utils/server/errors'
import { getUserAbortSignal } from '@/utils/server/session'

type FindUpload = LostResponseOptions<Envelope>['onLostResponse']

interface UploadQueue {
  /** How many photos were certainly uploaded since the app was opened. */
  uploadedCount: number
  /** Never rejects. Resolves with the error if there was no connection. */
  lastUpload: Promise<NotSentError | undefined>
}
const uploadQueues = new Map<string, UploadQueue>()

/**
 * Uploads a photo to a record, such as a restaurant, whose photos have no ids. If the response is lost, a higher number
 * of photos shows that the photo has arrived. Photos of the same record are therefore uploaded one after another.
 */
export function uploadWithCountCheck<T>(
  recordKey: string,
  fetchPhotoCount: () => Promise<number>,
  upload: (onLostResponse: FindUpload) => Promise<T>,
): Promise<T> {
  const queue = uploadQueues.get(recordKey) ?? { uploadedCount: 0, lastUpload: Promise.resolve(undefined) }
  uploadQueues.set(recordKey, queue)
  const countOthers = async () => (await fetchPhotoCount()) - queue.uploadedCount

  const user = getUserAbortSignal()
  const uploading = queue.lastUpload.then(async connectionError => {
    user?.throwIfAborted()
    // otherwise each photo in the queue would wait up to 30 seconds for a connection
    if (connectionError) throw connectionError
    const response = await upload(async () => {
      const previousCount = await countOthers()
      return async () => (await countOthers()) > previousCount && { code: 200, data: undefined }
    })
    queue.uploadedCount++
    return response
  })
  const settled = uploading.then(
    () => undefined,
    (error: unknown) => {
      if (queue.lastUpload === settled) queue.lastUpload = Promise.resolve(undefined)
      return error instanceof NotSentError ? error : undefined
    },
  )
  queue.lastUpload = settled
  return uploading
}
