import { or, record, text } from '@/utils/server/read'
import { request } from '@/utils/server/request'

export type AccountKind = 'EMAIL' | 'PHONE'

/** Calls that prove that the signed-in user controls a phone or an e-mail address. */
export const sendCode = (target: { type: AccountKind; value: string; scene: string }) => request.post('auth/verify/send-code', target)

export const checkCode = (check: { type: AccountKind; code: string; scene: string; value: string }) =>
  request.post('auth/verify/check-code', check, { read: or(record({}, { ticket: text }), {}) })

export const bindAccount = (account: { type: AccountKind; scene: 'BIND_NEW'; value: string; ticket: string; phoneCode: string }) => request.post('auth/verify/bind', account)
