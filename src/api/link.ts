import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export interface LinkRequest {
  originalUrl: string
  /** Who shares. */
  userId: number | string
  /** A few words on what is shared. */
  description: string
}

/** A short address for a long one of the web site, which does as well for whoever would have to wait. */
export const linkCreate = (link: LinkRequest) => backend.post('link/create', link, { read: record({ shortUrl: text }), timeout: 3000, onLostResponse: 'repeatable' })
