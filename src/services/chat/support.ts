import { shallowRef } from 'vue'
import type { Id } from '@/utils/server/read'
import { Cache } from '@/utils/storage/cache'
import { clearOnUserChange } from '@/utils/storage/personal'

/** Messages to this user id reach support. Replies have the ids of individual agents. */
export const SUPPORT_CONTACT_ID = '0'

const agents = shallowRef(Cache.get('supportAgents') ?? [])
clearOnUserChange(() => (agents.value = []))

/** Returns the id under which messages with a person are stored. Support agents share one id. */
export const getContactId = (userId?: Id) => (agents.value.includes(String(userId)) ? SUPPORT_CONTACT_ID : String(userId))

export function storeSupportAgent(userId: string) {
  agents.value = [...agents.value, userId]
  Cache.set('supportAgents', agents.value)
}
