import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** Whether the signed-in user can write to this user: not to themselves. */
export const canContactUser = (userId?: Id): userId is Id => userId !== undefined && String(userId) !== String(useAppStore().uid)

/** Opens the chat with a buyer or supplier. */
export const openTraderChat = (userId: Id, name = '', avatar = '') => openPage('/pages/message/chat', { userId, name, avatar, source: 'TRADE' })
