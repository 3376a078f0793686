import { imageBase64 } from '@/api/pictures'
import { toPictureUrl } from '@/utils/text/pictureUrl'

export const POSTER_BACKGROUND = '/static/images/posterbackgd.png'

/** Loads a picture through the server as a data URL, because cross-origin pictures would taint the canvas. */
export async function fetchImageDataUrl(picture: string | undefined, signal?: AbortSignal) {
  const { data } = await imageBase64(toPictureUrl(picture), signal)
  return data.code.startsWith('data:') ? data.code : `data:image/jpeg;base64,${data.code}`
}
