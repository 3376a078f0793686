import { shallowRef } from 'vue'
import type { Id } from '@/utils/server/read'
import { Cache } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'

/** What is written to this person reaches the support, which answers under the ids of its agents. */
export const SUPPORT_CONTACT_ID = '0'

const agents = shallowRef(Cache.get('supportAgents') ?? [])
clearOnUserChange(() => (agents.value = []))

/** Under whom the phone keeps what the user and somebody write to each other: the support and its agents are one. */
export const getContactId = (userId?: Id) => (agents.value.includes(String(userId)) ? SUPPORT_CONTACT_ID : String(userId))

export function storeSupportAgent(userId: string) {
  agents.value = [...agents.value, userId]
  Cache.set('supportAgents', agents.value)
}
