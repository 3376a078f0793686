import { imageBase64 } from '@/api/pictures'
import { toPictureUrl } from '@/utils/text/pictureUrl'

export const POSTER_BACKGROUND = '/static/images/posterbackgd.png'

/**
 * Returns a picture as a data URL, loaded by our server, because a canvas with a picture from another website cannot be
 * exported.
 */
export async function fetchImageDataUrl(picture: string | undefined, signal?: AbortSignal) {
  const { data } = await imageBase64(toPictureUrl(picture), signal)
  return data.code.startsWith('data:') ? data.code : `data:image/jpeg;base64,${data.code}`
}
