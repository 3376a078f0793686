import { uploadPicture } from '@/api/pictures'
import { t } from '@/locale/translator'
import { useUploads, type Uploads } from '@/utils/form/uploads'

type Fields = Parameters<typeof uploadPicture>[1]

/** The photos of what is published: each goes up as soon as it is chosen. */
export const useTradePhotos = (max: number, fields: () => Fields | Promise<Fields>) =>
  useUploads({ max, send: async (file, options) => uploadPicture(file, await fields(), options) })

/** Why the form has to wait for its photos; nothing when all are there. */
export function validatePhotos({ pictures, busy }: Uploads) {
  if (pictures.some(({ state }) => state === 'failed')) return t('supplierPub.photosFailed')
  return busy && t('supplierPub.photosUploading')
}

/** The address of the one picture for each purpose; empty where there is none. */
export const getPhotoUrls = (pictures: Record<string, Uploads>) => Object.fromEntries(Object.entries(pictures).map(([name, { urls }]) => [name, urls[0] ?? '']))
