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

/** Whether this build of the app is known to a service. */
const isSetUp = { google: isGoogleSignInConfigured(), wechat: config.WECHAT_APP_ID !== '' && config.WECHAT_UNIVERSAL_LINK !== '' }

/** The services that this phone can use; none when it does not describe itself. */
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

let saidNoGoogle = false

/** Said once: a user who sees no Google button on a phone may look for it. */
export async function explainMissingGoogle(supported: readonly SignInService[]) {
  if (saidNoGoogle || !isSetUp.google || !hasNativeRuntime() || supported.includes('google') || translator.locale.startsWith('zh')) return
  saidNoGoogle = true
  await showModal({ title: t('login.googleLoginSupport'), content: t('login.googleLoginNotSupported'), showCancel: false })
}

async function deviceText() {
  const { platform, brand } = await getDeviceInfo()
  return platform + brand + getSystemInfo().model
}

const withToken = (service: 'google' | 'facebook', login: typeof googleLogin) => async () => {
  const user = await signInWithToken(service)
  return () => deviceText().then(device_id => login({ ...user, device_id }))
}

/** First the phone's own service names the user; then the server is shown what it handed out. */
const roads: Record<SignInService, () => Promise<() => Promise<Envelope<SignInResult | null>>>> = {
  apple: async () => {
    const user = await signInWithApple()
    return () => appleLogin(user)
  },
  google: withToken('google', googleLogin),
  facebook: withToken('facebook', facebookLogin),
  wechat: async () => {
    const code = await signInWithWechat()
    return () => wechatLogin({ code, loginScene: 'app' })
  },
}

let attempts = 0
let isBusy = false
// somebody may come back from WeChat without an answer, and try again
document.addEventListener('visibilitychange', () => (isBusy = false))

/**
 * True once the user is signed in; a second tap meanwhile starts nothing. Whatever goes wrong is told here, once;
 * `otherWay` is offered where the phone cannot do it.
 */
export async function signInWith(service: SignInService, otherWay?: () => void): Promise<boolean> {
  if (isBusy) return false
  isBusy = true
  const attempt = ++attempts
  const isNewest = () => attempt === attempts
  const isIn = await enter(service, isNewest, otherWay)
  if (isNewest()) isBusy = false
  return isIn
}

async function enter(service: SignInService, isNewest: () => boolean, otherWay?: () => void): Promise<boolean> {
  let result: SignInResult | null
  try {
    const askServer = await roads[service]()
    if (!isNewest()) return false
    if (service !== 'wechat') storeSignInService(service)
    result = (await showLoadingWhile(askServer(), t('login.loggingIn'))).data
  } catch (failure) {
    return isNewest() && tell(service, failure, isNewest, otherWay)
  }
  try {
    await completeSignIn(result, service === 'wechat' ? service : undefined)
    return true
  } catch (failure) {
    showError(failure)
    return false
  }
}

async function tell(service: SignInService, failure: unknown, isNewest: () => boolean, otherWay?: () => void): Promise<boolean> {
  // Apple's permission lasts a while; it has to be given anew
  if (service === 'apple' && getErrorMessage(failure).includes('invalid_grant')) {
    const again = await showModal({ title: t('login.loginFailed'), content: t('login.codeExpiredPrompt'), confirmText: t('login.appleLogin') })
    if (!again) return false
    await signOutOf('apple').catch(error => console.warn('[Sign-in] Apple keeps the old permission:', error))
    return enter('apple', isNewest)
  }
  const { code, message } = (failure ?? {}) as Partial<SignInError>
  if (code === -1) {
    showToast(t('login.cancelled'))
    return false
  }
  await showModal({ title: t('login.loginFailed'), content: failureReason(service, failure), showCancel: false })
  if (otherWay && (message === 'API_NOT_AVAILABLE' || message === 'SIGN_IN_REQUIRED')) {
    const choices = [
      { text: t('login.emailLogin'), value: 'email' },
      { text: t('login.phoneLogin'), value: 'phone' },
    ]
    if (await showActionSheet(choices, t('login.chooseAlternative'))) otherWay()
  }
  return false
}

/** Why a sign-in failed, in words that help. */
export function failureReason(service: SignInService, failure: unknown): string {
  const { errMsg, message } = (failure ?? {}) as Partial<SignInError>
  // the server's own words, or the client's about the way there
  if (errMsg === undefined) return getErrorMessage(failure)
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
