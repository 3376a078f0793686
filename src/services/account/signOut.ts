import { nextTick } from 'vue'
import { signOutOf } from '@/platform/signIn'
import { useAppStore } from '@/store/app'
import { storage } from '@/utils/storage/cache'
import { forgetUser } from '@/utils/storage/personal'

type KeepingService = Parameters<typeof signOutOf>[0]

const used = () => storage.getItem('signInServices') || []

export const serviceUsed = (service: KeepingService) => storage.setItem('signInServices', [...new Set([...used(), service])])

/**
 * The user leaves this phone with all that was theirs, and its sign-in services too: the next one to sign in is asked
 * who they are. Nobody waits for them.
 */
export function signOut() {
  for (const service of used()) signOutOf(service).catch(failure => console.warn('[Sign-out]', service, failure))
  storage.removeItem('signInServices')
  useAppStore().LOGOUT()
  // the pages that close now put away what was typed
  void nextTick(forgetUser)
}
