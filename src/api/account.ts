import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { hashPassword } from '@/utils/form/password'
import { id, withDefault, record, text, type Infer } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { mayHaveArrived, NoResponseError, RefusedError } from '@/utils/server/errors'
import { CONFIRMED_RESPONSE } from './user'

/** The result of a successful sign-in or registration. */
const signInResultSchema = record({ token: text, uid: id })
export type SignInResult = Infer<typeof signInResultSchema>

const NO_AUTH = { noAuth: true }
/** Request options for signing in, also by registering. */
export const signInOptions = { ...NO_AUTH, schema: withDefault(signInResultSchema, null) }
/** Request options for loading a password salt. */
const saltOptions = { ...NO_AUTH, schema: withDefault(text, null) }

/** Returns the salt for hashing the account's password. */
export const preCheckAccount = (account: { phoneCode: string; account: string }) =>
  backend.post('login/precheck', account, { ...saltOptions, onLostResponse: 'readOnly' })

/**
 * Signs in with an email address or a phone number, and the hashed password. `spread` is the id of the user whose link
 * was opened.
 */
export const loginH5 = (login: { account: string; password: string; spread: string; phoneCode?: string }) =>
  backend.post('login', login, { ...signInOptions, onLostResponse: 'repeatable' })

/** Sends a sign-in code to a phone. */
export const smsLogin = (phoneCode: string, phone: string, captchaCode: string) =>
  backend.post('login/sms/send', { phoneCode, phone, captchaCode }, { ...NO_AUTH, onLostResponse: 'repeatable' })

/** Signs in with a phone number and the code sent to it. `spread_spid` is the id of the user whose link was opened. */
export const loginMobile = (login: { phoneCode: string; phone: string; captcha: string; spread_spid: string }) =>
  backend.post('login/mobile', login, { ...signInOptions, onLostResponse: 'unknown' })

/** Sends a sign-in code to an email address. */
export const emailLoginSend = (email: string, captchaCode: string) =>
  backend.post(
    'email/login/send',
    { email, captchaCode },
    { ...NO_AUTH, onLostResponse: 'repeatable' },
    config.HEADERPARAMS,
  )

/**
 * Signs in with an email address and the code sent to it. `spread_spid` is the id of the user whose link was opened.
 */
export const loginEmailCode = (login: { email: string; captcha: string; spread_spid: string }) =>
  backend.post('login/email/code', login, { ...signInOptions, onLostResponse: 'unknown' })

/** What Apple returns when the user signs in with it. */
export interface AppleCredentials {
  openId: string
  email: string
  identityToken: string
  authorizationCode: string
  fullName: { givenName?: string; familyName?: string; nickname?: string }
}

/** What Google or Facebook return when the user signs in with them. */
export interface TokenCredentials {
  accessToken: string
  openid: string
  /** The phone's platform, brand and model in one text. */
  device_id: string
}

export const appleLogin = (login: AppleCredentials) =>
  backend.post('apple/login', login, { ...signInOptions, onLostResponse: 'repeatable' })
export const googleLogin = (login: TokenCredentials) =>
  backend.post('google/login', login, { ...signInOptions, onLostResponse: 'repeatable' })
export const facebookLogin = (login: TokenCredentials) =>
  backend.post('facebook/login', login, { ...signInOptions, onLostResponse: 'repeatable' })
export const wechatLogin = (login: { code: string; loginScene: 'app' }) =>
  backend.post('wechat/login', login, { ...signInOptions, acceptedCode: '0', onLostResponse: 'repeatable' })

/** Sends the code for registering with a phone number. `value` is the calling code and the number, joined. */
export const sendSmsRegisterCode = ({
  value,
  phoneCode,
  phone,
  captchaCode,
}: {
  value: string
  phoneCode: string
  phone: string
  captchaCode: string
}) =>
  backend.post(
    'register/sms/send',
    { type: 'PHONE', scene: 'REGISTER', value, phoneCode, phone, captchaCode },
    { ...NO_AUTH, onLostResponse: 'repeatable' },
  )

