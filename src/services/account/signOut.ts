import { nextTick } from 'vue'
import { signOutOf } from '@/platform/signIn'
import { useAppStore } from '@/store/app'
import { storage } from '@/utils/storage/cache'
import { clearUserData } from '@/utils/storage/personal'

type ServiceWithSignOut = Parameters<typeof signOutOf>[0]

const getSignInServices = () => storage.getItem('signInServices') || []

/** Remembers that the user has signed in with this service, so that `signOut` signs them out of it too. */
export const storeSignInService = (service: ServiceWithSignOut) =>
  storage.setItem('signInServices', [...new Set([...getSignInServices(), service])])

/**
 * Signs the user out of the app and of the sign-in services on the phone, so that the next user can choose an account.
 * The user's unsent input stays stored for their next sign-in.
 */
export function signOut() {
  for (const service of getSignInServices())
    signOutOf(service).catch(error => console.warn('[Sign-out]', service, error))
  storage.removeItem('signInServices')
  useAppStore().LOGOUT()
  // after the pages have closed; two settings and the photographed packages stay until another user signs in
  void nextTick(() => clearUserData(['USER_CURRENCY', 'shippingCountry', 'processing_scan_tasks']))
}
