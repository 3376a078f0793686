import { withDefault, record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findInUserRecord } from './user'

export type AccountKind = 'EMAIL' | 'PHONE'

/**
 * Sends a code to a phone number or email address, to verify that it is the signed-in user's. `scene` is "VERIFY_OLD"
 * for the current one, and "BIND_NEW" for a new one.
 */
export const sendCode = (target: { type: AccountKind; value: string; scene: string }) =>
  backend.post('auth/verify/send-code', target, { onLostResponse: 'repeatable' })

/** Checks the code that the user has entered. Returns a ticket for `bindAccount`. */
export const checkCode = (answer: { type: AccountKind; code: string; scene: string; value: string }) =>
  backend.post('auth/verify/check-code', answer, {
    schema: withDefault(record({}, { ticket: text }), {}),
    onLostResponse: 'unknown',
  })

/** Sets the signed-in user's phone number or email address, after it was verified. */
export const bindAccount = (account: {
  type: AccountKind
  scene: 'BIND_NEW'
  value: string
  ticket: string
  phoneCode: string
}) =>
  backend.post('auth/verify/bind', account, {
    onLostResponse: findInUserRecord(
      ({ email = '', phoneCode = '', phone = '' }) =>
        account.value.toLowerCase() === (account.type === 'EMAIL' ? email.toLowerCase() : phoneCode + phone),
    ),
  })
