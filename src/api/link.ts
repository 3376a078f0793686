import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/** A link to shorten. */
export interface LinkRequest {
  originalUrl: string
  /** The user who shares the link. */
  userId: number | string
  /** A short description of the shared content. */
  description: string
}

/**
 * Creates a short URL for a page of the website. The short timeout is on purpose: callers can share the long URL
 * instead.
 */
export const linkCreate = (link: LinkRequest) =>
  backend.post('link/create', link, { schema: record({ shortUrl: text }), timeout: 3000, onLostResponse: 'repeatable' })
