import { t } from '@/locale/translator'
import { or, record, text } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'

type Progress = Pick<UploadOptions, 'onProgress' | 'signal' | 'retryKey'>

/** Keeps a picture for a form of the trade; it fails when no address comes back. `module` tells what it is for. */
export async function uploadPicture(file: File, fields: { module: string } & Record<string, string | number>, options: Progress = {}) {
  const place = or(record({}, { url: text }), {})
  const { data, ...reply } = await backend.uploadLocalized('file/upload/image', file, fields, { ...options, read: place, onLostResponse: 'repeatable' })
  const url = place(reply)?.url || data.url
  if (!url) throw new RefusedError(t('commons.uploadFailed'))
  return url
}

/** Keeps a picture of the signed-in user's own matters; gives its address. */
const uploadAs = (fields: Record<string, string | number>, fileField?: string) => async (picture: File, options: Progress) => {
  const { data } = await backend.uploadFile('user/upload/image', picture, fields, { ...options, fileField, read: record({ url: text }), onLostResponse: 'repeatable' })
  return data.url
}

export interface ImageUploadTarget {
  url: 'user/upload/image' | 'upload/image'
  /** The form part that carries the file. */
  name: string
  model: string
  pid: number
}

export const uploadUserImage = ({ url, name, ...fields }: ImageUploadTarget, picture: File) =>
  backend.uploadFile(url, picture, fields, { read: record({ url: text }), fileField: name, onLostResponse: 'repeatable' })

/** For feedback. */
export const uploadScreenshot = uploadAs({ model: 'user', pid: 1 }, 'multipart')
/** It belongs to a review, or proves why something is given back. */
export const uploadGoodsPhoto = uploadAs({ model: 'product', pid: 1 }, 'multipart')
/** The code by which the user is paid. */
export const uploadPaymentCode = uploadAs({ model: 'user', pid: 1 }, 'multipart')

/** A picture of any server as base64 text, to be drawn upon: a browser locks canvases that hold foreign ones. */
export const imageBase64 = (url: string, signal?: AbortSignal) =>
  backend.post('qrcode/base64', { url }, { read: record({ code: text }), noAuth: true, signal, onLostResponse: 'readOnly' })
