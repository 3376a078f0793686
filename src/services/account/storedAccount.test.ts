import { afterAll, beforeAll, expect, test } from 'vitest'
import { Sandbox } from '../../../sandbox/sandbox'
import { loginH5, loginMobile, registerByPhone } from '@/api/account'
import { getUserPhone, iosBinding } from '@/api/oldAccount'
import { sendCode } from '@/api/verification'
import { config } from '@/config/app'
import { toLatinDigits } from '@/utils/form/authIdentifier'
import { parseAccount } from '@/utils/form/phoneRules'
import { token } from '@/utils/server/session'
import { findStoredAccount, useStoredAccount } from './storedAccount'

let sandbox: Sandbox
beforeAll(async () => {
  sandbox = await new Sandbox().start()
  Object.assign(config, { HTTP_REQUEST_URL: sandbox.url })
  token.value = sandbox.world.signIn(1)
})
afterAll(() => sandbox.stop())

const getLiMing = () => sandbox.world.person(2)!

test.each([
  [
    '49',
    ['01761234567', '1761234567'],
    [
      '0176 1234567',
      '(0176) 123-4567',
      '0176/1234567',
      '176 1234567',
      '+49 176 1234567',
      '0049 176 1234567',
      '49176 1234567',
      '٠١٧٦ ١٢٣٤٥٦٧',
    ],
  ],
  [
    '60',
    ['0123456780', '123456780'],
    ['012-345 6780', '12-345 6780', '+60 12-345 6780', '0060123456780', '60123456780', '٠١٢٣٤٥٦٧٨٠'],
  ],
  ['39', ['3331234567'], ['333 123 4567', '+39 333 123 4567', '0039 333 1234567', '393331234567', '٣٣٣١٢٣٤٥٦٧']],
  ['39', ['0612345678'], ['06 1234 5678', '+39 06 1234 5678', '0039 06 12345678', '390612345678', '٠٦١٢٣٤٥٦٧٨']],
  [
    '7',
    ['89123456789', '9123456789'],
    ['8 (912) 345-67-89', '912 345-67-89', '+7 912 345-67-89', '007 912 3456789', '79123456789', '۸۹۱۲۳۴۵۶۷۸۹'],
  ],
  [
    '86',
    ['13900139000'],
    ['139 0013 9000', '+86 139-0013-9000', '0086 13900139000', '8613900139000', '１３９００１３９０００'],
  ],
])(
  'each way to write a number of +%s leads to the same account, stored as any of %j',
  async (phoneCode, storedNumbers, ways) => {
    const { codes } = sandbox.world
    for (const phone of storedNumbers) {
      Object.assign(getLiMing().record, { phoneCode, phone })
      for (const written of ways) {
        const message = `${written} stored as ${phone}`
        const account = await findStoredAccount(parseAccount({ account: toLatinDigits(written), phoneCode }))
        expect(account, message).toMatchObject({ phoneCode, account: phone, salt: getLiMing().salt })
        const uid = async (signIn: Promise<{ data: { uid: number | string } | null }>) =>
          Number((await signIn).data?.uid)
        const getCode = () => (codes.send(`+${phoneCode} ${phone}`), codes.last(`+${phoneCode} ${phone}`)!)
        expect(
          await uid(loginH5({ phoneCode, account: account.account, password: getLiMing().password, spread: '' })),
        ).toBe(2)
        expect(await uid(loginMobile({ phoneCode, phone: account.account, captcha: getCode(), spread_spid: '' }))).toBe(
          2,
        )
        expect(await uid(getUserPhone({ phone: account.account, captcha: getCode(), key: '' }))).toBe(2)
        // the number belongs to this account: nobody can register or link it again
        await expect(
          registerByPhone({
            phoneCode,
            phone: account.account,
            code: getCode(),
            password: 'Halal2024',
            salt: '',
            inviteCode: '',
          }),
        ).rejects.toThrow('exists already')
        await expect(
          sendCode({ type: 'PHONE', value: phoneCode + account.account, scene: 'BIND_NEW' }),
        ).rejects.toThrow('Another account')
        await expect(iosBinding({ phone: account.account, captcha: getCode() })).rejects.toThrow('Another account')
      }
    }
  },
)

test('the spelling for a new number is the one without the 0, and for an account without a password the one that the server knows', async () => {
  const typedAccount = parseAccount({ account: '0151 23456789', phoneCode: '49' })
  const { account, refusal } = await findStoredAccount(typedAccount)
  expect([account, refusal?.message]).toEqual(['15123456789', expect.stringContaining('no account')])
  Object.assign(getLiMing(), { salt: '', record: { ...getLiMing().record, phoneCode: '49', phone: '015123456789' } })
  expect((await findStoredAccount(typedAccount)).account).toBe('015123456789')
})

test('of two accounts with the same phone number, the one typed exactly is used, if it has the password that is needed', async () => {
  const [older, newer] = [getLiMing(), sandbox.world.person(1)!]
  Object.assign(older, { salt: 'salt', record: { ...older.record, phoneCode: '49', phone: '015133333333' } })
  Object.assign(newer, { salt: '', record: { ...newer.record, phoneCode: '49', phone: '15133333333' } })
  const find = async (account: string, options?: { needsPassword: boolean }) =>
    (await findStoredAccount(parseAccount({ account, phoneCode: '49' }), options)).account
  expect([await find('0151 33333333'), await find('151 33333333')]).toEqual(['015133333333', '15133333333'])
  expect(await find('151 33333333', { needsPassword: true })).toBe('015133333333')
})

test('an account is also found if the server does not refuse unknown ones, but has no salt for them', async () => {
  Object.assign(getLiMing().record, { phoneCode: '60', phone: '123456780' })
  sandbox.when('login/precheck', { data: null, times: 1 })
  const { account } = await findStoredAccount(parseAccount({ account: '012-345 6780', phoneCode: '60' }))
  expect(account).toBe('123456780')
})

test('the account is looked up again only after the user has changed it or the server did not respond', async () => {
  const typed = { account: '0151 1111111', phoneCode: '49' }
  const getStoredAccount = useStoredAccount(() => parseAccount(typed))
  const countLookups = () => sandbox.asked('login/precheck').length
  sandbox.when('login/precheck', { gateway: true })
  await expect(getStoredAccount()).rejects.toThrow()
  sandbox.calm('login/precheck')
  const start = countLookups()
  expect((await getStoredAccount()).account).toBe('1511111111')
  await getStoredAccount()
  expect(countLookups()).toBe(start + 2)
  typed.account = '0151 2222222'
  expect((await getStoredAccount()).account).toBe('1512222222')
})
