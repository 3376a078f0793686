import { appleLogin, facebookLogin, googleLogin, wechatLogin, type SignInResult } from '@/api/account'
import { config } from '@/config/app'
import { t, translator } from '@/locale/translator'
import { isGoogleSignInConfigured, signInWithApple, signInWithToken, signInWithWechat, signOutOf, type SignInError } from '@/platform/signIn'
import { getSystemInfo } from '@/platform/system'
import { checkAppleLoginSupport, getDeviceInfo, hasNativeRuntime, isGoogleAuthSupported } from '@/utils/storage/deviceUtils'
import { showLoadingWhile, showActionSheet, showError, showModal, showToast } from '@/utils/screen/dialogs'
import { getErrorMessage } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'
import { completeSignIn } from './signIn'
import { storeSignInService } from './signOut'

export type SignInService = 'apple' | 'google' | 'wechat' | 'facebook'

/** Whether this build contains the configuration of a service. */
const isSetUp = { google: isGoogleSignInConfigured(), wechat: config.WECHAT_APP_ID !== '' && config.WECHAT_UNIVERSAL_LINK !== '' }

/** Returns the sign-in services to offer, depending on the phone, the build and the app's language. */
export async function getSupportedServices(): Promise<SignInService[]> {
  const { platform, brand, osName } = await getDeviceInfo()
  const google = isSetUp.google && !translator.locale.startsWith('zh') && (await isGoogleAuthSupported(platform, brand, osName))
  const services: [SignInService, boolean][] = [
    ['apple', await checkAppleLoginSupport()],
    ['google', google],
    ['wechat', isSetUp.wechat && platform !== 'android'],
  ]
  return services.flatMap(([service, supported]) => (supported ? [service] : []))
}

let hasExplainedMissingGoogle = false

/** Explains, once per app start, why there is no Google button. */
export async function explainMissingGoogle(supported: readonly SignInService[]) {
  if (hasExplainedMissingGoogle || !isSetUp.google || !hasNativeRuntime() || supported.includes('google') || translator.locale.startsWith('zh')) return
  hasExplainedMissingGoogle = true
  await showModal({ title: t('login.googleLoginSupport'), content: t('login.googleLoginNotSupported'), showCancel: false })
}

async function getDeviceText() {
  const { platform, brand } = await getDeviceInfo()
  return platform + brand + getSystemInfo().model
}

const createTokenSignIn = (service: 'google' | 'facebook', login: typeof googleLogin) => async () => {
  const user = await signInWithToken(service)
  return () => getDeviceText().then(device_id => login({ ...user, device_id }))
}

/** Each function signs in to the service on the phone, and returns a function that sends the credentials to the server. */
const signInMethods: Record<SignInService, () => Promise<() => Promise<Envelope<SignInResult | null>>>> = {
  apple: async () => {
    const user = await signInWithApple()
    return () => appleLogin(user)
  },
  google: createTokenSignIn('google', googleLogin),
  facebook: createTokenSignIn('facebook', facebookLogin),
  wechat: async () => {
    const code = await signInWithWechat()
    return () => wechatLogin({ code, loginScene: 'app' })
  },
}

let attempts = 0
let isBusy = false
// WeChat may return no result when the user comes back; allow another attempt
document.addEventListener('visibilitychange', () => (isBusy = false))

/**
 * Signs in and returns whether it succeeded. Ignores calls while another attempt is running. Shows errors itself.
 * @param otherWay opens another sign-in method; offered if the phone does not support the service.
 */
export async function signInWith(service: SignInService, otherWay?: () => void): Promise<boolean> {
  if (isBusy) return false
  isBusy = true
  const attempt = ++attempts
  const isNewest = () => attempt === attempts
  const isSignedIn = await attemptSignIn(service, isNewest, otherWay)
  if (isNewest()) isBusy = false
  return isSignedIn
}

async function attemptSignIn(service: SignInService, isNewest: () => boolean, otherWay?: () => void): Promise<boolean> {
  let result: SignInResult | null
  try {
    const sendSignIn = await signInMethods[service]()
    if (!isNewest()) return false
    if (service !== 'wechat') storeSignInService(service)
    result = (await showLoadingWhile(sendSignIn(), t('login.loggingIn'))).data
  } catch (error) {
    return isNewest() && handleSignInError(service, error, isNewest, otherWay)
  }
  try {
    await completeSignIn(result, service === 'wechat' ? service : undefined)
    return true
  } catch (error) {
    showError(error)
    return false
  }
}

async function handleSignInError(service: SignInService, error: unknown, isNewest: () => boolean, otherWay?: () => void): Promise<boolean> {
  // Apple's authorization has expired: the user must authorize again
  if (service === 'apple' && getErrorMessage(error).includes('invalid_grant')) {
    const isRetryConfirmed = await showModal({ title: t('login.loginFailed'), content: t('login.codeExpiredPrompt'), confirmText: t('login.appleLogin') })
    if (!isRetryConfirmed) return false
    await signOutOf('apple').catch(error => console.warn('[Sign-in] Apple keeps the old permission:', error))
    return attemptSignIn('apple', isNewest)
  }
  const { code, message } = (error ?? {}) as Partial<SignInError>
  if (code === -1) {
    showToast(t('login.cancelled'))
    return false
  }
  await showModal({ title: t('login.loginFailed'), content: failureReason(service, error), showCancel: false })
  if (otherWay && (message === 'API_NOT_AVAILABLE' || message === 'SIGN_IN_REQUIRED')) {
    const choices = [
      { text: t('login.emailLogin'), value: 'email' },
      { text: t('login.phoneLogin'), value: 'phone' },
    ]
    if (await showActionSheet(choices, t('login.chooseAlternative'))) otherWay()
  }
  return false
}

/** Returns a readable message for a failed sign-in. */
export function failureReason(service: SignInService, error: unknown): string {
  const { errMsg, message } = (error ?? {}) as Partial<SignInError>
  // not an error of the sign-in service: use the message of the server or the HTTP client
  if (errMsg === undefined) return getErrorMessage(error)
  if (message === 'NETWORK_ERROR') return t('login.networkErrorPleaseCheck')
  if (service === 'wechat') {
    if (errMsg.includes('not installed')) return t('login.wechatNotInstalled')
    if (errMsg.includes('not support')) return t('login.wechatNotSupported')
  }
  if (service === 'google') {
    const { brand, osName } = getSystemInfo()
    if (message === 'SIGN_IN_REQUIRED') return t('login.googleSignInRequired')
    if (message === 'API_NOT_AVAILABLE') return t(/huawei/i.test(brand) && /harmony/i.test(osName) ? 'login.huaweiDeviceNotSupportGoogle' : 'login.googlePlayServicesRequired')
  }
  const other = { apple: 'login.appleLoginFailed', google: 'login.googleLoginFailed', facebook: 'login.facebookLoginFailed', wechat: 'errors.unknown' } as const
  return t(other[service])
}
