import { nextTick } from 'vue'
import { signOutOf } from '@/platform/signIn'
import { useAppStore } from '@/store/app'
import { storage } from '@/utils/storage/cache'
import { clearUserData } from '@/utils/storage/personal'

type KeepingService = Parameters<typeof signOutOf>[0]

const used = () => storage.getItem('signInServices') || []

export const storeSignInService = (service: KeepingService) => storage.setItem('signInServices', [...new Set([...used(), service])])

/**
 * Signs the user out here and in the phone's sign-in services, so that the next one to sign in is asked who they are.
 * What the user has typed stays on the phone for them, hidden. Nobody waits for the services.
 */
export function signOut() {
  for (const service of used()) signOutOf(service).catch(failure => console.warn('[Sign-out]', service, failure))
  storage.removeItem('signInServices')
  useAppStore().LOGOUT()
  // once the pages have closed
  void nextTick(clearUserData)
}
