import { expect, test } from './app'

const SETTINGS = '/pages/user/settings/index'
const PRIVACY = '/pages/user/privacy_settings/index'

test('a currency holds on the phone and is told to the server once, also when that refuses', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    UID: 1,
    shippingCountry: '{"countryName":',
    // stored before the language was changed
    DEFAULT_COUNTRY: JSON.stringify({
      countryName: 'ماليزيا',
      countryCode: 'MY',
      phoneCode: '60',
      flagUrl: '/static/flags/my.png',
    }),
  })
  await app.open(SETTINGS)
  const settings = app.screen(SETTINGS)
  await expect(settings.getByRole('button', { name: 'Ship to' })).toContainText('Malaysia')
  const currency = settings.getByRole('button', { name: 'Currency preference' })
  await expect(currency).toContainText('Please select')

  for (const [code, says] of [
    ['MYR', 'Currency updated successfully'],
    ['TRY', 'Currency update failed, please try again'],
  ] as const) {
    if (code === 'TRY') sandbox.when('user/currency', { refuse: 'Busy' })
    await currency.click()
    await page.getByRole('searchbox').fill(code === 'MYR' ? 'ringgit' : code)
    await page.getByRole('button', { name: code }).click()
    await expect(app.toast).toHaveText(says)
    await expect(currency).toContainText(code)
  }
  expect(sandbox.asked('user/currency').map(({ body }) => body)).toEqual([{ currency: 'MYR' }, { currency: 'TRY' }])

  await page.getByRole('switch').click()
  await expect.poll(() => app.stored('SHOW_NATIVE_LANG')).toBe(false)
})

test('a guest’s currency is kept on the phone, and nothing says that an account has it', async ({ app, page }) => {
  await app.open(SETTINGS)
  const currency = app.screen(SETTINGS).getByRole('button', { name: 'Currency preference' })
  await currency.click()
  await page.getByRole('searchbox').fill('TRY')
  await page.getByRole('button', { name: 'TRY' }).click()
  await expect(currency).toContainText('TRY')
  expect(await app.toasts()).toEqual([])
})

test('switched off, local names disappear from the restaurants that are already on Home', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.when('restaurant/special/recommend', {
    data: [{ rid: 204, name: 'Mee Tarik Lanzhou', localName: '兰州拉面' }],
  })
  await app.open()
  const home = app.screen('/pages/index/index')
  const localName = home.getByText('兰州拉面')
  await expect(localName).toBeVisible()
  await page.locator('[data-tab="/pages/user/index"]').click()
  await page.getByTestId('settings').click()
  await page.getByRole('switch', { name: 'Local Language' }).click()
  await page.goBack()
  await page.locator('[data-tab="/pages/index/index"]').click()
  await expect(home.getByText('Mee Tarik Lanzhou')).toBeVisible()
  await expect(localName).toHaveCount(0)
})

test('the app speaks another language, and runs its way, after the server knows', async ({ app, page, sandbox }) => {
  const shippingCountry = JSON.stringify({ countryName: 'Malaysia', code: 'MY', flagUrl: '/static/flags/my.png' })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, shippingCountry })
  await app.open(SETTINGS)
  await page.getByRole('button', { name: 'Language English' }).click()
  await page.getByRole('button', { name: 'العربية' }).click()
  await expect(app.screen('/pages/index/index')).toHaveAttribute('dir', 'rtl')
  expect(sandbox.asked('user/language')[0]?.body).toEqual({ language: 'ar' })
  await app.open(SETTINGS)
  await expect(app.screen(SETTINGS).getByText('ماليزيا')).toBeVisible()
})

test('an account is closed only when the user and the server agree, and is left then', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2 })
  await app.open(PRIVACY)
  const close = page.getByRole('button', { name: 'Delete Account' })
  await close.click()
  await page.getByTestId('modal-cancel').click()
  await expect(page.getByTestId('modal')).toBeHidden()

  sandbox.when('user/deactivate', { refuse: 'You still have an open order', times: 1 })
  await close.click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('You still have an open order')
  expect(sandbox.asked('user/deactivate')).toHaveLength(1)

  sandbox.when('user/deactivate', { lose: true })
  await close.click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Account successfully deactivated.')
  expect(await app.stored('LOGIN_STATUS_TOKEN')).toBeUndefined()
  await expect(app.screen('/pages/users/login/index')).toBeVisible()
})

test('after deleting their data the user stays signed in, and nothing that they typed is left', async ({
  app,
  page,
  sandbox,
}) => {
  const CHAT = '/pages/message/chat?userId=121'
  const REQUEST = '/pages/tradeLeads/buyer/publish/index'
  const chat = app.screen('/pages/message/chat')
  const go = (address: string) => page.evaluate(to => (location.hash = to), address)
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.when('message/send', { refuse: 'Busy' })
  await app.open(CHAT)
  await chat.getByRole('textbox').fill('Not sent')
  await chat.getByRole('button', { name: 'Send', exact: true }).click()
  await expect(chat.getByRole('button', { name: 'Send failed' })).toBeVisible()
  await chat.getByRole('textbox').fill('Not finished')
  await go(REQUEST)
  await page.getByLabel('Product Name').fill('Salt')
  await page.getByRole('button', { name: 'Save Draft' }).click()
  await expect(app.toast).toHaveText('Draft saved')

  await go(PRIVACY)
  // after a lost answer, the user tries again
  sandbox.when('user/data/delete', { lose: true, times: 1 })
  for (const message of ['Network error, please try again later.', 'Data deletion successful']) {
    await page.getByRole('button', { name: 'Data Deletion' }).click()
    await page.getByTestId('modal-confirm').click()
    await expect(app.toast).toHaveText(message)
  }
  await expect(app.screen('/pages/user/index').getByRole('button', { name: '0 Points' })).toBeVisible()
  await expect(page.getByRole('heading', { name: 'Amina Rahman' })).toBeVisible()
  expect(sandbox.asked('user/data/delete')[0]?.body).toEqual({ uid: 1 })

  for (const open of [go, (address: string) => app.open(address)]) {
    await open(REQUEST)
    await page.getByRole('button', { name: 'Save Draft' }).waitFor()
    await page.waitForTimeout(300)
    await expect(page.getByLabel('Product Name')).toHaveValue('')
    await open(CHAT)
    await expect(chat.getByTestId('message').first()).toBeVisible()
    await expect(chat.getByRole('textbox')).toHaveValue('')
    await expect(chat.getByText('Not sent')).toHaveCount(0)
  }
})
