/*
 * Answers with a picture as a JPEG data URL: kind and seed are cut from the posted URL, and a URL
 * without them is refused.
 */
import { takePhoto } from '../pictures'
import { refuse } from '../protocol'
import { open, type Feature } from '../world'

const picture: Feature = () => ({
  'POST qrcode/base64': open(async ({ body }) => {
    const [, kind = '', seed = ''] = /\/pictures\/(\w+)\/(.+)\.jpg$/.exec(String(body.url)) ?? []
    if (!seed) refuse('There is no such picture')
    return { code: `data:image/jpeg;base64,${(await takePhoto(kind, decodeURIComponent(seed))).toString('base64')}` }
  }),
})

export default picture
