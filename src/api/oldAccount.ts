import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewSalt, explainUnconfirmedPassword, signIn } from './account'
import { findInUserRecord } from './user'

/** Calls of the older account screens, which know phones by their number alone. */
const open = { noAuth: true }

interface PhoneCode {
  phone: string
  captcha: string
}

const findPhone = ({ phone }: PhoneCode) => findInUserRecord(user => user.phone === phone)

/** Signs in with a phone, its code and the key that led to the screen. */
export const getUserPhone = (login: PhoneCode & { key: string }) => backend.post('login/phone', login, { ...signIn, onLostResponse: 'unknown' })

/** Gives a signed-in user without a phone their first. */
export const iosBinding = (phone: PhoneCode) => backend.post('user/phone/bind', phone, { onLostResponse: findPhone(phone) })

export const bindingVerify = (current: PhoneCode) => backend.post('user/phone/verify', current, { onLostResponse: 'unknown' })
export const bindingPhone = (next: PhoneCode) => backend.post('user/phone/change', next, { onLostResponse: findPhone(next) })

/** The key that a code request shows for its picture code. */
export const getCodeApi = () => backend.get('verify/code/key', undefined, { ...open, read: record({ key: text }) })

export const registerReset = (reset: { account: string; captcha: string; password: string; code?: string }) =>
  explainUnconfirmedPassword(backend.post('register/reset', reset, { ...open, onLostResponse: findNewSalt({ phoneCode: '86', account: reset.account }) }))
