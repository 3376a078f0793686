import { shallowRef } from 'vue'
import type { Id } from '@/utils/server/read'
import { Cache } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'

/** The user id to which `sendToSupport` sends messages. Replies come from the ids of individual agents. */
export const SUPPORT_CONTACT_ID = '0'

const supportAgentIds = shallowRef(Cache.get('supportAgents') ?? [])
clearOnUserChange(() => (supportAgentIds.value = []))

/**
 * Returns the id under which the chat with a person is stored: the person's own, but the same one for all support
 * agents.
 */
export const getContactId = (userId?: Id) =>
  supportAgentIds.value.includes(String(userId)) ? SUPPORT_CONTACT_ID : String(userId)

/** Stores that this user is a support agent. */
export function storeSupportAgent(userId: string) {
  supportAgentIds.value = [...supportAgentIds.value, userId]
  Cache.set('supportAgents', supportAgentIds.value)
}
