import { t } from '@/locale/translator'
import { withDefault, record, text } from '@/utils/server/read'
import { backend, type UploadOptions } from '@/utils/server/backend'
import { RefusedError } from '@/utils/server/errors'

type UploadProgressOptions = Pick<UploadOptions, 'onProgress' | 'signal'>

/** Uploads a picture of a trade form and returns its URL. `module` tells the server what the picture is for. */
export async function uploadTradePicture(
  file: File,
  fields: { module: string } & Record<string, string | number>,
  options: UploadProgressOptions = {},
) {
  const uploadResultSchema = withDefault(record({}, { url: text }), {})
  const { data, ...envelope } = await backend.uploadLocalized('file/upload/image', file, fields, {
    ...options,
    schema: uploadResultSchema,
    onLostResponse: 'repeatable',
  })
  const url = uploadResultSchema(envelope)?.url || data.url
  if (!url) throw new RefusedError(t('commons.uploadFailed'))
  return url
}

/** Returns a function that uploads a picture and returns its URL. */
const createImageUpload =
  (fields: Record<string, string | number>, fileField?: string) =>
  async (picture: File, options: UploadProgressOptions) => {
    const { data } = await backend.uploadFile('user/upload/image', picture, fields, {
      ...options,
      fileField,
      schema: record({ url: text }),
      onLostResponse: 'repeatable',
    })
    return data.url
  }

/** Where to upload a picture. `model` and `pid` tell the server what the picture is for. */
export interface ImageUploadTarget {
  url: 'user/upload/image' | 'upload/image'
  /** Name of the form field that contains the file. */
  name: string
  model: string
  pid: number
}

/** Uploads any picture that the user has selected. The app uses it for the profile picture. */
export const uploadSelectedImage = ({ url, name, ...fields }: ImageUploadTarget, picture: File) =>
  backend.uploadFile(url, picture, fields, {
    schema: record({ url: text }),
    fileField: name,
    onLostResponse: 'repeatable',
  })

/** Uploads a screenshot for feedback. */
export const uploadScreenshot = createImageUpload({ model: 'user', pid: 1 }, 'multipart')
/** Uploads a photo for a review or a refund request. */
export const uploadOrderPhoto = createImageUpload({ model: 'product', pid: 1 }, 'multipart')
/** Uploads a picture of the QR code with which the user receives money. */
export const uploadPaymentCode = createImageUpload({ model: 'user', pid: 1 }, 'multipart')

/** Returns a picture of any website as base64. Without this, a canvas that contains it could not be exported. */
export const imageBase64 = (url: string, signal?: AbortSignal) =>
  backend.post(
    'qrcode/base64',
    { url },
    { schema: record({ code: text }), noAuth: true, signal, onLostResponse: 'readOnly' },
  )
