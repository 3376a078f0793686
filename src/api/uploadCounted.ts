import type { Declared, Envelope } from '@/utils/server/backend'
import { userSignal } from '@/utils/server/session'

type FindUpload = Declared<Envelope>['onLostResponse']

interface Album {
  /** Photos that are known to have arrived since the app was opened. */
  arrived: number
  lastUpload: Promise<unknown>
}
const albums = new Map<string, Album>()

/**
 * Uploads a photo to a record that only tells how many photos it has. One whose response was lost has arrived when
 * there are more than there should be without it. That is why the photos of a record go up one after the other.
 */
export function uploadCounted<T>(record: string, count: () => Promise<number>, upload: (onLostResponse: FindUpload) => Promise<T>): Promise<T> {
  const album = albums.get(record) ?? { arrived: 0, lastUpload: Promise.resolve() }
  albums.set(record, album)
  const countOthers = async () => (await count()) - album.arrived

  const user = userSignal()
  const uploading = album.lastUpload.then(async () => {
    user?.throwIfAborted()
    const answer = await upload(async () => {
      const before = await countOthers()
      return async () => (await countOthers()) > before && { code: 200, data: undefined }
    })
    album.arrived++
    return answer
  })
  album.lastUpload = uploading.catch(() => {})
  return uploading
}
