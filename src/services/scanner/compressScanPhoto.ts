import { compressImage } from '@/utils/form/compressImage'

/** Small print stays readable. */
const SIZE = { width: 2400, height: 2400, quality: 0.85 }

/** A photo as it is sent to be read. One that cannot be opened here goes as it is: the server may know its form. */
export const compressScanPhoto = (photo: File) => compressImage(photo, SIZE).catch(() => photo)
