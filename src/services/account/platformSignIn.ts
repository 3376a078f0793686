import { appleLogin, facebookLogin, googleLogin, wechatLogin, type SignInResult } from '@/api/account'
import { config } from '@/config/app'
import { t, translator } from '@/locale/translator'
import {
  isGoogleSignInConfigured,
  signInWithApple,
  signInWithToken,
  signInWithWechat,
  signOutOf,
  type SignInError,
} from '@/platform/signIn'
import { getSystemInfo } from '@/platform/system'
import {
  checkAppleLoginSupport,
  getDeviceInfo,
  hasNativeRuntime,
  isGoogleAuthSupported,
} from '@/utils/storage/deviceUtils'
import { showLoadingWhile, showActionSheet, showError, showModal, showToast } from '@/utils/screen/dialogs'
import { getErrorMessage } from '@/utils/server/errors'
import type { Envelope } from '@/utils/server/backend'
import { completeSignIn } from './signIn'
import { storeSignInService } from './signOut'

/** A service with whose account users can sign in. */
export type SignInService = 'apple' | 'google' | 'wechat' | 'facebook'

/** Whether the settings for a service were given when the app was built. */
const isConfigured = {
  google: isGoogleSignInConfigured(),
  wechat: config.WECHAT_APP_ID !== '' && config.WECHAT_UNIVERSAL_LINK !== '',
}

/** Returns the sign-in services to offer, depending on the phone, the build and the app's language. */
export async function getSupportedServices(): Promise<SignInService[]> {
  const { platform, brand, osName } = await getDeviceInfo()
  const google =
    isConfigured.google && !translator.locale.startsWith('zh') && (await isGoogleAuthSupported(platform, brand, osName))
  const services: [SignInService, boolean][] = [
    ['apple', await checkAppleLoginSupport()],
    ['google', google],
    ['wechat', isConfigured.wechat && platform !== 'android'],
  ]
  return services.flatMap(([service, supported]) => (supported ? [service] : []))
}

let hasExplainedMissingGoogle = false

/**
 * Explains that the phone does not support Google sign-in, once after each start of the app. Does nothing if the button
 * is missing for another reason.
 */
export async function explainMissingGoogle(supported: readonly SignInService[]) {
  if (
    hasExplainedMissingGoogle ||
    !isConfigured.google ||
    !hasNativeRuntime() ||
    supported.includes('google') ||
    translator.locale.startsWith('zh')
  )
    return
  hasExplainedMissingGoogle = true
  await showModal({
    title: t('login.googleLoginSupport'),
    content: t('login.googleLoginNotSupported'),
    showCancel: false,
  })
}

async function getDeviceText() {
  const { platform, brand } = await getDeviceInfo()
  return platform + brand + getSystemInfo().model
}

const createTokenSignIn = (service: 'google' | 'facebook', login: typeof googleLogin) => async () => {
  const user = await signInWithToken(service)
  return () => getDeviceText().then(device_id => login({ ...user, device_id }))
}

/**
 * Each function signs in to the service on the phone, and returns a function that sends the credentials to the server.
 */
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

let attemptCount = 0
let isBusy = false
// WeChat may never report a result, so leaving the app or returning to it allows a new attempt, with any service
document.addEventListener('visibilitychange', () => (isBusy = false))

/**
 * Signs in and returns whether it succeeded. Ignores calls while another attempt is running. Shows errors itself.
 * @param openAlternative opens the sign-in by email or phone, which is offered if the phone does not support the
 * service or has no account for it.
 */
export async function signInWith(service: SignInService, openAlternative?: () => void): Promise<boolean> {
  if (isBusy) return false
  isBusy = true
  const attempt = ++attemptCount
  const isNewest = () => attempt === attemptCount
  const isSignedIn = await attemptSignIn(service, isNewest, openAlternative)
  if (isNewest()) isBusy = false
  return isSignedIn
}

async function attemptSignIn(
  service: SignInService,
  isNewest: () => boolean,
  openAlternative?: () => void,
): Promise<boolean> {
  let result: SignInResult | null
  try {
    const sendSignIn = await signInMethods[service]()
    if (!isNewest()) return false
    if (service !== 'wechat') storeSignInService(service)
    result = (await showLoadingWhile(sendSignIn(), t('login.loggingIn'))).data
  } catch (error) {
    return isNewest() && handleSignInError(service, error, isNewest, openAlternative)
  }
  try {
    await completeSignIn(result, service === 'wechat' ? service : undefined)
    return true
  } catch (error) {
    showError(error)
    return false
  }
}

async function handleSignInError(
  service: SignInService,
  error: unknown,
  isNewest: () => boolean,
  openAlternative?: () => void,
): Promise<boolean> {
  // Apple's authorization has expired: the user must authorize again
  if (service === 'apple' && getErrorMessage(error).includes('invalid_grant')) {
    const isRetryConfirmed = await showModal({
      title: t('login.loginFailed'),
      content: t('login.codeExpiredPrompt'),
      confirmText: t('login.appleLogin'),
    })
    if (!isRetryConfirmed) return false
    await signOutOf('apple').catch(error => console.warn('[Sign-in] Apple keeps the old permission:', error))
    return attemptSignIn('apple', isNewest)
  }
  const { code, message } = (error ?? {}) as Partial<SignInError>
  if (code === -1) {
    showToast(t('login.cancelled'))
    return false
  }
  await showModal({ title: t('login.loginFailed'), content: getSignInErrorMessage(service, error), showCancel: false })
  if (openAlternative && (message === 'API_NOT_AVAILABLE' || message === 'SIGN_IN_REQUIRED')) {
    const choices = [
      { text: t('login.emailLogin'), value: 'email' },
      { text: t('login.phoneLogin'), value: 'phone' },
    ]
    if (await showActionSheet(choices, t('login.chooseAlternative'))) openAlternative()
  }
  return false
}

/** Returns a readable message for a failed sign-in. */
export function getSignInErrorMessage(service: SignInService, error: unknown): string {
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
    if (message === 'API_NOT_AVAILABLE')
      return t(
        /huawei/i.test(brand) && /harmony/i.test(osName)
          ? 'login.huaweiDeviceNotSupportGoogle'
          : 'login.googlePlayServicesRequired',
      )
  }
  const defaultMessages = {
    apple: 'login.appleLoginFailed',
    google: 'login.googleLoginFailed',
    facebook: 'login.facebookLoginFailed',
    wechat: 'errors.unknown',
  } as const
  return t(defaultMessages[service])
}
