import type { Page } from '@playwright/test'
import type { Sandbox } from '../sandbox/sandbox'
import { App, expect, prepareContext, test } from './app'

const LIST = '/pages/activity/goods_bargain/index'
const DETAIL = '/pages/activity/goods_bargain_details/index'
const RECORDS = '/pages/activity/bargain/index'
const START = 'bargain/start'
const HELP = 'bargain/help'

const detail = (app: App) => app.screen(DETAIL)
const result = (app: App) => app.page.getByTestId('cut')
const signIn = (app: App, uid = 1) => app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(uid), UID: uid })
/** As often as a finger can. */
const tapTenTimes = (button: ReturnType<Page['getByTestId']>) =>
  button.evaluate((element: HTMLElement) => Array.from({ length: 10 }, () => element.click()))
const count = (sandbox: Sandbox, path: string) => sandbox.asked(path).length

test('two friends cut a price together, and who began it buys at the lowest', async ({ app, browser, sandbox }) => {
  await signIn(app)
  await app.open(LIST)
  const row = app.screen(LIST).getByTestId('deal').first()
  await expect(row).toContainText('Lowest Price $6.30')
  await row.click()
  await expect(detail(app)).toContainText('$14.00 USD')
  // both are done, and nobody answers
  for (const path of [START, HELP]) sandbox.when(path, { lose: true, delay: 300, times: 1 })
  await tapTenTimes(detail(app).getByTestId('start'))
  await expect(result(app)).toContainText('You cut $')
  expect([count(sandbox, START), count(sandbox, HELP)]).toEqual([1, 1])
  await result(app).getByRole('button').click()
  await expect(detail(app).getByTestId('helper')).toHaveText([/Amina Rahman/])
  await expect(detail(app).getByTestId('start')).toHaveCount(0)

  // the friend is not signed in yet, and comes back to the very bargain
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  await prepareContext(context)
  const friend = new App(await context.newPage(), sandbox)
  const { id } = sandbox.world.bargains[0]!
  await friend.follow(`${DETAIL}?id=9&startBargainUid=1&storeBargainId=${id}`)
  await friend.signIn('13800138000', '86')
  sandbox.when(HELP, { gateway: true, times: 1 })
  await tapTenTimes(detail(friend).getByTestId('help'))
  await expect(result(friend)).toContainText('for your friend')
  await expect(result(friend)).toContainText(sandbox.world.bargains[0]!.cuts[0]!.amount.toFixed(2))
  expect(sandbox.asked(HELP).map(({ uid, body }) => [uid, body])).toEqual([
    [1, { bargainId: '9', bargainUserId: id, bargainUserUid: 1 }],
    [2, { bargainId: '9', bargainUserId: id, bargainUserUid: 1 }],
  ])
  await result(friend).getByRole('button', { name: 'I Want One Too' }).click()
  await expect(detail(friend).getByTestId('start')).toBeVisible()
  await context.close()

  await app.page.goBack()
  await row.click()
  await expect(detail(app)).toContainText('Now it is time to pay')
  await expect(detail(app)).toContainText('$6.30 USD')
  await detail(app).getByTestId('pay').click()
  await expect(app.screen('/pages/users/order_confirm/index')).toContainText('$6.30')
  expect(sandbox.asked('order/pre/order')[0]!.body.orderDetails).toEqual([
    { attrValueId: 9001, bargainId: 9, productNum: 1, productId: 9, bargainUserId: id },
  ])
})

test('whoever is refused stays the owner, sees who has helped, and can try again', async ({ app, sandbox }) => {
  await signIn(app)
  sandbox.when(START, { refuse: 'Too many at once', times: 1 })
  await app.open(`${DETAIL}?id=19&startBargainUid=undefined`)
  const start = detail(app).getByTestId('start')
  await start.click()
  await expect(app.toast).toHaveText('Too many at once')
  // an answer of its own kind: nothing happens
  sandbox.when(START, { code: 'subscribe' as unknown as number, data: {}, times: 1 })
  await start.click()
  await expect.poll(() => count(sandbox, START)).toBe(2)
  // it is begun, but the first cut fails
  sandbox.when(HELP, { refuse: 'Try again later', times: 1 })
  await expect(start).toBeEnabled()
  await start.click()
  await expect(app.toast).toHaveText('Try again later')
  await start.click()
  await expect(result(app)).toContainText('You cut $')
  expect([
    count(sandbox, START),
    count(sandbox, HELP),
    sandbox.world.bargains.filter(({ offer }) => offer.id === 19).length,
  ]).toEqual([4, 2, 1])

  // a friend finds who has helped also after a refused cut
  await signIn(app, 2)
  const { id } = sandbox.world.bargains.find(({ offer }) => offer.id === 39)!
  await app.open(`${DETAIL}?id=39&startBargainUid=1&storeBargainId=${id}`)
  const helpers = detail(app).getByTestId('helper')
  await expect(helpers).toHaveCount(3)
  await detail(app).getByRole('button', { name: 'Show All' }).click()
  await expect(helpers).toHaveCount(4)
  sandbox.when(HELP, { refuse: 'Your friend has gone', times: 1 })
  await detail(app).getByTestId('help').click()
  await expect(app.toast).toHaveText('Your friend has gone')
  await expect(helpers).toHaveCount(4)
})

