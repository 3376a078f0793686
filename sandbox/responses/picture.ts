import { getPicture } from '../pictures'
import { refuse } from '../protocol'
import { allowGuests, type Feature } from '../world'

const picture: Feature = () => ({
  'POST qrcode/base64': allowGuests(async ({ body }) => {
    const [, kind = '', seed = ''] = /\/pictures\/(\w+)\/(.+)\.jpg$/.exec(String(body.url)) ?? []
    if (!seed) refuse('There is no such picture')
    return { code: `data:image/jpeg;base64,${(await getPicture(kind, decodeURIComponent(seed))).toString('base64')}` }
  }),
})

export default picture
