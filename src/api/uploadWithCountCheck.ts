import type { LostResponseOptions, Envelope } from '@/utils/server/backend'
import { NotSentError } from '@/utils/server/errors'
import { getUserAbortSignal } from '@/utils/server/session'

type FindUpload = LostResponseOptions<Envelope>['onLostResponse']

interface Album {
  /** Photos that are known to have arrived since the app was opened. */
  arrived: number
  /** Ends with the failure where there was no connection. */
  lastUpload: Promise<NotSentError | undefined>
}
const albums = new Map<string, Album>()

/**
 * Uploads a photo to a record that only tells how many photos it has. One whose response was lost has arrived when
 * there are more than there should be without it. That is why the photos of a record go up one after the other.
 */
export function uploadWithCountCheck<T>(record: string, count: () => Promise<number>, upload: (onLostResponse: FindUpload) => Promise<T>): Promise<T> {
  const album = albums.get(record) ?? { arrived: 0, lastUpload: Promise.resolve(undefined) }
  albums.set(record, album)
  const countOthers = async () => (await count()) - album.arrived

  const user = getUserAbortSignal()
  const uploading = album.lastUpload.then(async noConnection => {
    user?.throwIfAborted()
    // each of those that wait would find it out anew, which can take half a minute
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
