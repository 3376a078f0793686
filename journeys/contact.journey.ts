import { hashPassword, SAMPLE_ACCOUNT } from '../sandbox/people'
import { expect, test } from './app'

const VERIFY = '/pages/common/verify/index'
const BIND = '/pages/common/bind/index'

test('a phone is changed: first the old one is proved, then the new one', async ({ app, page, sandbox }) => {
  const { world } = sandbox
  await app.store({ LOGIN_STATUS_TOKEN: world.signIn(1) })
  // the code arrives, but not the answer
  sandbox.when('auth/verify/send-code', { lose: true, times: 1 })
  await app.open(`${VERIFY}?account=60%20${SAMPLE_ACCOUNT.phone}&scene=VERIFY_OLD&businessType=MODIFY_PHONE`)
  const code = page.getByLabel('Enter verification code')
  await expect(app.screen(VERIFY)).toContainText(`+60${SAMPLE_ACCOUNT.phone}`)
  await expect.poll(() => world.codes.last(`60${SAMPLE_ACCOUNT.phone}`)).toBeTruthy()
  await code.fill('00000a')
  await code.fill(world.codes.last(`60${SAMPLE_ACCOUNT.phone}`)!)

  const bind = app.screen(BIND)
  await bind.getByPlaceholder('Please enter account').fill('1-122 334')
  expect(sandbox.asked('auth/verify/check-code')).toHaveLength(1)
  await bind.getByRole('button', { name: 'Continue' }).click()
  await expect(app.toast).toHaveText('Please select country code')
  await bind.getByTestId('calling-code').click()
  await page.getByText('+355').click()
  await bind.getByPlaceholder('Please enter account').fill('+355 1-122 334')
  sandbox.when('auth/verify/send-code', { refuse: 'This number cannot get messages' })
  await bind.getByRole('button', { name: 'Continue' }).click()
  await expect(app.screen(VERIFY)).toContainText('This number cannot get messages')
  sandbox.calm('auth/verify/send-code')
  await page.getByRole('button', { name: 'Resend Code' }).click()
  await expect(app.toast).toHaveText('Verification code sent')
  const newCode = world.codes.last('3551122334')!
  sandbox.when('auth/verify/bind', { refuse: 'Please try again' })
  await code.fill(newCode)
  await expect(app.toast).toHaveText('Please try again')
  sandbox.when('auth/verify/bind', { lose: true })
  await expect(code).toHaveValue('')
  await code.fill(newCode)

  await expect(app.screen('/pages/users/user_info/index')).toBeVisible()
  await expect.poll(async () => (await app.stored('USER_INFO'))?.phone).toBe('1122334')
  expect(sandbox.asked('auth/verify/bind').map(({ body }) => [body.scene, body.value])).toEqual(
    Array(2).fill(['BIND_NEW', '3551122334']),
  )
  await app.screen('/pages/users/user_info/index').getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('who goes back while the server thinks about the code stays where they went', async ({ app, page, sandbox }) => {
  const account = app.screen('/pages/users/user_info/index')
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), USER_INFO: sandbox.world.person(1)!.record })
  await app.open('/pages/users/user_info/index')
  await account.getByText('Email', { exact: true }).click()
  await expect.poll(() => sandbox.world.codes.last(`60${SAMPLE_ACCOUNT.phone}`)).toBeTruthy()
  sandbox.when('auth/verify/check-code', { delay: 2500 })
  const answered = page.waitForResponse('**/check-code')
  await page.getByLabel('Enter verification code').fill(sandbox.world.codes.last(`60${SAMPLE_ACCOUNT.phone}`)!)
  await app.screen(VERIFY).getByTestId('back').click()
  await answered
  await page.waitForTimeout(300)
  await expect(account).toBeVisible()

  // whoever opens the help centre goes on reading there
  const help = app.screen('/pages/helpCenter/index')
  const enterCodeAndReadHelp = async (receiver: string) => {
    await expect.poll(() => sandbox.world.codes.last(receiver)).toBeTruthy()
    await page.getByLabel('Enter verification code').fill(sandbox.world.codes.last(receiver)!)
    await app.screen(VERIFY).getByRole('button', { name: 'Help Center' }).click()
  }
  await account.getByText('Email', { exact: true }).click()
  await enterCodeAndReadHelp(`60${SAMPLE_ACCOUNT.phone}`)
  await expect(app.toast).toHaveText('Verification successful')
  await help.getByTestId('back').click()
  await app.screen(BIND).getByPlaceholder('Please enter account').fill('amina@halal.example')
  await app.screen(BIND).getByRole('button', { name: 'Continue' }).click()
  await enterCodeAndReadHelp('amina@halal.example')
  await expect(app.toast).toHaveText('Binding successful')
  await help.getByTestId('back').click()
  await expect(account).toContainText('amina@halal.example')
})

test('a new e-mail address stands on the account screen, even when the user record does not come', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), USER_INFO: sandbox.world.person(1)!.record })
  await app.open(`${VERIFY}?account=amina%2Bhalal@tesmira.example&scene=BIND_NEW&businessType=BIND_EMAIL`)
  const address = 'amina+halal@tesmira.example'
  await expect.poll(() => sandbox.world.codes.last(address)).toBeTruthy()
  sandbox.when('user', { drop: true })
  await page.getByLabel('Enter verification code').fill(sandbox.world.codes.last(address)!)
  await expect(app.screen('/pages/users/user_info/index')).toContainText(address)
})

