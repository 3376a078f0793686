import { uploadRestaurantPhoto, type Id } from '@/api/restaurant'
import { uploadReviewPhoto } from '@/api/restaurantReview'
import { compressImage } from '@/utils/form/compressImage'
import type { Envelope } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { useUploads, type SendPicture } from '@/utils/form/uploads'

const MB = 1_048_576
/** Maximum size of a photo. */
const MAX_SIZE = { width: 768, height: 576 }

/** Compresses larger photos more, and a second time if the result is still over 1 MB. Returns the original if it cannot be decoded. */
export async function compressPhoto(photo: File, compress = compressImage) {
  // some galleries let users select any file
  if (photo.type && !photo.type.startsWith('image/')) throw new TypeError(`No picture: ${photo.type}`)
  const quality = photo.size > 4 * MB ? 0.6 : photo.size > 2 * MB ? 0.7 : 0.8
  const first = await compress(photo, { ...MAX_SIZE, quality }).catch(() => photo)
  return first.size > MB ? compress(first, { ...MAX_SIZE, quality: 0.5 }).catch(() => first) : first
}

/** Photos that are uploaded only after the restaurant or review has been created. */
export const useRestaurantPhotos = (max: number) => useUploads({ max, prepare: file => compressPhoto(file) })

/** The shared upload code also accepts code 0 as success; here only 200 is. */
async function requireSuccess(upload: Promise<Envelope>) {
  const { code, message } = await upload
  if (code !== 200) throw new RefusedError(message)
}

export const createRestaurantPhotoUpload =
  (rid: Id, type: 'add_restaurant' | 'append_image'): SendPicture =>
  (file, options) =>
    requireSuccess(uploadRestaurantPhoto(rid, type, file, options))

export const createReviewPhotoUpload =
  (review: { rid: Id; id: Id }): SendPicture =>
  (file, options) =>
    requireSuccess(uploadReviewPhoto(review, file, options))
