import type { PageConfig } from './pageConfig'

export default {
  '/pages/travel/post-detail/index': { parent: '/pages/travel/index', linkQuery: ['id', 'focus'] },
  '/pages/travel/chat/index': { signIn: true, query: ['query', 'autoSend', 'groupId'] },
  '/pages/travel/chat-history/index': { signIn: true, titleBar: 'white', title: 'travel.chatHistory' },
  '/pages/travel/itinerary-detail/index': {
    signIn: true,
    titleBar: 'white',
    title: 'planner.itinerary',
    linkQuery: ['id'],
  },
} as const satisfies Record<string, PageConfig>
