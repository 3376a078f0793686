import { throwPluginError } from './phone'

interface Services {
  apple?: { clientId?: string; useProperTokenExchange?: boolean }
  google?: { webClientId?: string; iOSClientId?: string }
}

/**
 * Apple's response. It contains the user's name only at the first sign-in, and an authorization code only with
 * `useProperTokenExchange`.
 */
const APPLE_RESPONSE = {
  idToken: 'signed by Apple',
  profile: { user: '001.abc', email: '', givenName: 'Sara', familyName: '' },
}
const GOOGLE_RESPONSE = {
  idToken: 'signed by Google',
  profile: { id: '117', email: 'sara@mail.example', name: 'Sara' },
  responseType: 'online',
}

/** The error of Google's sign-in if the user cancels it, by platform. */
export const cancelGoogleSignIn = {
  android: () => throwPluginError('Google Sign-In cancelled by user', 'USER_CANCELLED'),
  ios: () => throwPluginError('The user canceled the sign-in flow.', 'USER_CANCELLED'),
}

/**
 * Simulates the plugin for signing in with Apple and Google. `google` returns the token, or null if the user does not
 * consent to it on Android. `onCall` is called with each sign-in and sign-out.
 */
export function createSocialLoginPlugin(
  platform: 'ios' | 'android',
  google: () => string | null,
  onCall: (call: string) => void = () => {},
) {
  let services: Services = {}
  let isSignedInWithApple = false
  const logins: Record<string, () => object> = {
    apple: () => {
      if (!services.apple) throwPluginError('Apple Sign-In provider is disabled in capacitor.config')
      isSignedInWithApple = true
      return services.apple.useProperTokenExchange
        ? { ...APPLE_RESPONSE, accessToken: null, authorizationCode: 'once' }
        : { ...APPLE_RESPONSE, accessToken: { token: 'once' } }
    },
    google: () => {
      if (!(platform === 'ios' ? services.google?.iOSClientId : services.google?.webClientId))
        throwPluginError('Google Sign-In failed: Client ID is not set')
      const token = google()
      return { ...GOOGLE_RESPONSE, accessToken: token && { token } }
    },
  }
  return {
    initialize: (newServices: Services) => {
      if (newServices.apple && platform === 'android' && !newServices.apple.clientId)
        throwPluginError('apple.android.clientId is null or empty')
      if (platform === 'ios' && !newServices.apple && !newServices.google)
        throwPluginError('No provider was initialized')
      services = newServices
    },
    login: ({ provider }: { provider: string }) => {
      onCall(provider)
      return { provider, result: logins[provider]!() }
    },
    logout: ({ provider }: { provider: string }) => {
      onCall(`left ${provider}`)
      if (provider === 'apple' && !isSignedInWithApple) throwPluginError('Not logged in; Cannot logout')
    },
  }
}
