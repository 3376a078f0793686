import type { LostResponseOptions, Envelope } from '@/utils/server/backend'
import { NotSentError } from '@/utils/server/errors'
import { getUserAbortSignal } from '@/utils/server/session'

type FindUpload = LostResponseOptions<Envelope>['onLostResponse']

interface Album {
  /** Number of photos uploaded successfully since the app was opened. */
  arrived: number
  /** Resolves with the error if there was no connection. */
  lastUpload: Promise<NotSentError | undefined>
}
const albums = new Map<string, Album>()

/**
 * Uploads a photo to a record for which the server only returns the number of photos. If a response is lost, a higher count shows that the photo
 * arrived. For this, the photos of a record are uploaded one after the other.
 */
export function uploadWithCountCheck<T>(record: string, count: () => Promise<number>, upload: (onLostResponse: FindUpload) => Promise<T>): Promise<T> {
  const album = albums.get(record) ?? { arrived: 0, lastUpload: Promise.resolve(undefined) }
  albums.set(record, album)
  const countOthers = async () => (await count()) - album.arrived

  const user = getUserAbortSignal()
  const uploading = album.lastUpload.then(async noConnection => {
    user?.throwIfAborted()
    // without this, each waiting upload would fail on its own, after up to 30 seconds
    if (noConnection) throw noConnection
    const answer = await upload(async () => {
      const before = await countOthers()
      return async () => (await countOthers()) > before && { code: 200, data: undefined }
    })
    album.arrived++
    return answer
  })
  const ending = uploading.then(
    () => undefined,
    (failure: unknown) => {
      if (album.lastUpload === ending) album.lastUpload = Promise.resolve(undefined)
      return failure instanceof NotSentError ? failure : undefined
    },
  )
  album.lastUpload = ending
  return uploading
}
