import { or, record, text } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findInUserRecord } from './user'

export type AccountKind = 'EMAIL' | 'PHONE'

/** Requests for verifying the signed-in user's phone number or email address. */
export const sendCode = (target: { type: AccountKind; value: string; scene: string }) => backend.post('auth/verify/send-code', target, { onLostResponse: 'repeatable' })

export const checkCode = (check: { type: AccountKind; code: string; scene: string; value: string }) =>
  backend.post('auth/verify/check-code', check, { read: or(record({}, { ticket: text }), {}), onLostResponse: 'unknown' })

export const bindAccount = (account: { type: AccountKind; scene: 'BIND_NEW'; value: string; ticket: string; phoneCode: string }) =>
  backend.post('auth/verify/bind', account, {
    onLostResponse: findInUserRecord(
      ({ email = '', phoneCode = '', phone = '' }) => account.value.toLowerCase() === (account.type === 'EMAIL' ? email.toLowerCase() : phoneCode + phone),
    ),
  })
