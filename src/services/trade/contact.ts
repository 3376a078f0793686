import { useAppStore } from '@/store/app'
import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** Whether to offer a chat with this user: not if their id is unknown, or if they are the signed-in user. */
export const canContactUser = (userId?: Id): userId is Id =>
  userId !== undefined && String(userId) !== String(useAppStore().uid)

/** Opens the chat with a buyer, a supplier or an influencer. */
export const openTraderChat = (userId: Id, name = '', avatar = '') =>
  openPage('/pages/message/chat', { userId, name, avatar, source: 'TRADE' })
