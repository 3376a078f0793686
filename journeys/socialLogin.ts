import { fail } from './phone'

interface Services {
  apple?: { clientId?: string; useProperTokenExchange?: boolean }
  google?: { webClientId?: string; iOSClientId?: string }
}

/** Whom Apple names: the name comes at the first sign-in alone, and the code only with the wish for a proper exchange. */
const APPLE = { idToken: 'signed by Apple', profile: { user: '001.abc', email: '', givenName: 'Sara', familyName: '' } }
const GOOGLE = { idToken: 'signed by Google', profile: { id: '117', email: 'sara@mail.example', name: 'Sara' }, responseType: 'online' }

/** What Google answers to somebody who changed their mind. */
export const leavesGoogle = { android: () => fail('Google Sign-In cancelled by user', 'USER_CANCELLED'), ios: () => fail('The user canceled the sign-in flow.', 'USER_CANCELLED') }

/** The plugin of Apple's and Google's sign-in. `google` gives the token; on Android there may be none, when the user does not agree to one. */
export function socialLoginPlugin(platform: 'ios' | 'android', google: () => string | null, heard: (call: string) => void = () => {}) {
  let known: Services = {}
  let isWithApple = false
  const logins: Record<string, () => object> = {
    apple: () => {
      if (!known.apple) fail('Apple Sign-In provider is disabled in capacitor.config')
      isWithApple = true
      return known.apple.useProperTokenExchange ? { ...APPLE, accessToken: null, authorizationCode: 'once' } : { ...APPLE, accessToken: { token: 'once' } }
    },
    google: () => {
      if (!(platform === 'ios' ? known.google?.iOSClientId : known.google?.webClientId)) fail('Google Sign-In failed: Client ID is not set')
      const token = google()
      return { ...GOOGLE, accessToken: token && { token } }
    },
  }
  return {
    initialize: (services: Services) => {
      if (services.apple && platform === 'android' && !services.apple.clientId) fail('apple.android.clientId is null or empty')
      if (platform === 'ios' && !services.apple && !services.google) fail('No provider was initialized')
      known = services
    },
    login: ({ provider }: { provider: string }) => {
      heard(provider)
      return { provider, result: logins[provider]!() }
    },
    logout: ({ provider }: { provider: string }) => {
      heard(`left ${provider}`)
      if (provider === 'apple' && !isWithApple) fail('Not logged in; Cannot logout')
    },
  }
}
