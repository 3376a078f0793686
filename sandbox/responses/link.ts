/*
 * Makes short links without storing them: the name is cut from a hash of the address, so the same
 * address gives the same link.
 */
import { createHash } from 'node:crypto'
import { refuse, type Call } from '../protocol'
import type { Feature } from '../world'

const link: Feature = () => ({
  'POST link/create': ({ body: { originalUrl } }: Call) => {
    // This must come first, because new URL below throws on text that is no address.
    if (!URL.canParse(originalUrl)) refuse('This is not a link')
    const name = createHash('sha256').update(originalUrl).digest('base64url').slice(0, 7)
    return { shortUrl: `${new URL(originalUrl).origin}/s/${name}` }
  },
})

export default link