test('a new password leaves the phone only as the server’s salt makes it', async ({ app, page, sandbox }) => {
  const { world } = sandbox
  await app.store({ LOGIN_STATUS_TOKEN: world.signIn(1) })
  await app.open('/pages/users/user_pwd_edit/index')
  await expect(page.getByText('+60 123****89')).toBeVisible()
  await page.getByLabel('New Password', { exact: true }).fill('Ramadan_27')
  await page.getByLabel('Confirm new password').fill('Ramadan_27')
  const code = page.getByLabel('Enter verification code')
  await code.fill('123456')
  await page.getByRole('button', { name: 'Confirm Change' }).click()
  await expect(app.toast).toHaveText('Code expired, please resend')
  await page.getByTestId('ask-code').click()
  await expect(page.getByTestId('ask-code')).toContainText('Remaining')
  await code.fill(world.codes.last('+60 123456789')!)
  const change = page.getByRole('button', { name: 'Confirm Change' })
  sandbox.when('user/password', { gateway: true })
  await change.click()
  await expect(app.toast).toHaveText(/success/i)
  // changed already: a late second tap is one too many
  await change.dispatchEvent('click')
  await expect(app.screen('/pages/index/index')).toBeVisible()
  const { salt, password } = world.person(1)!
  expect(password).toBe(hashPassword('Ramadan_27', salt))
  expect(sandbox.asked('user/password')).toHaveLength(1)
})

for (const [path, formerNumber, callingCode] of [
  ['/pages/users/user_info/index', '+60 123456789', '60'],
  ['/pages/users/user_pwd_edit/index', '+60 123****89', '+60 '],
  ['/pages/users/user_phone/index', '+60 123456789', '+60 '],
] as const) {
  test(`${path}: after the phone number was changed on another phone, a code is sent to the new one only`, async ({
    app,
    page,
    sandbox,
  }) => {
    const { world } = sandbox
    const person = world.person(1)!
    await app.store({ LOGIN_STATUS_TOKEN: world.signIn(1), USER_INFO: person.record })
    await app.open(path)
    await expect(app.screen(path)).toContainText(formerNumber)
    person.record.phone = '198765432'
    await page.getByRole('button', { name: 'Phone +60' }).or(page.getByTestId('ask-code')).click()
    await expect.poll(() => world.codes.last(`${callingCode}198765432`)).toBeTruthy()
    expect(world.codes.last(callingCode + SAMPLE_ACCOUNT.phone)).toBeUndefined()
    await expect(page.getByText(/\+60 ?198(765432|\*{4}32)/).last()).toBeVisible()
  })
}

test('the older ways: the phone is confirmed before it changes, and a forgotten password is replaced', async ({
  app,
  page,
  sandbox,
}) => {
  const { world } = sandbox
  sandbox.when('user', { refuse: 'Try again later' })
  await app.store({ LOGIN_STATUS_TOKEN: world.signIn(2) })
  await app.open('/pages/users/user_phone/index')
  await expect(page.getByTestId('failed')).toContainText('Try again later')
  await expect(page.getByRole('textbox')).toHaveCount(0)
  sandbox.calm('user')
  await page.getByTestId('retry').click()
  const ask = page.getByTestId('ask-code')
  const code = page.getByLabel('Enter verification code')
  await ask.click()
  await expect(app.toast).toContainText('+86 13800138000')
  await code.fill(world.codes.last('+86 13800138000')!)
  await page.getByRole('button', { name: 'Next' }).click()
  await page.getByLabel('Enter new phone number').fill('+86 139 0013 9000')
  await ask.click()
  await expect(app.toast).toContainText('+86 13900139000')
  await code.fill(world.codes.last('+86 13900139000')!)
  await page.getByRole('button', { name: 'Save' }).click()
  await expect(page.getByText('+86 13900139000').first()).toBeVisible()

  await app.open('/pages/retrieve_password/index')
  // a German number, which is Chinese without its 0
  await page.getByLabel('Enter your phone number').fill('0176 12345678')
  await ask.click()
  await expect(app.toast).toHaveText('Please enter a valid phone number')
  await page.getByLabel('Enter your phone number').fill('139 0013 9000')
  await ask.click()
  await expect(app.toast).toContainText('on its way')
  await code.fill(world.codes.last('+86 13900139000')!)
  await page.getByLabel('Enter your new password').fill('onlyletters')
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(app.toast).toContainText('letters and numbers')
  await page.getByLabel('Enter your new password').fill('Ramadan27')
  await page.getByRole('button', { name: 'Confirm' }).click()
  await expect(app.screen('/pages/users/login/index')).toBeVisible()
  const { salt, password } = world.person(2)!
  expect(password).toBe(hashPassword('Ramadan27', salt))

  await app.open('/pages/users/app_login/index')
  await page.getByLabel('Please enter your phone number').fill('+86 139-0013 9000')
  await ask.click()
  await expect(app.toast).toContainText('+86 13900139000')
  await page.getByLabel('Please enter the verification code').fill(world.codes.last('+86 13900139000')!)
  await page.getByRole('button', { name: 'Login Now' }).click()
  await expect(app.screen('/pages/survey/index')).toBeVisible()
})

test('a forgotten password is replaced where the key for its code is missing at first, or altogether', async ({
  app,
  page,
  sandbox,
}) => {
  const keys = () => sandbox.asked('register/verify').map(({ body }) => body.key)
  sandbox.when('verify/code/key', { data: null, times: 1 })
  await app.open('/pages/users/retrievePassword/index')
  await expect(app.toast).toHaveText(/failed/i)
  await page.getByLabel('Enter your phone number').fill('13800138000')
  await page.getByTestId('ask-code').click()
  await expect(app.toast).toContainText('on its way')

  sandbox.when('verify/code/key', { refuse: 'Busy' })
  await app.open('/pages/users/retrievePassword/index')
  await page.getByLabel('Enter your phone number').fill('13800138000')
  await page.getByTestId('ask-code').click()
  await expect(app.toast).toContainText('on its way')
  expect(keys()).toEqual(['no picture asked for', ''])
})
