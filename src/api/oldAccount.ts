import { record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findPasswordChange, explainUnconfirmedPassword, signInOptions } from './account'
import { findInUserRecord } from './user'

// Requests of the older account screens, which identify phones by their number without the calling code.

const NO_AUTH = { noAuth: true }

/** A phone number and the code that was sent to it. */
interface PhoneVerification {
  phone: string
  captcha: string
}

const findPhoneChange = ({ phone }: PhoneVerification) => findInUserRecord(user => user.phone === phone)

/** Signs in with a phone number, the code sent to it, and the key that the screen was opened with. */
export const getUserPhone = (login: PhoneVerification & { key: string }) =>
  backend.post('login/phone', login, { ...signInOptions, onLostResponse: 'unknown' })

/** Adds a phone number to a signed-in user who has none. */
export const iosBinding = (phone: PhoneVerification) =>
  backend.post('user/phone/bind', phone, { onLostResponse: findPhoneChange(phone) })

/** Verifies the signed-in user's current phone number, before it is changed. */
export const bindingVerify = (current: PhoneVerification) =>
  backend.post('user/phone/verify', current, { onLostResponse: 'unknown' })
/** Replaces the signed-in user's phone number. */
export const bindingPhone = (next: PhoneVerification) =>
  backend.post('user/phone/change', next, { onLostResponse: findPhoneChange(next) })

/** Returns a key to send with the request for a code to recover a password. Other codes need none. */
export const getCodeApi = () => backend.get('verify/code/key', undefined, { ...NO_AUTH, schema: record({ key: text }) })

/** Sets a new password, confirmed by a code sent to the phone. */
export const registerReset = (reset: { account: string; captcha: string; password: string; code?: string }) =>
  explainUnconfirmedPassword(
    backend.post('register/reset', reset, {
      ...NO_AUTH,
      onLostResponse: findPasswordChange({ phoneCode: '86', account: reset.account }),
    }),
  )
