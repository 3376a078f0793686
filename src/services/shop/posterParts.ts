import { imageBase64 } from '@/api/pictures'
import { pictureAddress } from '@/utils/text/pictures'

export const POSTER_GROUND = '/static/images/posterbackgd.png'

/** A picture's data, by way of the server: that of another one would lock the canvas. */
export async function pictureData(picture: string | undefined, signal?: AbortSignal) {
  const { data } = await imageBase64(pictureAddress(picture), signal)
  return data.code.startsWith('data:') ? data.code : `data:image/jpeg;base64,${data.code}`
}
