import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { hashPassword } from '@/utils/form/password'
import { id, or, record, text, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { mayHaveArrived, NoResponseError, RefusedError } from '@/utils/server/errors'
import { confirmed } from './user'

/** The result of a successful sign-in or registration. */
const signInResult = record({ token: text, uid: id })
export type SignInResult = Read<typeof signInResult>

const open = { noAuth: true }
/** Options of requests that sign the user in. */
export const signIn = { ...open, read: or(signInResult, null) }
/** Options of requests that return a password salt. */
const salt = { ...open, read: or(text, null) }

/** Returns the salt for hashing the account's password. */
export const preCheckAccount = (account: { phoneCode: string; account: string }) => backend.post('login/precheck', account, { ...salt, onLostResponse: 'readOnly' })

export const loginH5 = (login: { account: string; password: string; spread: string; phoneCode?: string }) =>
  backend.post('login', login, { ...signIn, onLostResponse: 'repeatable' })

export const smsLogin = (phoneCode: string, phone: string, captchaCode: string) =>
  backend.post('login/sms/send', { phoneCode, phone, captchaCode }, { ...open, onLostResponse: 'repeatable' })

export const loginMobile = (login: { phoneCode: string; phone: string; captcha: string; spread_spid: string }) =>
  backend.post('login/mobile', login, { ...signIn, onLostResponse: 'unknown' })

export const emailLoginSend = (email: string, captchaCode: string) =>
  backend.post('email/login/send', { email, captchaCode }, { ...open, onLostResponse: 'repeatable' }, config.HEADERPARAMS)

export const loginEmailCode = (login: { email: string; captcha: string; spread_spid: string }) => backend.post('login/email/code', login, { ...signIn, onLostResponse: 'unknown' })

export interface AppleLogin {
  openId: string
  email: string
  identityToken: string
  authorizationCode: string
  fullName: { givenName?: string; familyName?: string; nickname?: string }
}

export interface TokenLogin {
  accessToken: string
  openid: string
  device_id: string
}

export const appleLogin = (login: AppleLogin) => backend.post('apple/login', login, { ...signIn, onLostResponse: 'repeatable' })
export const googleLogin = (login: TokenLogin) => backend.post('google/login', login, { ...signIn, onLostResponse: 'repeatable' })
export const facebookLogin = (login: TokenLogin) => backend.post('facebook/login', login, { ...signIn, onLostResponse: 'repeatable' })
export const wechatLogin = (login: { code: string; loginScene: 'app' }) => backend.post('wechat/login', login, { ...signIn, acceptedCode: '0', onLostResponse: 'repeatable' })

export const sendSmsRegisterCode = ({ value, phoneCode, phone, captchaCode }: { value: string; phoneCode: string; phone: string; captchaCode: string }) =>
  backend.post('register/sms/send', { type: 'PHONE', scene: 'REGISTER', value, phoneCode, phone, captchaCode }, { ...open, onLostResponse: 'repeatable' })

export const sendEmailRegisterCode = (form: { value: string; type: 'EMAIL'; scene: 'REGISTER'; email: string; captchaCode: string }) =>
  backend.post('register/email/send', form, { ...open, onLostResponse: 'repeatable' })

/** Returns the salt for a new account's password, or null if the server uses none. */
export const preCheckRegister = (account: { account: string; phoneCode?: string }) => backend.post('register/precheck', account, { ...salt, onLostResponse: 'readOnly' })

interface Registration {
  code: string
  password: string
  /** The salt of the password hash; empty if the password is sent unhashed. */
  salt: string
  inviteCode: string
}

/** Checks whether the account was created by signing in to it. */
const findNewAccount =
  (account: string, { password, salt }: Registration, phoneCode?: string) =>
  () =>
  async () => {
    try {
      const { data: known } = await preCheckAccount({ phoneCode: phoneCode ?? '', account })
      if (!known || (salt && known !== salt)) return undefined
      return await loginH5({ account, password: salt ? password : hashPassword(password, known), spread: '', phoneCode })
    } catch (failure) {
      if (failure instanceof RefusedError) return undefined
      throw failure
    }
  }

export function registerByPhone(registration: Registration & { phoneCode: string; phone: string }) {
  const { phoneCode, phone, code, password, inviteCode } = registration
  return backend.post(
    'register/mobile',
    { phoneCode, phoneNumber: phone, code, password, inviteCode },
    { ...signIn, onLostResponse: findNewAccount(phone, registration, phoneCode) },
  )
}

export function registerByEmail(registration: Registration & { email: string; nickname: string }) {
  const { email, code, password, nickname, inviteCode } = registration
  return backend.post('register/email', { email, code, password, nickname, inviteCode }, { ...signIn, onLostResponse: findNewAccount(email, registration) })
}

/** Returns a message from the server to show to the user, or an empty text. */
export const bindUserInviteCode = (inviteCode: string) => backend.post('user/invite/bind', { inviteCode }, { read: or(text, ''), onLostResponse: 'unknown' })

/** Sends a verification code to a phone. For the signed-in user's own phone, returns the salt for the new password. */
export const registerVerify = (target: { phoneCode?: string; phone: string; key?: string; code?: string }) =>
  backend.post('register/verify', target, { ...salt, onLostResponse: 'repeatable' })

/** Detects a password change by the account's new salt. */
export const findNewSalt = (account: { phoneCode: string; account: string }, sent?: string) => async () => {
  const { data: before } = await preCheckAccount(account)
  return async () => {
    const { data: now } = await preCheckAccount(account)
    return Boolean(now) && now !== before && now === (sent ?? now) && confirmed
  }
}

/** An unchanged salt does not prove that the password is unchanged, so the error message says that either one may be valid. */
export const explainUnconfirmedPassword = <T>(change: Promise<T>) =>
  change.catch((failure: unknown): never => {
    throw mayHaveArrived(failure) ? new NoResponseError(t('changePassword.mayBeValid'), { cause: failure }) : failure
  })

export const phoneRegisterReset = (change: { phoneCode: string; account: string; captcha: string; password: string; salt: string }) =>
  explainUnconfirmedPassword(backend.post('user/password', change, { onLostResponse: findNewSalt({ phoneCode: change.phoneCode, account: change.account }, change.salt) }))
