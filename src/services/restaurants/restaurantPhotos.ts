import { uploadRestaurantPhoto, type Id } from '@/api/restaurant'
import { uploadReviewPhoto } from '@/api/restaurantReview'
import { compressImage } from '@/utils/form/compressImage'
import type { Envelope } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'
import { useUploads, type SendPicture } from '@/utils/form/uploads'

const BYTES_PER_MB = 1_048_576
/** In pixels. Larger photos are scaled down. */
const MAX_PHOTO_SIZE = { width: 768, height: 576 }

/** Compresses a photo, so that it is usually smaller than 1 MB. Returns the original if it cannot be decoded. */
export async function compressRestaurantPhoto(photo: File, compress = compressImage) {
  // some gallery apps let users select files that are not pictures
  if (photo.type && !photo.type.startsWith('image/')) throw new TypeError(`No picture: ${photo.type}`)
  const quality = photo.size > 4 * BYTES_PER_MB ? 0.6 : photo.size > 2 * BYTES_PER_MB ? 0.7 : 0.8
  const compressed = await compress(photo, { ...MAX_PHOTO_SIZE, quality }).catch(() => photo)
  return compressed.size > BYTES_PER_MB
    ? compress(compressed, { ...MAX_PHOTO_SIZE, quality: 0.5 }).catch(() => compressed)
    : compressed
}

/**
 * Photos for a restaurant or review, uploaded by `sendAll`: a new restaurant or review must be created first, because
 * the upload needs its id.
 */
export const useRestaurantPhotos = (max: number) => useUploads({ max, prepare: file => compressRestaurantPhoto(file) })

/**
 * Throws unless the response has the code 200. The shared upload code also accepts 0, which is an error for these
 * photos.
 */
async function requireSuccess(upload: Promise<Envelope>) {
  const { code, msg, message } = await upload
  if (code !== 200) throw new RefusedError(msg || message)
}

/**
 * Returns the function that uploads photos of a restaurant: of a new one ("add_restaurant") or additional ones
 * ("append_image").
 */
export const createRestaurantPhotoUpload =
  (rid: Id, type: 'add_restaurant' | 'append_image'): SendPicture =>
  (file, options) =>
    requireSuccess(uploadRestaurantPhoto(rid, type, file, options))

/** Returns the function that uploads photos of a review, for `useSendWithPhotos`. */
export const createReviewPhotoUpload =
  (review: { rid: Id; id: Id }): SendPicture =>
  (file, options) =>
    requireSuccess(uploadReviewPhoto(review, file, options))