/** Sends the code for registering with an email address. `value` is the same address as `email`. */
export const sendEmailRegisterCode = (form: {
  value: string
  type: 'EMAIL'
  scene: 'REGISTER'
  email: string
  captchaCode: string
}) => backend.post('register/email/send', form, { ...NO_AUTH, onLostResponse: 'repeatable' })

/** Returns the salt for a new account's password, or null if the server uses none. */
export const preCheckRegister = (account: { account: string; phoneCode?: string }) =>
  backend.post('register/precheck', account, { ...saltOptions, onLostResponse: 'readOnly' })

interface Registration {
  code: string
  password: string
  /** The salt of the password hash; empty if the password is sent unhashed. */
  salt: string
  inviteCode: string
}

/** For a registration whose response was lost: signs in to the new account, which fails if it was not created. */
const findNewAccount =
  (account: string, { password, salt }: Registration, phoneCode?: string) =>
  () =>
  async () => {
    try {
      const { data: currentSalt } = await preCheckAccount({ phoneCode: phoneCode ?? '', account })
      if (!currentSalt || (salt && currentSalt !== salt)) return undefined
      return await loginH5({
        account,
        password: salt ? password : hashPassword(password, currentSalt),
        spread: '',
        phoneCode,
      })
    } catch (error) {
      if (error instanceof RefusedError) return undefined
      throw error
    }
  }

export function registerByPhone(registration: Registration & { phoneCode: string; phone: string }) {
  const { phoneCode, phone, code, password, inviteCode } = registration
  return backend.post(
    'register/mobile',
    { phoneCode, phoneNumber: phone, code, password, inviteCode },
    { ...signInOptions, onLostResponse: findNewAccount(phone, registration, phoneCode) },
  )
}

export function registerByEmail(registration: Registration & { email: string; nickname: string }) {
  const { email, code, password, nickname, inviteCode } = registration
  return backend.post(
    'register/email',
    { email, code, password, nickname, inviteCode },
    { ...signInOptions, onLostResponse: findNewAccount(email, registration) },
  )
}

/** Registers who invited the user. Returns a message to show, or an empty text. */
export const bindUserInviteCode = (inviteCode: string) =>
  backend.post('user/invite/bind', { inviteCode }, { schema: withDefault(text, ''), onLostResponse: 'repeatable' })

/**
 * Sends a verification code to a phone, to sign in or to change a password or phone number. For the signed-in user's
 * own phone, returns the salt for the new password. `key` comes from `getCodeApi`, and `code` is always empty: only
 * password recovery sends them.
 */
export const registerVerify = (target: { phoneCode?: string; phone: string; key?: string; code?: string }) =>
  backend.post('register/verify', target, { ...saltOptions, onLostResponse: 'repeatable' })

/**
 * For a password change whose response was lost: the change has arrived if the account's salt has changed, to `newSalt`
 * if that is given.
 */
export const findPasswordChange = (account: { phoneCode: string; account: string }, newSalt?: string) => async () => {
  const { data: previousSalt } = await preCheckAccount(account)
  return async () => {
    const { data: currentSalt } = await preCheckAccount(account)
    return (
      Boolean(currentSalt) &&
      currentSalt !== previousSalt &&
      currentSalt === (newSalt ?? currentSalt) &&
      CONFIRMED_RESPONSE
    )
  }
}

/**
 * If the response to a password change is lost for good, throws an error with the message that either the old or the
 * new password is valid.
 */
export const explainUnconfirmedPassword = <T>(change: Promise<T>) =>
  change.catch((error: unknown): never => {
    throw mayHaveArrived(error) ? new NoResponseError(t('changePassword.mayBeValid'), { cause: error }) : error
  })

/** Sets a new password, confirmed by a code sent to the phone. */
export const phoneRegisterReset = (change: {
  phoneCode: string
  account: string
  captcha: string
  password: string
  salt: string
}) =>
  explainUnconfirmedPassword(
    backend.post('user/password', change, {
      onLostResponse: findPasswordChange({ phoneCode: change.phoneCode, account: change.account }, change.salt),
    }),
  )
