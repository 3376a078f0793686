import { existsSync } from 'node:fs'
import type { Page } from '@playwright/test'
import { createPasswordFields, hashPassword, SAMPLE_ACCOUNT } from '../sandbox/people'
import type { Sandbox } from '../sandbox/sandbox'
import { expect, waitUntilStill, test } from './app'
import { simulatePhone, overrideSettings } from './phone'
import { cancelGoogleSignIn, createSocialLoginPlugin } from './socialLogin'
import { WECHAT_SETTINGS, createWechatPlugin } from './wechat'

const LOGIN = '/pages/users/login/index'
const REGISTER = '/pages/users/register/index'
const PASSWORD = '/pages/users/user_pwd_edit/index'
const HOME = '/pages/index/index'
/** New users are asked who they are, once there is a screen for it. */
const BEGINNING = existsSync('src/pages/survey/index.vue') ? '/pages/survey/index' : HOME

const account = (page: Page) => page.getByLabel('Email/Phone')
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click()

/** Slides the piece to its place, or beside it, with a finger that does not keep to the line. */
async function solvePuzzle(page: Page, { puzzles }: Sandbox['world'], miss = 0) {
  const slider = page.getByTestId('slider')
  await expect(page.locator('.puzzle.idle img').first()).toBeVisible()
  await waitUntilStill(slider)
  const { x, y } = (await slider.boundingBox())!
  const pictureWidth = (await page.locator('.puzzle .picture').boundingBox())!.width
  const finger = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove', right: number, down: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: [{ x: x + 25 + right, y: y + 25 + down }] })
  const way = (puzzles.x * pictureWidth) / 310 + miss
  // near the edge of the screen, where a swipe can also mean "back"
  await touch('touchStart', -21, 0)
  for (const part of [0.2, 0.6, 1]) await touch('touchMove', way * part, 40 * part)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
}

test('a code opens the door, once the puzzle is solved, and leads back to where the user was', async ({
  app,
  page,
  sandbox,
}) => {
  const { world } = sandbox
  await page.setViewportSize({ width: 320, height: 640 })
  await app.store({ login_back_url: '/pages/common/agreement?type=termsOfUse' })
  await app.open(LOGIN)
  await account(page).fill('+60 12-345 6789')
  await account(page).press('Enter')
  await expect(page.getByLabel('Enter verification code')).toBeFocused()
  await page.getByTestId('ask-code').dblclick()
  await solvePuzzle(page, world, -40)
  await expect(page.getByText('Verification failed')).toBeVisible()
  sandbox.when('login/sms/send', { refuse: 'There is no account with this number', times: 1 })
  await solvePuzzle(page, world)
  await expect(app.toast).toContainText('no account')
  await page.getByTestId('ask-code').click()
  await solvePuzzle(page, world)
  await expect(app.toast).toContainText('+60 123456789')
  await expect(page.getByTestId('ask-code')).toBeDisabled()

  await page.getByLabel('Enter verification code').fill('00000x')
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('read and agree')
  await page.getByRole('checkbox').click()
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('not correct')

  // the code may be used up: a new one is there at once
  const code = () => world.codes.last('+60 123456789')!
  await page.getByLabel('Enter verification code').fill(code())
  sandbox.when('login/mobile', { gateway: true, times: 1 })
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('may be used up')
  await page.getByTestId('ask-code').click()
  await solvePuzzle(page, world)
  await expect(app.toast).toContainText('+60 123456789')

  // as the message writes it, with the invisible character that phones copy from texts in Arabic
  await page.getByLabel('Enter verification code').fill(`\u200E${code().replace(/^.../, '$&–')}`)
  sandbox.when('user', { drop: true })
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('Network')
  sandbox.calm('user')
  // signed in already: only the user record is asked for again
  await page.getByRole('button', { name: 'Sign In', exact: true }).dblclick()
  await expect(app.screen('/pages/common/agreement')).toBeVisible()
  expect(sandbox.asked('login/mobile').map(({ body }) => body.captcha)).toHaveLength(3)
  expect(sandbox.asked('login/mobile')[2]!.body).toMatchObject({ phoneCode: '60', phone: '123456789', spread_spid: '' })
  expect(await app.stored('login_back_url')).toBeUndefined()
})

