import { config } from '@/config/app'
import { request } from '@/utils/server/request'

/** What a successful sign-in or registration brings. */
export interface SignInResult {
  token: string
  uid: number
}

const open = { noAuth: true }

/** The salt that the account's password is hashed with. */
export const preCheckAccount = (account: { phoneCode: string; account: string }) => request.post<string>('login/precheck', account, open)

export const loginH5 = (login: { account: string; password: string; spread: string; phoneCode?: string }) => request.post<SignInResult>('login', login, open)

export const smsLogin = (phoneCode: string, phone: string, captchaCode: string) => request.post('login/sms/send', { phoneCode, phone, captchaCode }, open)

export const loginMobile = (login: { phoneCode: string; phone: string; captcha: string; spread_spid: string }) =>
  request.post<SignInResult>('login/mobile', login, open)

export const emailLoginSend = (email: string, captchaCode: string) => request.post('email/login/send', { email, captchaCode }, open, config.HEADERPARAMS)

export const loginEmailCode = (login: { email: string; captcha: string; spread_spid: string }) => request.post<SignInResult>('login/email/code', login, open)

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

export const appleLogin = (login: AppleLogin) => request.post<SignInResult>('apple/login', login, open)
export const googleLogin = (login: TokenLogin) => request.post<SignInResult>('google/login', login, open)
export const facebookLogin = (login: TokenLogin) => request.post<SignInResult>('facebook/login', login, open)
export const wechatLogin = (login: { code: string; loginScene: 'app' }) => request.post<SignInResult>('wechat/login', login, open)

export const sendSmsRegisterCode = ({ value, phoneCode, phone, captchaCode }: { value: string; phoneCode: string; phone: string; captchaCode: string }) =>
  request.post('register/sms/send', { type: 'PHONE', scene: 'REGISTER', value, phoneCode, phone, captchaCode }, open)

export const sendEmailRegisterCode = (form: { value: string; type: 'EMAIL'; scene: 'REGISTER'; email: string; captchaCode: string }) =>
  request.post('register/email/send', form, open)

/** The salt for a new account's password; perhaps none. */
export const preCheckRegister = (account: { account: string; phoneCode?: string }) => request.post<string | null>('register/precheck', account, open)

interface Registration {
  code: string
  password: string
  inviteCode: string
}

export const registerByPhone = ({ phoneCode, phone, code, password, inviteCode }: Registration & { phoneCode: string; phone: string }) =>
  request.post<SignInResult>('register/mobile', { phoneCode, phoneNumber: phone, code, password, inviteCode }, open)

export const registerByEmail = ({ email, code, password, nickname, inviteCode }: Registration & { email: string; nickname: string }) =>
  request.post<SignInResult>('register/email', { email, code, password, nickname, inviteCode }, open)

export const bindUserInviteCode = (inviteCode: string) => request.post('user/invite/bind', { inviteCode })

/** Sends a code to a phone. For a signed-in user's own phone the answer is the salt of the new password. */
export const registerVerify = (target: { phoneCode?: string; phone: string; key?: string; code?: string }) =>
  request.post<string | null>('register/verify', target, open)

export const phoneRegisterReset = (change: { phoneCode: string; account: string; captcha: string; password: string; salt: string }) =>
  request.post('user/password', change)
