import { uploadTradePicture } from '@/api/pictures'
import { t } from '@/locale/translator'
import { useUploads, type Uploads } from '@/utils/form/uploads'

type Fields = Parameters<typeof uploadTradePicture>[1]

/** Photos of a trade form, each uploaded as soon as it is selected. */
export const useTradePhotos = (max: number, fields: () => Fields | Promise<Fields>) =>
  useUploads({ max, send: async (file, options) => uploadTradePicture(file, await fields(), options) })

/** Returns an error message if photos are still being uploaded, or could not be. */
export function validateTradePhotos({ pictures, busy }: Uploads) {
  if (pictures.some(({ state }) => state === 'failed')) return t('supplierPub.photosFailed')
  return busy && t('supplierPub.photosUploading')
}

/** For fields with one photo each: returns its URL by field, or an empty text. */
export const getFirstPhotoUrls = (pictures: Record<string, Uploads>) => Object.fromEntries(Object.entries(pictures).map(([name, { urls }]) => [name, urls[0] ?? '']))
