import { serviceList, type SupportAgent } from '@/api/user'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { showLoadingWhile } from '@/utils/screen/dialogs'
import { SignInRequiredError } from '@/utils/server/errors'
import { checkLogin } from '@/utils/server/session'
import { openPage, getTopPage } from '@/utils/screen/pageStack'
import { SUPPORT_CONTACT_ID } from './support'

/** How long to wait for the list of agents before opening the chat. */
const FIND_AGENT_TIMEOUT_MS = 3000

/** Opens the chat with an agent or, without one, with the general support account (`SUPPORT_UID`). */
export const openAgentChat = (agent?: SupportAgent) =>
  openPage('/pages/message/chat', {
    userId: agent?.uid ?? (config.SUPPORT_UID || SUPPORT_CONTACT_ID),
    name: agent?.nickname || t('settings.user_feedback'),
    avatar: agent?.avatar || '/static/logo.png',
    source: 'USER_FEEDBACK',
  })

/** Opens the chat with the first support agent, or with the general support account if there is none. */
export async function openSupportChat() {
  const previousPage = getTopPage()
  let agent: SupportAgent | undefined
  try {
    agent = (await showLoadingWhile(serviceList(AbortSignal.timeout(FIND_AGENT_TIMEOUT_MS)))).data?.[0]
  } catch (error) {
    // the sign-in page has already been opened
    if (error instanceof SignInRequiredError) return
    console.warn('[Support] No list of agents:', error)
  }
  // the user may have opened another page meanwhile
  if (getTopPage() === previousPage) openAgentChat(agent)
}

/** Opens the support chat, or the support web page for users who are not signed in. */
export const openSupport = async () => (checkLogin() ? openSupportChat() : openPage('/pages/users/kefu/index'))
