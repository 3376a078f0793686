import { t } from '@/locale/translator'
import { or, record, text } from '@/utils/server/read'
import { requestFile, type UploadOptions } from '@/utils/server/upload'

/** Keeps a picture for a form of the trade; it fails when no address comes back. `module` tells what it is for. */
export async function uploadPicture(file: File, fields: { module: string } & Record<string, string | number>, options: Pick<UploadOptions, 'onProgress' | 'signal'> = {}) {
  const place = or(record({}, { url: text }), {})
  const { data, ...reply } = await requestFile.uploadFile('file/upload/image', file, fields, { ...options, read: place })
  const url = place(reply)?.url || data.url
  if (!url) throw t('commons.uploadFailed')
  return url
}
