import { compressImage } from '@/utils/form/compressImage'

/** Large enough for small print to stay legible. */
const MAX_SIZE = { width: 2400, height: 2400, quality: 0.85 }

/** Compresses a photo for the upload. Returns the original if it cannot be decoded: the server may support its format. */
export const compressScanPhoto = (photo: File) => compressImage(photo, MAX_SIZE).catch(() => photo)