test('a password opens the door to the page that asked for it; another account begins anew', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(PASSWORD)
  await press(page, 'Account Login')
  await account(page).fill('13800138000')
  const callingCode = page.getByLabel('Select Country/Region Code')
  // picked twice: the second time it is the stored country already
  for (const _ of [1, 2]) {
    await callingCode.fill('7')
    await page.getByTestId('calling-code').click()
    await page.getByRole('button', { name: 'Malaysia' }).click()
    await expect(callingCode).toHaveValue('60')
  }
  await callingCode.fill('86')
  await press(page, 'Continue')
  await page.getByTestId('modal').getByTestId('modal-confirm').click()
  await page.getByRole('button', { name: '+86 13800138000' }).click()

  await account(page).fill('nobody@tesmira.example')
  await press(page, 'Continue')
  await expect(app.toast).toContainText('no account')
  await account(page).fill(SAMPLE_ACCOUNT.email)
  await press(page, 'Continue')
  const password = page.getByLabel('Please enter your password')
  await password.fill(`${SAMPLE_ACCOUNT.password} `)
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('not correct')
  await expect(password).toHaveValue(`${SAMPLE_ACCOUNT.password} `)
  // who opens the screen after somebody has left it finds no password
  await page.goBack()
  await app.screen(PASSWORD).getByRole('button', { name: 'Sign In' }).click()
  await press(page, 'Account Login')
  await account(page).fill(SAMPLE_ACCOUNT.email)
  await press(page, 'Continue')
  await expect(password).toHaveValue('')
  // changed meanwhile on another phone
  Object.assign(sandbox.world.person(1)!, createPasswordFields('Ramadan27'))
  await password.fill('Ramadan27')
  await press(page, 'Sign In')
  await expect(app.screen(PASSWORD)).toContainText('+60 123****89')
  await page.goBack()
  await expect(app.screen(HOME)).toBeVisible()

  const { salt } = sandbox.world.person(1)!
  expect(sandbox.asked('login')[2]!.body).toEqual({
    account: SAMPLE_ACCOUNT.email,
    password: hashPassword('Ramadan27', salt),
    spread: '',
  })
})

test('one phone number is one account, however it is written', async ({ app, page, sandbox }) => {
  const { world } = sandbox
  Object.assign(world.person(2)!.record, { phoneCode: '49', phone: '01761234567', isComplete: true })
  await app.store({ LOGIN_STATUS_TOKEN: world.signIn(1), UID: 1, USER_INFO: world.person(1)!.record })
  await app.open('/pages/common/bind/index?businessType=MODIFY_PHONE')
  await page.getByLabel('Phone Number').fill('+49 176 1234567')
  await press(page, 'Continue')
  await expect(page.getByText('Another account uses this')).toBeVisible()

  await app.store({ LOGIN_STATUS_TOKEN: '' })
  await app.open(REGISTER)
  // phone keyboards may keep a word open until the user leaves the field
  await account(page).focus()
  const keyboard = await page.context().newCDPSession(page)
  await keyboard.send('Input.imeSetComposition', { text: '٤٩١٧٦١٢٣٤٥٦٧', selectionStart: 12, selectionEnd: 12 })
  await account(page).blur()
  await page.getByLabel('Select Country/Region Code').fill('49')
  await page.getByRole('checkbox').click()
  await press(page, 'Continue')
  await solvePuzzle(page, world)
  await expect(app.toast).toContainText('has an account already')

  await app.open(LOGIN)
  await account(page).fill('0049 176 1234567')
  await page.getByTestId('ask-code').click()
  await solvePuzzle(page, world)
  await expect(app.toast).toContainText('+49 01761234567')
  await page.getByLabel('Enter verification code').fill(world.codes.last('+49 01761234567')!)
  await page.getByRole('checkbox').click()
  sandbox.when('login/mobile', { refuse: 'Please use your password', times: 1 })
  await press(page, 'Sign In')
  await expect(app.toast).toContainText('use your password')

  await press(page, 'Account Login')
  await account(page).fill('(0176) 123/4567')
  await page.getByLabel('Select Country/Region Code').fill('49')
  await press(page, 'Continue')
  await page.getByLabel('Please enter your password').fill('Halal٢٠٢٤')
  await press(page, 'Sign In')
  await expect(app.screen(HOME)).toBeVisible()
  expect([sandbox.asked('login/mobile'), sandbox.asked('login')].map(([call]) => call!.body)).toMatchObject([
    { phoneCode: '49', phone: '01761234567' },
    { phoneCode: '49', account: '01761234567' },
  ])
})

