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

test('to WeChat it goes with a picture of the code', async ({ app, page, sandbox }) => {
  await app.open(CASH)
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  await screen(app).getByLabel('Account').fill('amina88')
  await screen(app).getByLabel('Withdraw', { exact: true }).fill('15')
  await screen(app).getByRole('tab', { name: 'Alipay' }).click()
  await expect(screen(app).getByLabel('Account')).toHaveValue('')
  await screen(app).getByRole('tab', { name: 'WeChat' }).click()
  page.on('filechooser', chooser => void chooser.setFiles('public/static/logo.png'))
  sandbox.when('user/upload/image', { delay: 1000 })
  await screen(app).getByTestId('add-upload').click()
  await page.getByRole('dialog').getByText('Album').click()
  await submit(app).click()
  // the form is left during the upload, and opened again
  await page.evaluate(address => (location.hash = address), `${CASH}?again`)
  await expect(screen(app).getByTestId('number')).toHaveText('$120.00')
  await expect(screen(app).getByTestId('number')).toHaveText('$105.00')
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

test('a payout whose answer is lost is not sent again unasked, even after the app was closed', async ({
  app,
  page,
  sandbox,
}) => {
  const enter = async (amount: string) => {
    await screen(app).getByRole('tab', { name: 'WeChat' }).click()
    await screen(app).getByLabel('Account').fill('amina88')
    await screen(app).getByLabel('Withdraw', { exact: true }).fill(amount)
    await submit(app).click()
  }
  const question = page.getByRole('dialog')
  await app.open(CASH)
  sandbox.when(PAYOUT, { lose: true, times: 1 })
  await enter('15')
  await expect(app.toast).toContainText('It may have arrived: please check')
  // and here the user can
  await expect(screen(app).getByTestId('number')).toHaveText('$105.00')
  await enter('16')
  await expect(question).toContainText('Your withdrawal of $15.00')
  await expect(page.getByTestId('modal-confirm')).toHaveText('Send $16.00')
  await page.getByTestId('modal-cancel').click()

  // somebody else on the same phone is asked nothing
  sandbox.world.person(2)!.record.brokeragePrice = 120
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2 })
  await app.open(CASH)
  await enter('20')
  await expect(app.screen(CENTRE)).toBeVisible()

  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(CASH)
  await enter('15')
  await expect(question).toContainText('both are paid out: $15.00 and $15.00')
  expect(held(app)).toBe(105)
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(CENTRE)).toBeVisible()
  expect(held(app)).toBe(90)
})
