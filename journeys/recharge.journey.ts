import type { Sandbox } from '../sandbox/sandbox'
import { expect, test, type App } from './app'
import { simulatePhone } from './phone'
import { cancelInWechat, enableWechat, createWechatPlugin } from './wechat'

const RECHARGE = '/pages/users/user_payment/index'
const WALLET = '/pages/users/user_money/index'
const MEMBER = '/pages/users/user_vip/index'

const button = (app: App) => app.screen(RECHARGE).getByTestId('submit')
const balance = (app: App) => app.screen(RECHARGE).getByTestId('balance')
const recharges = (sandbox: Sandbox) =>
  sandbox
    .asked('wallet/recharge')
    .filter(({ method }) => method === 'POST')
    .map(({ body }) => body)

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
})

test('a balance is recharged once, by an offer or by any sound amount, and shows what has come', async ({
  app,
  sandbox,
}) => {
  sandbox.when('wallet/recharge', { refuse: 'The bank is resting', times: 1 })
  await app.open(RECHARGE)
  const screen = app.screen(RECHARGE)
  await expect(button(app)).toBeDisabled()
  await screen.getByTestId('retry').click()
  await expect(balance(app)).toHaveText('$56.50')
  await screen.getByRole('radio', { name: '$50 $2 bonus' }).click()
  sandbox.when('wallet/recharge', { delay: 300, times: 1 })
  await button(app).dblclick()
  await expect(app.toast).toHaveText('Once your payment has arrived, you will find it in your balance.')
  expect(recharges(sandbox)).toEqual([{ id: 2, price: 50 }])
  await expect(balance(app)).toHaveText('$108.50')

  await screen.getByRole('radio', { name: 'Other amount' }).click()
  const field = screen.getByLabel('Please enter an amount')
  await button(app).click()
  for (const [typed, fault] of [
    ['', 'The recharge amount must be a number'],
    ['ten', 'The recharge amount must be a number'],
    ['0', 'The recharge amount must be greater than 0'],
    ['50000.01', 'The maximum recharge amount is $50,000'],
  ] as const) {
    await field.fill(typed)
    await expect(screen.getByRole('alert')).toHaveText(fault)
  }
  expect(recharges(sandbox)).toHaveLength(1)
  await field.fill('١٢٫٥')
  sandbox.when('wallet/recharge', { data: { payType: 'cheque' }, times: 1 })
  await button(app).click()
  await expect(app.toast).toHaveText('Payment failed')
  await expect(field).toHaveValue('١٢٫٥')
  await button(app).click()
  await expect(balance(app)).toHaveText('$121.00')
  expect(recharges(sandbox).slice(1)).toEqual(Array(2).fill({ id: 0, price: 12.5 }))

  // nobody is asked to pay again while the money may be on its way
  await field.fill('12.5')
  sandbox.when('wallet/recharge', { gateway: true, times: 1 })
  await button(app).click()
  await expect(app.toast).toContainText('It may have arrived: please check')
  await expect(balance(app)).toHaveText('$133.50')
})

test('on a phone WeChat takes the money for a recharge; whoever declines can begin again', async ({
  app,
  page,
  sandbox,
}) => {
  let isRefused = true
  let paymentCount = 0
  const pay = () => {
    paymentCount++
    if (isRefused) cancelInWechat.android()
  }
  await simulatePhone(page, 'android', { CapacitorWechat: createWechatPlugin({ pay }) })
  await enableWechat(page)
  await app.open(RECHARGE)
  await button(app).click()
  await expect(app.toast).toHaveText('Payment failed')
  isRefused = false
  await button(app).click()
  await expect(app.toast).toHaveText('Payment successful')

  // WeChat does not open after the user has left
  sandbox.when('wallet/recharge', { delay: 1000, times: 1 })
  await button(app).click()
  await expect.poll(() => recharges(sandbox)).toHaveLength(3)
  await page.goBack()
  await page.waitForTimeout(1500)
  expect(paymentCount).toBe(2)
})

test('commission moves into the balance once, and ends in the wallet', async ({ app, page, sandbox }) => {
  sandbox.world.person(1)!.record.brokeragePrice = 12
  await app.open(RECHARGE)
  const screen = app.screen(RECHARGE)
  await screen.getByRole('tab', { name: 'Commission Transfer' }).click()
  const field = screen.getByLabel('Please enter an amount')
  await field.fill('-5')
  await button(app).click()
  await expect(screen.getByRole('alert')).toHaveText('Please enter an amount')
  await field.fill('500')
  await button(app).click()
  await page.getByTestId('modal-cancel').click()
  await expect(app.toast).toHaveText('Cancelled')
  await button(app).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('You have less commission than that')
  await expect(screen.getByText('Current commission')).toContainText('$12.00')

  await field.fill('7.5')
  await button(app).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(WALLET)).toBeVisible()
  const { nowMoney, brokeragePrice } = sandbox.world.person(1)!.record
  expect([nowMoney, brokeragePrice, sandbox.asked('wallet/transfer').length]).toEqual([64, 4.5, 2])
  // payments know of it at once
  await expect.poll(async () => (await app.stored('USER_INFO'))?.nowMoney).toBe(64)
})

test('members see how far they have come and how to go on', async ({ app, sandbox }) => {
  sandbox.when('member/levels', { refuse: 'Not now', times: 1 })
  await app.open(MEMBER)
  const screen = app.screen(MEMBER)
  await screen.getByTestId('retry').click()
  await expect(screen.getByTestId('fill')).toHaveAttribute('style', /52\.5%|width: 52/)
  await expect(screen.locator('[aria-current="step"]')).toHaveText('100')
  await screen.getByTestId('record').first().scrollIntoViewIfNeeded()
  await expect(screen.getByTestId('record').filter({ hasText: 'Returned' })).toContainText('-19')
  sandbox.world.book(1, 'experience', 700, 'A present')
  await screen.getByRole('button', { name: 'Earn Now' }).last().click()
  await expect(app.screen('/pages/goods_cate/goods_cate')).toBeVisible()
  await app.page.goBack()
  await expect(screen.getByTestId('record').first()).toContainText('A present')
  await expect(screen.getByTestId('number')).toHaveText('1,040')
})
