import { serviceList, type SupportAgent } from '@/api/user'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { coverWhile } from '@/utils/screen/dialogs'
import { SignInRequiredError } from '@/utils/server/failure'
import { checkLogin } from '@/utils/server/session'
import { openPage, topPage } from '@/utils/screen/pageStack'

/** Milliseconds for which a conversation waits for its agent. */
const PATIENCE = 3000

/** Without an agent it is the support's own account that answers. */
export const openAgentChat = (agent?: SupportAgent) =>
  openPage('/pages/message/chat', {
    userId: agent?.uid ?? config.SUPPORT_UID,
    name: agent?.nickname || t('settings.user_feedback'),
    avatar: agent?.avatar || '/static/logo.png',
    source: 'USER_FEEDBACK',
  })

/** Opens the conversation with the first support agent; without one, with the support's own account. */
export async function openSupportChat() {
  const from = topPage()
  let agent: SupportAgent | undefined
  try {
    agent = (await coverWhile(serviceList(AbortSignal.timeout(PATIENCE)))).data?.[0]
  } catch (failure) {
    // the sign-in screen is open by now
    if (failure instanceof SignInRequiredError) return
    console.warn('[Support] No list of agents:', failure)
  }
  // whoever has gone on meanwhile is not called back
  if (topPage() === from) openAgentChat(agent)
}

/** For everybody: who is not signed in, or cannot sign in, gets the customer service's web page. */
export const reachSupport = async () => (checkLogin() ? openSupportChat() : openPage('/pages/users/kefu/index'))
