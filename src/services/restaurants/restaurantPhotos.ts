import { uploadRestaurantPhoto, type Id } from '@/api/restaurant'
import { uploadReviewPhoto } from '@/api/restaurantReview'
import { compressImage } from '@/utils/form/compressImage'
import type { Envelope } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { useUploads, type SendPicture } from '@/utils/form/uploads'

const MB = 1_048_576
/** What a photo has to fit into. */
const SIZE = { width: 768, height: 576 }

/** The larger the photo, the harder it is pressed; what is still heavy is pressed once more. One that cannot be read here goes as it is. */
export async function compressPhoto(photo: File, compress = compressImage) {
  // some albums offer every file
  if (photo.type && !photo.type.startsWith('image/')) throw new TypeError(`No picture: ${photo.type}`)
  const quality = photo.size > 4 * MB ? 0.6 : photo.size > 2 * MB ? 0.7 : 0.8
  const first = await compress(photo, { ...SIZE, quality }).catch(() => photo)
  return first.size > MB ? compress(first, { ...SIZE, quality: 0.5 }).catch(() => first) : first
}

/** Photos that wait on the phone until what they belong to has its id. */
export const useRestaurantPhotos = (max: number) => useUploads({ max, prepare: file => compressPhoto(file) })

/** Uploads take 0 for a success as well. */
async function succeed(upload: Promise<Envelope>) {
  const { code, message } = await upload
  if (code !== 200) throw new RefusedError(message)
}

export const createRestaurantPhotoUpload =
  (rid: Id, type: 'add_restaurant' | 'append_image'): SendPicture =>
  (file, options) =>
    succeed(uploadRestaurantPhoto(rid, type, file, options))

export const createReviewPhotoUpload =
  (review: { rid: Id; id: Id }): SendPicture =>
  (file, options) =>
    succeed(uploadReviewPhoto(review, file, options))
