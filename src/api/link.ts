import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export interface LinkRequest {
  originalUrl: string
  /** The user who shares the link. */
  userId: number | string
  /** A short description of the shared content. */
  description: string
}

/** Returns a short URL for a long one of the website. Callers can use the long URL if this takes too long. */
export const linkCreate = (link: LinkRequest) => backend.post('link/create', link, { read: record({ shortUrl: text }), timeout: 3000, onLostResponse: 'repeatable' })
