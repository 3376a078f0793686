import { config } from '@/config/app'
import { isPhone, getSystemInfo } from './system'
import { wechat } from './wechat'

/** How a sign-in service of the phone fails. The code -1 tells that the user changed their mind. */
export interface SignInError {
  code?: number
  errMsg: string
  message?: string
}

export interface AppleUser {
  openId: string
  email: string
  identityToken: string
  authorizationCode: string
  fullName: { givenName: string; familyName: string; nickname: string }
}

export type TokenService = 'google' | 'facebook'

/** Each service has words of its own for the same trouble. */
const TROUBLES = [
  [/network|offline|time-?d? ?out/i, 'NETWORK_ERROR'],
  [/no credentials available/i, 'SIGN_IN_REQUIRED'],
  [/play services|provider dependencies/i, 'API_NOT_AVAILABLE'],
] as const

const failed = (fields: SignInError): Error & SignInError => Object.assign(new Error(), fields)

function asFailure(error: unknown) {
  const { code, message: errMsg = '' } = (error ?? {}) as { code?: string; message?: string }
  if (code === 'USER_CANCELLED' || /cancel/i.test(errMsg)) return failed({ code: -1, errMsg })
  return failed({ errMsg, message: TROUBLES.find(([words]) => words.test(errMsg))?.[1] ?? errMsg })
}

/** Browsers have none of these services. */
async function onPhone<T>(run: () => Promise<T>): Promise<T> {
  if (!isPhone) throw failed({ errMsg: 'not supported in a browser' })
  try {
    return await run()
  } catch (error) {
    throw asFailure(error)
  }
}

/** Whether Google knows this build. An iPhone's app has a name of its own there; asked without one, Google ends the app. */
export const isGoogleSignInConfigured = () => config.GOOGLE_CLIENT_ID !== '' && (getSystemInfo().platform !== 'ios' || config.GOOGLE_IOS_CLIENT_ID !== '')

/** In a record, since a plugin by itself would pass for a promise. */
async function socialLogin() {
  const { SocialLogin } = await import('@capgo/capacitor-social-login')
  await SocialLogin.initialize({
    // without this wish the plugin keeps the code that the server is to be shown
    ...(getSystemInfo().platform === 'ios' && { apple: { useProperTokenExchange: true } }),
    ...(isGoogleSignInConfigured() && {
      google: { webClientId: config.GOOGLE_CLIENT_ID, iOSClientId: config.GOOGLE_IOS_CLIENT_ID, iOSServerClientId: config.GOOGLE_CLIENT_ID },
    }),
    ...(config.FACEBOOK_APP_ID && { facebook: { appId: config.FACEBOOK_APP_ID, clientToken: config.FACEBOOK_CLIENT_TOKEN } }),
  })
  return { SocialLogin }
}

export const signInWithApple = () =>
  onPhone(async (): Promise<AppleUser> => {
    const { SocialLogin } = await socialLogin()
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
  onPhone(async () => {
    const { SocialLogin } = await socialLogin()
    await SocialLogin.logout({ provider })
  })

async function askForToken(service: TokenService) {
  const { SocialLogin } = await socialLogin()
  if (service === 'facebook') {
    const { result } = await SocialLogin.login({ provider: 'facebook', options: { permissions: ['public_profile', 'email'] } })
    return { accessToken: result.accessToken?.token, openid: result.profile.userID }
  }
  const { result } = await SocialLogin.login({ provider: 'google', options: {} })
  return result.responseType === 'online' ? { accessToken: result.accessToken?.token, openid: result.profile.id ?? '' } : {}
}

/** A token that the server can ask the service about, and the service's name for the user. Some users agree to be named and to nothing else. */
export const signInWithToken = (service: TokenService) =>
  onPhone(async () => {
    const { accessToken, openid = '' } = await askForToken(service)
    if (!accessToken) throw new Error(`No token from ${service}`)
    return { accessToken, openid }
  })

/** WeChat hands out a code and nothing of the user's profile. */
export const signInWithWechat = () =>
  onPhone(async () => {
    const { CapacitorWechat } = await wechat()
    return (await CapacitorWechat.auth({ scope: 'snsapi_userinfo' })).code
  })
