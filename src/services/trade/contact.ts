import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** Whether a publisher can be contacted: users cannot write to themselves. */
export const canContact = (userId?: Id): userId is Id => userId !== undefined && String(userId) !== String(useAppStore().uid)

/** Opens the chat with a trader. */
export const contactTrader = (userId: Id, name = '', avatar = '') => openPage('/pages/message/chat', { userId, name, avatar, source: 'TRADE' })
