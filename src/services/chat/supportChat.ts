import { serviceList, type SupportAgent } from '@/api/user'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { showLoadingWhile } from '@/utils/screen/dialogs'
import { SignInRequiredError } from '@/utils/server/errors'
import { checkLogin } from '@/utils/server/session'
import { openPage, getTopPage } from '@/utils/screen/pageStack'

/** Milliseconds for which a conversation waits for its agent. */
const FIND_AGENT_TIMEOUT_MS = 3000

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
  const from = getTopPage()
  let agent: SupportAgent | undefined
  try {
    agent = (await showLoadingWhile(serviceList(AbortSignal.timeout(FIND_AGENT_TIMEOUT_MS)))).data?.[0]
  } catch (failure) {
    // the sign-in screen is open by now
    if (failure instanceof SignInRequiredError) return
    console.warn('[Support] No list of agents:', failure)
  }
  // whoever has gone on meanwhile is not called back
  if (getTopPage() === from) openAgentChat(agent)
}

/** For everybody: who is not signed in, or cannot sign in, gets the customer service's web page. */
export const openSupport = async () => (checkLogin() ? openSupportChat() : openPage('/pages/users/kefu/index'))
