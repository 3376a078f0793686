import { compressImage } from '@/utils/form/compressImage'

/** In pixels. Large enough to read the small print on a package. */
const COMPRESSION_OPTIONS = { width: 2400, height: 2400, quality: 0.85 }

/**
 * Compresses the photo of a package. Returns the original if the phone cannot decode it, because the server may support
 * its format.
 */
export const compressScanPhoto = (photo: File) => compressImage(photo, COMPRESSION_OPTIONS).catch(() => photo)