test('somebody new registers by e-mail, with trouble at every step', async ({ app, page, sandbox }) => {
  const { world } = sandbox
  await app.open(LOGIN)
  await page.evaluate(address => void (location.hash = address), `${REGISTER}?inviteCode=AMINA8`)
  await press(page, 'Login Now')
  await press(page, 'Sign Up')
  await expect(app.screen(LOGIN)).toBeHidden()
  const outlook = page.getByRole('button', { name: '@outlook.com' })
  await account(page).fill('sara@')
  await expect(outlook).toBeVisible()
  await account(page).fill('sara@halalfoods.my')
  await expect(outlook).toBeHidden()
  await account(page).fill('sara')
  await outlook.click()
  await press(page, 'Continue')
  await expect(app.toast).toContainText('read and agree')
  await page.getByRole('checkbox').click()
  await press(page, 'Continue')
  await solvePuzzle(page, world)
  await expect(page.getByText('Enter the code sent to sara@outlook.com')).toBeVisible()

  sandbox.when('register/precheck', { drop: true })
  await page.keyboard.type('000000')
  await expect(app.toast).toContainText('Network')
  sandbox.calm('register/precheck')
  await press(page, 'Next Step')
  await page.getByLabel('Please enter your password').fill('Halal2024')
  await page.getByLabel('Confirm Password').fill('Halal2025')
  await press(page, 'Complete Registration')
  await expect(app.toast).toContainText('do not match')
  await page.getByLabel('Confirm Password').fill('Halal2024')
  await press(page, 'Complete Registration')
  await expect(app.toast).toContainText('not correct')
  await page.getByTestId('back').click()
  await page.getByLabel('Enter verification code 1').click()
  await page.keyboard.type(world.codes.last('sara@outlook.com')!)
  sandbox.when('register/email', { lose: true, times: 1 })
  await page.getByRole('button', { name: 'Complete Registration' }).dblclick()
  await expect(app.screen(BEGINNING)).toBeVisible()

  const sara = world.people.at(-1)!
  expect(sara).toMatchObject({
    password: hashPassword('Halal2024', sara.salt),
    referrer: 1,
    record: { email: 'sara@outlook.com' },
  })
  expect(sandbox.asked('register/email')).toHaveLength(2)
  expect(sandbox.asked('user/invite/bind')).toHaveLength(1)
  // who invited her is thanked
  expect(world.person(1)!.record.integral).toBe(1330)
})

test('an Android phone reads the code from its messages, but only while the code is asked for', async ({
  app,
  page,
  sandbox,
}) => {
  const tellPhone = await simulatePhone(page, 'android', { SmsReceiver: { registerReceiver: () => 'heard' } })
  await app.open(REGISTER)
  await account(page).fill('1122334455')
  await page.getByRole('checkbox').click()
  await press(page, 'Continue')
  await solvePuzzle(page, sandbox.world)
  await expect(page.getByText(/Enter the code sent to .\+60 1122334455/)).toBeVisible()
  const code = sandbox.world.codes.last('+60 1122334455')!
  // a server that gives no salt takes the password as it is
  sandbox.when('register/precheck', { refuse: 'No salt for you' })
  await tellPhone('SmsReceiver.registerReceiver', { smsContent: `Tesmira code: ${code}` })
  await page.getByLabel('Please enter your password').fill('Halal2024')
  await tellPhone('SmsReceiver.registerReceiver', { smsContent: 'Your bank code is 999999' })
  await page.getByLabel('Confirm Password').fill('Halal2024')
  await press(page, 'Complete Registration')
  await press(page, 'Skip')
  await expect(app.screen(BEGINNING)).toBeVisible()
  expect(sandbox.asked('register/mobile')[0]!.body).toMatchObject({
    phoneCode: '60',
    phoneNumber: '1122334455',
    code,
    password: 'Halal2024',
    inviteCode: '',
  })
})

