import { config } from '@/config/app'
import { id, or, record, text, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

/** What a successful sign-in or registration brings. */
const signInResult = record({ token: text, uid: id })
export type SignInResult = Read<typeof signInResult>

const open = { noAuth: true }
/** Calls that end in a sign-in. */
export const signIn = { ...open, read: or(signInResult, null) }
/** Calls that answer with a salt. */
const salt = { ...open, read: or(text, null) }

/** The salt that the account's password is hashed with. */
export const preCheckAccount = (account: { phoneCode: string; account: string }) => request.post('login/precheck', account, salt)

export const loginH5 = (login: { account: string; password: string; spread: string; phoneCode?: string }) => request.post('login', login, signIn)

export const smsLogin = (phoneCode: string, phone: string, captchaCode: string) => request.post('login/sms/send', { phoneCode, phone, captchaCode }, open)

export const loginMobile = (login: { phoneCode: string; phone: string; captcha: string; spread_spid: string }) => request.post('login/mobile', login, signIn)

export const emailLoginSend = (email: string, captchaCode: string) => request.post('email/login/send', { email, captchaCode }, open, config.HEADERPARAMS)

export const loginEmailCode = (login: { email: string; captcha: string; spread_spid: string }) => request.post('login/email/code', login, signIn)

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

export const appleLogin = (login: AppleLogin) => request.post('apple/login', login, signIn)
export const googleLogin = (login: TokenLogin) => request.post('google/login', login, signIn)
export const facebookLogin = (login: TokenLogin) => request.post('facebook/login', login, signIn)
export const wechatLogin = (login: { code: string; loginScene: 'app' }) => request.post('wechat/login', login, { ...signIn, accepts: '0' })

export const sendSmsRegisterCode = ({ value, phoneCode, phone, captchaCode }: { value: string; phoneCode: string; phone: string; captchaCode: string }) =>
  request.post('register/sms/send', { type: 'PHONE', scene: 'REGISTER', value, phoneCode, phone, captchaCode }, open)

export const sendEmailRegisterCode = (form: { value: string; type: 'EMAIL'; scene: 'REGISTER'; email: string; captchaCode: string }) =>
  request.post('register/email/send', form, open)

/** The salt for a new account's password; perhaps none. */
export const preCheckRegister = (account: { account: string; phoneCode?: string }) => request.post('register/precheck', account, salt)

interface Registration {
  code: string
  password: string
  inviteCode: string
}

export const registerByPhone = ({ phoneCode, phone, code, password, inviteCode }: Registration & { phoneCode: string; phone: string }) =>
  request.post('register/mobile', { phoneCode, phoneNumber: phone, code, password, inviteCode }, signIn)

export const registerByEmail = ({ email, code, password, nickname, inviteCode }: Registration & { email: string; nickname: string }) =>
  request.post('register/email', { email, code, password, nickname, inviteCode }, signIn)

/** The server may have a word for whoever used the code. */
export const bindUserInviteCode = (inviteCode: string) => request.post('user/invite/bind', { inviteCode }, { read: or(text, '') })

/** Sends a code to a phone. For a signed-in user's own phone the answer is the salt of the new password. */
export const registerVerify = (target: { phoneCode?: string; phone: string; key?: string; code?: string }) => request.post('register/verify', target, salt)

export const phoneRegisterReset = (change: { phoneCode: string; account: string; captcha: string; password: string; salt: string }) => request.post('user/password', change)
