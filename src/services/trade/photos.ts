import { uploadTradePicture } from '@/api/pictures'
import { t } from '@/locale/translator'
import { useUploads, type Uploads } from '@/utils/form/uploads'
import { RefusedError } from '@/utils/server/errors'
import { checkLogin } from '@/utils/server/session'
import { addColon } from '@/utils/text/words'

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
export const getFirstPhotoUrls = (pictures: Record<string, Uploads>) =>
  Object.fromEntries(Object.entries(pictures).map(([name, { urls }]) => [name, urls[0] ?? '']))

/**
 * For rejected uploads: puts the name of the document in front of the server's message, because the step that shows the
 * document is closed.
 */
export const addDocumentName = (name: string) => (error: unknown) => {
  throw error instanceof RefusedError && checkLogin() ? new RefusedError(`${addColon(name)} ${error.message}`) : error
}
