import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewSalt, explainUnconfirmedPassword, signIn } from './account'
import { findInUserRecord } from './user'

/** Requests of the older account screens, which identify phones without a country code. */
const open = { noAuth: true }

interface PhoneCode {
  phone: string
  captcha: string
}

const findPhone = ({ phone }: PhoneCode) => findInUserRecord(user => user.phone === phone)

/** Signs in with a phone number, its code and the key passed to the screen. */
export const getUserPhone = (login: PhoneCode & { key: string }) => backend.post('login/phone', login, { ...signIn, onLostResponse: 'unknown' })

/** Adds a phone number to a signed-in user without one. */
export const iosBinding = (phone: PhoneCode) => backend.post('user/phone/bind', phone, { onLostResponse: findPhone(phone) })

export const bindingVerify = (current: PhoneCode) => backend.post('user/phone/verify', current, { onLostResponse: 'unknown' })
export const bindingPhone = (next: PhoneCode) => backend.post('user/phone/change', next, { onLostResponse: findPhone(next) })

/** Returns the key that is required for requesting a code. */
export const getCodeApi = () => backend.get('verify/code/key', undefined, { ...open, read: record({ key: text }) })

export const registerReset = (reset: { account: string; captcha: string; password: string; code?: string }) =>
  explainUnconfirmedPassword(backend.post('register/reset', reset, { ...open, onLostResponse: findNewSalt({ phoneCode: '86', account: reset.account }) }))
