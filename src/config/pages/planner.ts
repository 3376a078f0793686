import type { PageRecord } from './record'

export default {
  '/pages/travel/post-detail/index': {},
  '/pages/travel/chat/index': {},
  '/pages/travel/chat-history/index': {},
  '/pages/travel/itinerary-detail/index': {},
} as const satisfies Record<string, PageRecord>
