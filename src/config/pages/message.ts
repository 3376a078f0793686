import type { PageConfig } from './pageConfig'

export default {
  '/pages/message/list': { signIn: true, tab: true, titleBar: 'white', title: 'index.message' },
  '/pages/users/kefu/index': { titleBar: 'green', title: 'commons.customService' },
  '/pages/customer_list/index': { signIn: true, title: 'commons.customService' },
  '/pages/customer_list/chat': { title: 'commons.customService' },
  '/pages/message/chat': {
    signIn: true,
    linkQuery: ['userId'],
    query: ['sessionId', 'name', 'avatar', 'source', 'autoMessage'],
  },
} as const satisfies Record<string, PageConfig>
