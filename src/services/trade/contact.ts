import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** Whether there is somebody to write to: what the user published has no chat. */
export const canContact = (userId?: Id): userId is Id => userId !== undefined && String(userId) !== String(useAppStore().uid)

/** Opens the chat with somebody of the market. */
export const contactTrader = (userId: Id, name = '', avatar = '') => openPage('/pages/message/chat', { userId, name, avatar, source: 'TRADE' })
