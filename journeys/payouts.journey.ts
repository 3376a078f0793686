import { App, expect, test } from './app'

const CASH = '/pages/users/user_cash/index'
const CENTRE = '/pages/users/user_spread_user/index'
const PAYOUT = 'promoter/payout'

const screen = (app: App) => app.screen(CASH)
const submit = (app: App) => screen(app).getByTestId('submit')
const held = ({ sandbox }: App) => sandbox.world.person(1)!.record.brokeragePrice

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.world.person(1)!.record.brokeragePrice = 120
})

test('commission is paid out to a card once, after all that is missing was named', async ({ app, page, sandbox }) => {
  sandbox.when('promoter/payout/banks', { refuse: 'The banks are closed', times: 1 })
  // only the server's menu leads here
  await app.open('/pages/user/index')
  await app.screen('/pages/user/index').getByRole('button', { name: 'Withdraw' }).click()
  await expect(screen(app).getByTestId('number')).toHaveText('$120.00')
  await expect(screen(app).getByText('The banks are closed')).toBeVisible()
  await submit(app).click()
  await expect(app.toast).toHaveText("Please enter the card holder's name")
  await screen(app).getByTestId('retry-banks').click()
  await screen(app).getByLabel('Card Holder').fill('Amina Rahman')
  await screen(app).getByLabel('Card Number').fill('6222 0000 1234')
  await screen(app).getByRole('button', { name: 'Please select a bank' }).click()
  await page.getByRole('dialog').getByText('Bank Islam').click()
  await page.getByRole('dialog').getByText('Done').click()
  const amount = screen(app).getByLabel('Withdraw', { exact: true })
  await amount.fill('9.99')
  await submit(app).click()
  await expect(screen(app).getByRole('alert')).toHaveText('Withdrawal amount cannot be less than $10.00')
  await amount.fill('500')
  await submit(app).click()
  await expect(app.toast).toHaveText('You do not have that much commission yet')
  await amount.fill('20.5')
  sandbox.when(PAYOUT, { delay: 300 })
  await submit(app).dblclick()
  await expect(app.toast).toHaveText('Withdrawal requested')
  await expect(screen(app).getByRole('alert')).toHaveCount(0)
  await expect(app.screen(CENTRE)).toBeVisible()
  expect(
    sandbox
      .asked(PAYOUT)
      .slice(1)
      .map(({ body }) => body),
  ).toEqual([
    { extractType: 'bank', name: 'Amina Rahman', cardum: '622200001234', bankName: 'Bank Islam', money: '20.5' },
  ])

  // somebody decides
  expect(held(app)).toBe(99.5)
  sandbox.world.hear(`payout refused ${sandbox.world.promotion.payouts[0]!.id}`)
  expect(held(app)).toBe(120)
})

test('to WeChat it goes with a picture of the code; an answer that is lost pays nobody twice', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(CASH)
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('15')
  await screen(app).getByRole('tab', { name: 'Alipay' }).click()
  await expect(screen(app).getByLabel('Account')).toHaveValue('')
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  page.on('filechooser', chooser => void chooser.setFiles('public/static/logo.png'))
  await screen(app).getByTestId('add-upload').click()
  await page.getByRole('dialog').getByText('Album').click()
  await expect(screen(app).locator('[data-state="sent"]')).toBeVisible()
  sandbox.when(PAYOUT, { lose: true, times: 1 })
  await submit(app).click()
  await expect(app.screen(CENTRE)).toBeVisible()
  expect(sandbox.asked(PAYOUT).map(({ body }) => body)).toEqual([
    {
      extractType: 'weixin',
      name: 'amina88',
      wechat: 'amina88',
      money: '15',
      qrcodeUrl: expect.stringContaining('/pictures/sent/'),
    },
  ])
  expect(held(app)).toBe(105)
})

test('a payout that nobody can tell of is not sent again unasked, and its user hears of it later', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(CASH)
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('15')
  sandbox.when(PAYOUT, { gateway: true, times: 1 })
  const PAYOUTS = 'promoter/payouts'
  sandbox.when(PAYOUTS, { times: 1 })
  sandbox.when(PAYOUTS, { drop: true, times: 99 })
  await submit(app).click()
  await expect(app.toast).toContainText('it may have arrived', { timeout: 25_000 })
  // another amount does not go out over it
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('16')
  await submit(app).click()
  const told = page.getByRole('dialog')
  await expect(told).toContainText('Withdrawal of $15.00')
  await expect(told).toContainText('Nobody can tell yet')
  await expect(page.getByTestId('modal-confirm')).toHaveText('Send $16.00')
  await page.getByTestId('modal-cancel').click()
  await expect(submit(app)).toBeEnabled()
  expect((await app.toasts()).at(-1)).toContain('it may have arrived')
  await expect(screen(app).getByLabel('Withdraw', { exact: true })).toHaveValue('16')
  expect([sandbox.asked(PAYOUT).length, held(app)]).toEqual([1, 105])

  // somebody else on the same phone hears nothing of it
  sandbox.calm(PAYOUTS)
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2 })
  await app.open(CASH)
  await expect(screen(app).getByTestId('number')).toBeVisible()
  await page.waitForLoadState('networkidle')
  await expect(told).toHaveCount(0)
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(CASH)
  await expect(told).toContainText('but it has arrived')
  await page.getByTestId('modal-confirm').click()
  await expect(told).toHaveCount(0)
  await app.open(CASH)
  await expect(screen(app).getByTestId('number')).toHaveText('$105.00')
  await expect(told).toHaveCount(0)

  // the app is closed while the server is still at work
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('20')
  sandbox.when(PAYOUT, { delay: 3000, times: 1 })
  await submit(app).click()
  await expect.poll(() => sandbox.asked(PAYOUT)).toHaveLength(2)
  await app.open(CASH)
  await expect(told).toContainText('but it has arrived')
  expect(held(app)).toBe(85)
})

test('who logs out while a payout is about to leave does not have it paid by whoever signs in next', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.world.person(2)!.record.brokeragePrice = 120
  await app.open(CASH)
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('15')
  const givenUp = page.waitForEvent('requestfailed', request => request.url().includes('promoter/payouts'))
  sandbox.when('promoter/payouts', { delay: 7000, times: 1 })
  await submit(app).click()
  await expect.poll(() => sandbox.asked('promoter/payouts')).toHaveLength(1)
  await page.evaluate(() => (location.hash = '/pages/users/user_info/index'))
  await page.getByRole('button', { name: 'Log Out' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await page.evaluate(() => (location.hash = '/pages/users/login/index'))
  await app.signIn('13800138000', '86')
  await expect.poll(() => app.stored('UID')).toBe(2)
  await givenUp
  await page.waitForTimeout(300)
  expect(sandbox.asked(PAYOUT)).toEqual([])
})

test('a payout that the server is still working on is not sent again unasked', async ({ app, page, sandbox }) => {
  await app.open(CASH)
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('15')
  sandbox.when(PAYOUT, { gateway: true, late: 15_000, times: 1 })
  await submit(app).click()
  await expect(app.toast).toContainText('it may have arrived', { timeout: 25_000 })
  await submit(app).click()
  const question = page.getByRole('dialog')
  await expect(question).toContainText('Nobody can tell yet')
  await page.getByTestId('modal-cancel').click()
  await expect.poll(() => held(app)).toBe(105)
  await app.open(CASH)
  await expect(question).toContainText('but it has arrived')
  expect(sandbox.asked(PAYOUT)).toHaveLength(1)
})
