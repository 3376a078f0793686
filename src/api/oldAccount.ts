import { record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'
import { signIn } from './account'

/** Calls of the older account screens, which know phones by their number alone. */
const open = { noAuth: true }

interface PhoneCode {
  phone: string
  captcha: string
}

/** Signs in with a phone, its code and the key that led to the screen. */
export const getUserPhone = (login: PhoneCode & { key: string }) => request.post('login/phone', login, signIn)

/** Gives a signed-in user without a phone their first. */
export const iosBinding = (phone: PhoneCode) => request.post('user/phone/bind', phone)

export const bindingVerify = (current: PhoneCode) => request.post('user/phone/verify', current)
export const bindingPhone = (next: PhoneCode) => request.post('user/phone/change', next)

/** The key that a code request shows for its picture code. */
export const getCodeApi = () => request.get('verify/code/key', undefined, { ...open, read: record({ key: text }) })

export const registerReset = (reset: { account: string; captcha: string; password: string; code?: string }) => request.post('register/reset', reset, open)