test('an iPhone’s own services sign people in, one tap once; changing one’s mind is no failure', async ({
  app,
  page,
  sandbox,
}) => {
  const asked: string[] = []
  let comeBack = (_code: object) => {}
  await simulatePhone(page, 'ios', {
    SocialLogin: createSocialLoginPlugin('ios', cancelGoogleSignIn.ios, call => asked.push(call)),
    CapacitorWechat: createWechatPlugin({
      auth: () => (asked.push('wechat'), new Promise(resolve => (comeBack = resolve))),
    }),
  })
  await app.open(LOGIN)
  await expect(page.getByRole('button', { name: 'Login with Apple' })).toBeVisible()
  await expect(page.getByRole('button', { name: /Google|WeChat/ })).toHaveCount(0)

  await overrideSettings(page, { GOOGLE_CLIENT_ID: 'web', GOOGLE_IOS_CLIENT_ID: 'ios', ...WECHAT_SETTINGS })
  await app.open(LOGIN)
  // Google is not offered in Chinese
  const switchLanguage = async (name: string) => {
    await app.screen(LOGIN).getByTestId('language').click()
    await page.getByTestId('languages').getByText(name, { exact: true }).first().click()
  }
  await switchLanguage('中文')
  await expect(page.getByRole('button', { name: 'Google' })).toHaveCount(0)
  await switchLanguage('English')
  const through = async (service: string) => {
    await press(page, `Login with ${service}`)
    await page.getByRole('button', { name: 'Agree and Continue' }).dblclick()
  }
  await through('Google')
  await expect(app.toast).toHaveText('Sign-in cancelled')
  await expect(page.getByTestId('modal')).toHaveCount(0)

  // who comes back from WeChat without an answer tries again
  await through('WeChat')
  await expect.poll(() => asked.filter(name => name === 'wechat')).toHaveLength(1)
  await page.evaluate(() => void document.dispatchEvent(new Event('visibilitychange')))
  sandbox.when('wechat/login', { refuse: 'This code is used up', times: 1 })
  await through('WeChat')
  await expect.poll(() => asked.filter(name => name === 'wechat')).toHaveLength(2)
  comeBack({ code: 'W' })
  await expect(page.getByTestId('modal')).toContainText('This code is used up')
  await press(page, 'I understand')

  sandbox.when('apple/login', { refuse: 'This account is locked', times: 1 })
  await through('Apple')
  await expect(page.getByTestId('modal')).toContainText('This account is locked')
  await press(page, 'I understand')
  await through('Apple')
  await expect(app.screen(BEGINNING)).toBeVisible()
  expect(sandbox.asked('apple/login')[1]!.body).toEqual({
    openId: '001.abc',
    email: '',
    identityToken: 'signed by Apple',
    authorizationCode: 'once',
    fullName: { givenName: 'Sara', familyName: '', nickname: '' },
  })

  asked.length = 0
  await page.evaluate(() => void (location.hash = '/pages/users/user_info/index'))
  await press(page, 'Log Out')
  await page.getByTestId('modal-confirm').click()
  await expect.poll(() => asked).toEqual(['left apple'])
})

test('whoever goes back while a new account is made is not left at the sign-in', async ({ app, page, sandbox }) => {
  await simulatePhone(page, 'ios', { SocialLogin: createSocialLoginPlugin('ios', () => null) })
  await app.open(LOGIN)
  await press(page, 'Sign Up')
  sandbox.when('apple/login', { delay: 2500 })
  await app.screen(REGISTER).getByRole('button', { name: 'Login with Apple' }).click()
  await press(page, 'Agree and Continue')
  await expect.poll(() => sandbox.asked('apple/login')).toHaveLength(1)
  await page.goBack()
  await expect(app.screen(LOGIN)).toBeVisible()
  await expect(app.screen(BEGINNING)).toBeVisible()
})

test('an Android phone’s Google sign-in needs the token that the server asks Google about', async ({
  app,
  page,
  sandbox,
}) => {
  let token: string | null = null
  await simulatePhone(page, 'android', { SocialLogin: createSocialLoginPlugin('android', () => token) })
  await overrideSettings(page, { GOOGLE_CLIENT_ID: 'web' })
  await app.open(LOGIN)
  const through = async () => {
    await press(page, 'Login with Google')
    await press(page, 'Agree and Continue')
  }
  await through()
  await expect(page.getByTestId('modal')).toContainText('Google login failed')
  await press(page, 'I understand')
  expect(sandbox.asked('google/login')).toEqual([])
  token = 'ya29'
  await through()
  await expect(app.screen(BEGINNING)).toBeVisible()
  expect(sandbox.asked('google/login')[0]!.body).toEqual({
    accessToken: 'ya29',
    openid: '117',
    device_id: 'androidsamsungSM-S921B',
  })
})
