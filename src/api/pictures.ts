import { t } from '@/locale/translator'
import { or, record, text } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'

type Progress = Pick<UploadOptions, 'onProgress' | 'signal' | 'retryKey'>

/** Uploads a picture for a trade form and throws if the server returns no URL. `module` is the purpose of the picture. */
export async function uploadPicture(file: File, fields: { module: string } & Record<string, string | number>, options: Progress = {}) {
  const place = or(record({}, { url: text }), {})
  const { data, ...reply } = await backend.uploadLocalized('file/upload/image', file, fields, { ...options, read: place, onLostResponse: 'repeatable' })
  const url = place(reply)?.url || data.url
  if (!url) throw new RefusedError(t('commons.uploadFailed'))
  return url
}

/** Uploads a picture for the signed-in user and returns its URL. */
const uploadAs = (fields: Record<string, string | number>, fileField?: string) => async (picture: File, options: Progress) => {
  const { data } = await backend.uploadFile('user/upload/image', picture, fields, { ...options, fileField, read: record({ url: text }), onLostResponse: 'repeatable' })
  return data.url
}

export interface ImageUploadTarget {
  url: 'user/upload/image' | 'upload/image'
  /** Name of the form field that contains the file. */
  name: string
  model: string
  pid: number
}

export const uploadUserImage = ({ url, name, ...fields }: ImageUploadTarget, picture: File) =>
  backend.uploadFile(url, picture, fields, { read: record({ url: text }), fileField: name, onLostResponse: 'repeatable' })

/** Uploads a screenshot for feedback. */
export const uploadScreenshot = uploadAs({ model: 'user', pid: 1 }, 'multipart')
/** Uploads a photo for a review or a refund request. */
export const uploadGoodsPhoto = uploadAs({ model: 'product', pid: 1 }, 'multipart')
/** Uploads the payment code with which the user receives payouts. */
export const uploadPaymentCode = uploadAs({ model: 'user', pid: 1 }, 'multipart')

/** Returns a picture from any server as base64, because a canvas with cross-origin pictures cannot be exported. */
export const imageBase64 = (url: string, signal?: AbortSignal) =>
  backend.post('qrcode/base64', { url }, { read: record({ code: text }), noAuth: true, signal, onLostResponse: 'readOnly' })