test('a bargain that ends while somebody looks at it can be cut no more, whatever the phone takes for the time', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await page.addInitScript(() => {
    const { now } = Date
    Date.now = () => now() + 30 * 3_600_000
  })
  sandbox.world.bargainOffers[0]!.ends = Date.now() + 4000
  await app.open(`${DETAIL}?id=9`)
  await expect(detail(app).getByTestId('start')).toBeVisible()
  await expect(detail(app).getByRole('button', { name: 'Activity Ended' })).toBeVisible()
  await expect(detail(app).getByTestId('start')).toHaveCount(0)
  await detail(app).getByRole('button', { name: 'See Other Bargains' }).click()
  const rows = app.screen(LIST).getByTestId('deal')
  await expect(rows.first()).toContainText('Ended')
  // sold out: nobody's bargain is asked for
  const asked = count(sandbox, 'bargain/user')
  await rows.filter({ hasText: 'Sold Out' }).click()
  await expect(detail(app).getByRole('button', { name: 'Sold Out' })).toBeVisible()
  expect(count(sandbox, 'bargain/user')).toBe(asked)
})

test('the user’s own bargains lead on: to friends, to the checkout, to the payment of what was ordered', async ({
  app,
  sandbox,
}) => {
  await signIn(app)
  await app.open(RECORDS)
  const cards = app.screen(RECORDS).getByTestId('bargain')
  await expect(cards).toHaveText([
    /^Event in Progress.*Already Reduced To \$19\.05.*Continue Bargaining$/,
    /^Bargain Success.*\$3\.11.*Pay Now$/,
    /^Activity Ended.*Restart Bargain$/,
  ])
  await cards.getByRole('button', { name: 'Pay Now' }).click()
  await expect(detail(app)).toContainText('$3.11 USD')
  await detail(app).getByTestId('pay').click()
  const checkout = app.screen('/pages/users/order_confirm/index')
  await checkout.getByRole('radio', { name: 'Balance Pay' }).click()
  sandbox.when('order/pay', { refuse: 'The bank rests', times: 1 })
  await checkout.getByTestId('pay').click()
  await expect(app.toast).toHaveText('The bank rests')

  await app.open(RECORDS)
  await cards.getByRole('button', { name: 'Pay Immediately' }).click()
  // with what it costs to send it
  const sheet = app.page.getByRole('dialog')
  await expect(sheet).toContainText('$8.01 USD')
  await sheet.getByTestId('pay-yue').click()
  await expect(app.toast).toHaveText('Balance payment successful')
  await expect(cards.nth(1)).toHaveText(/^Bargain Success.*\$3\.11$/)
  expect(sandbox.world.person(1)!.record.nowMoney).toBe(48.49)
})

test('the list says what failed, and each part can be asked for again', async ({ app, sandbox }) => {
  await signIn(app)
  sandbox.when('bargain/list', { refuse: 'The market is closed', times: 1 })
  sandbox.when('bargain/header', { refuse: 'Nobody counts today', times: 1 })
  await app.open(LIST)
  const screen = app.screen(LIST)
  await screen.getByTestId('failed').getByTestId('retry').click()
  await expect(screen.getByTestId('deal').first()).toBeVisible()
  await expect(screen).toContainText('Nobody counts today')
  await screen.getByRole('button', { name: 'Retry' }).click()
  await expect(screen).toContainText('people have successfully bargained')
})

test('a group has a poster to keep; without a group the screen leads back', async ({ app, page }) => {
  await app.open('/pages/activity/poster-poster/index?type=2&id=11')
  const kept = page.waitForEvent('download')
  await app.screen('/pages/activity/poster-poster/index').getByTestId('save-poster').click()
  expect((await kept).suggestedFilename()).toBe('tesmira-poster.jpg')
  await app.open('/pages/activity/poster-poster/index?id=11')
  await expect(app.toast).toHaveText('Parameter Error')
  await expect(app.screen('/pages/index/index')).toBeVisible()
})
