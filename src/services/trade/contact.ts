import { openPage } from '@/utils/screen/pageStack'
import type { Id } from '@/utils/server/read'

/** Opens the chat with somebody of the market. */
export const contactTrader = (userId: Id, name = '', avatar = '') => openPage('/pages/message/chat', { userId, name, avatar, source: 'TRADE' })
