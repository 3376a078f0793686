import { afterEach, beforeEach, expect, test } from 'vitest'
import { hashed } from '../../sandbox/people'
import { Sandbox } from '../../sandbox/sandbox'
import { config } from '@/config/app'
import { token, userId } from '@/utils/server/session'
import { bindUserInviteCode, loginEmailCode, loginMobile, phoneRegisterReset, preCheckRegister, registerByEmail, registerByPhone } from './account'
import { submitFeedback } from './feedback'
import { bindingPhone, bindingVerify, getUserPhone, iosBinding, registerReset } from './oldAccount'
import { sendQuestionnaire } from './survey'
import { deactivateAccount, deleteUserData, userEdit } from './user'
import { bindAccount, checkCode } from './verification'

let sandbox: Sandbox
beforeEach(async () => {
  sandbox = await new Sandbox().start()
  Object.assign(config, { HTTP_REQUEST_URL: sandbox.url })
  token.value = sandbox.world.signIn(2)
  userId.value = 2
})
afterEach(() => sandbox.stop())

/** The code that was sent to an address. */
function codeFor(address: string) {
  sandbox.world.codes.send(address)
  return sandbox.world.codes.last(address)!
}
const liMing = () => sandbox.world.person(2)
const newest = () => sandbox.world.people.at(-1)!

async function bindEmail() {
  const account = { type: 'EMAIL', value: 'Li@tesmira.example', scene: 'BIND_NEW' } as const
  const { data } = await checkCode({ ...account, code: codeFor(account.value) })
  return bindAccount({ ...account, ticket: data.ticket!, phoneCode: '' })
}

async function register() {
  const account = 'sara@tesmira.example'
  const { data: salt } = await preCheckRegister({ account })
  return registerByEmail({ email: account, code: codeFor(account), password: hashed('Halal2024', salt!), salt: salt!, nickname: '', inviteCode: '' })
}

const PHONE = '13900139000'
const password = { phoneCode: '86', account: '13800138000', password: 'a hash', salt: 'c2FsdA==' }

test.each<[path: string, send: () => Promise<unknown>, done: () => unknown]>([
  ['auth/verify/bind', bindEmail, () => liMing()?.record.email === 'Li@tesmira.example'],
  ['user/edit', () => userEdit({ nickname: 'Li' }), () => liMing()?.record.nickname === 'Li'],
  ['user/phone/bind', () => iosBinding({ phone: PHONE, captcha: codeFor(PHONE) }), () => liMing()?.record.phone === PHONE],
  ['user/phone/change', () => bindingPhone({ phone: PHONE, captcha: codeFor(PHONE) }), () => liMing()?.record.phone === PHONE],
  ['register/email', register, () => newest().record.email === 'sara@tesmira.example'],
  [
    'register/mobile',
    () => registerByPhone({ phoneCode: '60', phone: '1122334455', code: codeFor('+60 1122334455'), password: 'Halal2024', salt: '', inviteCode: '' }),
    () => newest().record.phone === '1122334455',
  ],
  ['user/password', () => phoneRegisterReset({ ...password, captcha: codeFor('+86 13800138000') }), () => liMing()?.password === 'a hash'],
  [
    'register/reset',
    () => registerReset({ account: '13800138000', captcha: codeFor('+86 13800138000'), password: 'Halal2025' }),
    () => liMing()?.password === hashed('Halal2025', liMing()!.salt),
  ],
  ['user/deactivate', () => deactivateAccount(2), () => !liMing()],
])('%s succeeds though its response is lost', async (path, send, isDone) => {
  sandbox.when(path, { lose: true, times: 1 })
  expect(await send()).toMatchObject({ code: 200 })
  expect([sandbox.asked(path).length, isDone()]).toEqual([1, true])
})

const code = { phone: PHONE, captcha: '123456' }
test.each<[path: string, send: () => Promise<unknown>]>([
  ['login/mobile', () => loginMobile({ ...code, phoneCode: '86', spread_spid: '' })],
  ['login/email/code', () => loginEmailCode({ email: 'li@tesmira.example', captcha: '123456', spread_spid: '' })],
  ['login/phone', () => getUserPhone({ ...code, key: '' })],
  ['user/phone/verify', () => bindingVerify(code)],
  ['auth/verify/check-code', () => checkCode({ type: 'PHONE', code: '123456', scene: 'VERIFY_OLD', value: `86${PHONE}` })],
  ['user/invite/bind', () => bindUserInviteCode('AMINA8')],
  ['user/data/delete', () => deleteUserData(2)],
  ['survey/questionnaire', () => sendQuestionnaire({ questionnaireType: 'trader' })],
  ['user/feedback', () => submitFeedback({ title: 'Map', content: 'It is grey', contact: 'li@tesmira.example', images: [] })],
])('when the response to %s is lost, the user reads that it may have arrived', async (path, send) => {
  sandbox.when(path, { gateway: true })
  await expect(send()).rejects.toThrow('may have arrived')
})
