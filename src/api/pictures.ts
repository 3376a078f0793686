import { t } from '@/locale/translator'
import { or, record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'
import { requestFile, type UploadOptions } from '@/utils/server/upload'

type Progress = Pick<UploadOptions, 'onProgress' | 'signal'>

/** Keeps a picture for a form of the trade; it fails when no address comes back. `module` tells what it is for. */
export async function uploadPicture(file: File, fields: { module: string } & Record<string, string | number>, options: Progress = {}) {
  const place = or(record({}, { url: text }), {})
  const { data, ...reply } = await requestFile.uploadFile('file/upload/image', file, fields, { ...options, read: place })
  const url = place(reply)?.url || data.url
  if (!url) throw t('commons.uploadFailed')
  return url
}

/** Keeps a picture of the signed-in user's own matters; gives its address. */
const uploadAs = (fields: Record<string, string | number>, fileField?: string) => async (picture: File, options: Progress) => {
  const { data } = await request.uploadFile('user/upload/image', picture, fields, { ...options, fileField, read: record({ url: text }) })
  return data.url
}

/** For feedback. */
export const uploadScreenshot = uploadAs({})
/** It belongs to a review, or proves why something is given back. */
export const uploadGoodsPhoto = uploadAs({ model: 'product', pid: 1 }, 'multipart')
/** The code by which the user is paid. */
export const uploadPaymentCode = uploadAs({ model: 'user', pid: 1 }, 'multipart')

/** A picture of any server as base64 text, to be drawn upon: a browser locks canvases that hold foreign ones. */
export const imageBase64 = (url: string, signal?: AbortSignal) => request.post('qrcode/base64', { url }, { read: record({ code: text }), noAuth: true, signal })
