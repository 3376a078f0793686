import { uploadPicture } from '@/api/pictures'
import { t } from '@/locale/translator'
import { useUploads, type Uploads } from '@/utils/form/uploads'

type Fields = Parameters<typeof uploadPicture>[1]

/** Photos for a publication. Each is uploaded as soon as it is selected. */
export const useTradePhotos = (max: number, fields: () => Fields | Promise<Fields>) =>
  useUploads({ max, send: async (file, options) => uploadPicture(file, await fields(), options) })

/** Returns a message if photos are still uploading or have failed. */
export function validatePhotos({ pictures, busy }: Uploads) {
  if (pictures.some(({ state }) => state === 'failed')) return t('supplierPub.photosFailed')
  return busy && t('supplierPub.photosUploading')
}

/** Returns the URL of the first picture for each key, or an empty string. */
export const getPhotoUrls = (pictures: Record<string, Uploads>) => Object.fromEntries(Object.entries(pictures).map(([name, { urls }]) => [name, urls[0] ?? '']))
