import { serviceList } from '@/api/user'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { openPage } from '@/utils/pageStack'

/** Opens the conversation with the first support agent; without one, with the support's own account. */
export async function openSupportChat() {
  const reply = await serviceList().catch(failure => console.warn('[Support] No list of agents:', failure))
  const agent = reply?.data?.[0]
  openPage('/pages/message/chat', {
    userId: agent?.uid ?? config.SUPPORT_UID,
    name: agent?.nickname || t('settings.user_feedback'),
    avatar: agent?.avatar || '/static/logo.png',
    source: 'USER_FEEDBACK',
    autoMessage: '',
  })
}
