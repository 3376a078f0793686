import { config } from '@/config/app'
import { isNativeApp, getSystemInfo } from './system'
import { loadWechatPlugin } from './wechat'

/** The error of a sign-in service. Code -1 means that the user cancelled. */
export interface SignInError {
  code?: number
  /** The service's own message. */
  errMsg: string
  /**
   * A code such as "NETWORK_ERROR" if the app recognises the error, otherwise the same as `errMsg`. Empty if the user
   * cancelled, and in browsers.
   */
  message?: string
}

export interface AppleUser {
  openId: string
  email: string
  identityToken: string
  authorizationCode: string
  fullName: { givenName: string; familyName: string; nickname: string }
}

/** Services whose sign-in returns an access token. */
export type TokenService = 'google' | 'facebook'

/** Maps the services' different error messages to common codes. */
const ERROR_CODES = [
  [/network|offline|time-?d? ?out/i, 'NETWORK_ERROR'],
  [/no credentials available/i, 'SIGN_IN_REQUIRED'],
  [/play services|provider dependencies/i, 'API_NOT_AVAILABLE'],
] as const

const createSignInError = (fields: SignInError): Error & SignInError => Object.assign(new Error(), fields)

function toSignInError(error: unknown) {
  const { code, message: errMsg = '' } = (error ?? {}) as { code?: string; message?: string }
  if (code === 'USER_CANCELLED' || /cancel/i.test(errMsg)) return createSignInError({ code: -1, errMsg })
  return createSignInError({ errMsg, message: ERROR_CODES.find(([pattern]) => pattern.test(errMsg))?.[1] ?? errMsg })
}

/** Runs a sign-in function; browsers do not support these services. */
async function runOnPhone<T>(signIn: () => Promise<T>): Promise<T> {
  if (!isNativeApp) throw createSignInError({ errMsg: 'not supported in a browser' })
  try {
    return await signIn()
  } catch (error) {
    throw toSignInError(error)
  }
}

/**
 * Whether Google sign-in is configured. iPhones need their own client id: without it, Google's library crashes the app.
 */
export const isGoogleSignInConfigured = () =>
  config.GOOGLE_CLIENT_ID !== '' && (getSystemInfo().platform !== 'ios' || config.GOOGLE_IOS_CLIENT_ID !== '')

/** Returns the plugin in an object, because `await` would treat the plugin itself as a promise. */
async function loadSocialLogin() {
  const { SocialLogin } = await import('@capgo/capacitor-social-login')
  await SocialLogin.initialize({
    // without this option, the plugin does not return the authorization code that the server needs
    ...(getSystemInfo().platform === 'ios' && { apple: { useProperTokenExchange: true } }),
    ...(isGoogleSignInConfigured() && {
      google: {
        webClientId: config.GOOGLE_CLIENT_ID,
        iOSClientId: config.GOOGLE_IOS_CLIENT_ID,
        iOSServerClientId: config.GOOGLE_CLIENT_ID,
      },
    }),
    ...(config.FACEBOOK_APP_ID && {
      facebook: { appId: config.FACEBOOK_APP_ID, clientToken: config.FACEBOOK_CLIENT_TOKEN },
    }),
  })
  return { SocialLogin }
}

export const signInWithApple = () =>
  runOnPhone(async (): Promise<AppleUser> => {
    const { SocialLogin } = await loadSocialLogin()
    const { result } = await SocialLogin.login({ provider: 'apple', options: { scopes: ['email', 'name'] } })
    const { user, email, givenName, familyName } = result.profile
    return {
      openId: user || '',
      email: email || '',
      identityToken: result.idToken || '',
      authorizationCode: result.authorizationCode || '',
      fullName: { givenName: givenName || '', familyName: familyName || '', nickname: '' },
    }
  })

export const signOutOf = (provider: 'apple' | TokenService) =>
  runOnPhone(async () => {
    const { SocialLogin } = await loadSocialLogin()
    await SocialLogin.logout({ provider })
  })

async function requestToken(service: TokenService) {
  const { SocialLogin } = await loadSocialLogin()
  if (service === 'facebook') {
    const { result } = await SocialLogin.login({
      provider: 'facebook',
      options: { permissions: ['public_profile', 'email'] },
    })
    return { accessToken: result.accessToken?.token, openid: result.profile.userID }
  }
  const { result } = await SocialLogin.login({ provider: 'google', options: {} })
  return result.responseType === 'online'
    ? { accessToken: result.accessToken?.token, openid: result.profile.id ?? '' }
    : {}
}

/**
 * Returns an access token that the server can verify, and the service's id of the user. Throws if the service returns
 * no token.
 */
export const signInWithToken = (service: TokenService) =>
  runOnPhone(async () => {
    const { accessToken, openid = '' } = await requestToken(service)
    if (!accessToken) throw new Error(`No token from ${service}`)
    return { accessToken, openid }
  })

/** Returns an authorization code; WeChat provides no profile data. */
export const signInWithWechat = () =>
  runOnPhone(async () => {
    const { CapacitorWechat } = await loadWechatPlugin()
    return (await CapacitorWechat.auth({ scope: 'snsapi_userinfo' })).code
  })
