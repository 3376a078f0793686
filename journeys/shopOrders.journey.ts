import type { ShopOrder } from '../sandbox/shopOrders'
import type { Sandbox } from '../sandbox/sandbox'
import { expect, leaveAndReturn, waitUntilStill, test, type App } from './app'
import { simulatePhone } from './phone'
import { enableWechat, createWechatPlugin } from './wechat'

const LIST = '/pages/users/order_list/index'
const DETAIL = '/pages/order_details/index'
const LOGISTICS = '/pages/users/goods_logistics/index'
const REVIEW = '/pages/users/goods_comment_con/index'
const PAY = 'order/pay'

/** Honey and jam for 54.70 USD, not yet paid. */
const UNPAID = 'TS2026121001'
/** Scent and oil, which have arrived. */
const ARRIVED = 'TS2026121007'

const known = ({ world }: Sandbox, number: string) => world.shopOrders.find(({ orderId }) => orderId === number)!
const card = (app: App, goods: string) => app.screen(LIST).getByTestId('order').filter({ hasText: goods })
const RESULT = '/pages/order_pay_status/index'
const outcome = (app: App) => app.screen(RESULT).getByTestId('outcome')
const sheet = (app: App) => app.page.getByRole('dialog')
const openOrder = (app: App, number: string) => app.open(`${DETAIL}?order_id=${number}`)
const now = (app: App) => app.screen(DETAIL).locator('[aria-current="step"]')

test.beforeEach(async ({ app, sandbox }) => {
  sandbox.world.person(1)!.record.nowMoney = 100
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    UID: 1,
    USER_INFO: { ...sandbox.world.person(1)!.record, nowMoney: 1 },
  })
})

test('an order is paid once, followed on its way, received and reviewed; then it is completed', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('order/data', { refuse: 'Adding up', times: 1 })
  await app.open(LIST)
  await expect(app.screen(LIST).getByText('Total Spent: –')).toBeVisible()
  await app.screen(LIST).getByTestId('retry-summary').click()
  await expect(app.screen(LIST).getByText(/Total Spent: \$\d/)).toBeVisible()
  await card(app, 'Sidr honey').getByRole('button', { name: 'Pay Now' }).click()
  // more has come since the phone last knew the balance
  await expect(sheet(app).getByText('Available Balance: $100.00')).toBeVisible()
  sandbox.when(PAY, { delay: 300 })
  await sheet(app).getByTestId('pay-yue').dblclick()
  await expect(app.toast).toHaveText('Balance payment successful')
  await expect(card(app, 'Sidr honey')).toHaveCount(0)
  expect(sandbox.asked(PAY).map(({ body }) => body)).toEqual([{ orderNo: UNPAID, payType: 'yue' }])
  // what is left stands on the phone, too
  await expect.poll(() => app.stored('USER_INFO')).toMatchObject({ nowMoney: 45.3 })

  await app.screen(LIST).getByRole('tab', { name: 'Pending Shipment' }).click()
  await card(app, 'Sidr honey').getByRole('button', { name: 'View Details' }).click()
  await expect(now(app)).toHaveText('Pending Shipment')
  const order = known(sandbox, UNPAID)
  for (let step = 0; step < 5; step++) sandbox.world.hear('parcel')
  await page.goBack()
  await app.screen(LIST).getByRole('tab', { name: 'Pending Receipt' }).click()
  sandbox.when(`order/detail/${UNPAID}`, {
    change: order => ({ ...(order as ShopOrder), currency: undefined }),
    times: 1,
  })
  await card(app, 'Sidr honey').getByText('Fig jam').click()
  await expect(now(app)).toHaveText('Pending Receipt')
  await expect(app.screen(DETAIL).getByText('$54.70 USD')).toBeVisible()

  await app.screen(DETAIL).getByRole('button', { name: 'View Logistics' }).click()
  const way = app.screen(LOGISTICS).getByRole('listitem')
  await expect(way.first()).toContainText('Out for delivery')
  await page.goBack()
  // it moves on by itself when its time has come
  order.movesAt = Date.now()
  await app.screen(DETAIL).getByRole('button', { name: 'View Logistics' }).click()
  await expect(way).toHaveCount(6)
  await expect(way.first()).toContainText('Delivered')
  await page.goBack()

  await app.screen(DETAIL).getByRole('button', { name: 'Confirm Receipt' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(now(app)).toHaveText('Pending Review')
  for (const words of ['Honest honey', 'Sweet figs']) {
    await app.screen(DETAIL).getByRole('button', { name: 'Evaluate' }).first().click()
    await app.screen(REVIEW).getByRole('textbox').fill(words)
    await app.screen(REVIEW).getByTestId('submit').click()
    await expect(app.toast).toHaveText('Thank you for your review!')
    await expect(app.screen(DETAIL)).toBeVisible()
  }
  await expect(now(app)).toHaveText('Completed')
  // it stands there once
  await page.goBack()
  await expect(app.screen(LIST)).toBeVisible()
})

test('an order that is paid does not pass for another one that its buyer looks at meanwhile', async ({
  app,
  page,
  sandbox,
}) => {
  const open = (goods: string) => card(app, goods).getByRole('button', { name: 'Pay Now' }).click()
  await app.open(LIST)
  // closed before the payment begins: there is none
  sandbox.when(`order/detail/${UNPAID}`, { delay: 1500, times: 1 })
  await open('Sidr honey')
  await sheet(app).getByTestId('pay-yue').click()
  await page.goBack()
  await open('tea set')
  await expect(app.toast).toHaveText('Payment cancelled: $54.70')
  await expect(sheet(app).getByTestId('pay-yue')).toBeEnabled()
  await page.goBack()

  // opened again, the sheet waits for another tap
  sandbox.when(`order/detail/${UNPAID}`, { delay: 2500, times: 1 })
  await open('Sidr honey')
  await sheet(app).getByTestId('pay-yue').click()
  await page.goBack()
  await open('Sidr honey')
  await expect(app.toast).toHaveText('Payment cancelled')
  await expect(sheet(app).getByTestId('pay-yue')).toBeEnabled()
  expect(sandbox.asked(PAY)).toEqual([])

  // nor does a closed sheet speak of a balance that is too low
  await expect(app.toast).toBeHidden()
  const { record } = sandbox.world.person(1)!
  record.nowMoney = 20
  await page.goBack()
  await open('Sidr honey')
  await expect(sheet(app).getByText('$20.00')).toBeVisible()
  sandbox.when('user', { delay: 2500, times: 1 })
  await sheet(app).getByTestId('pay-yue').click()
  await page.goBack()
  await expect(app.toast).toHaveText('Payment cancelled')
  record.nowMoney = 100

  sandbox.when(PAY, { delay: 2500 })
  await open('Sidr honey')
  await sheet(app).getByTestId('pay-yue').click()
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(1)
  await page.goBack()
  await open('tea set')
  await expect(app.toast).toHaveText('Balance payment successful: $54.70')
  await expect(sheet(app).getByText('$68.90 USD')).toBeVisible()
  await expect(sheet(app).getByTestId('pay-yue')).toBeEnabled()

  // paid on another phone: closing the sheet does not cancel that
  const teaSet = sandbox.world.shopOrders.find(({ payPrice }) => payPrice === 68.9)!
  teaSet.paid = true
  sandbox.when(`order/detail/${teaSet.orderId}`, { delay: 1000, times: 1 })
  await sheet(app).getByTestId('pay-yue').click()
  await page.goBack()
  await expect(app.toast).toHaveText('Payment successful')
})

test('an impatient thumb neither pays nor cancels: all but its first tap fall on a question that nobody has read', async ({
  app,
  page,
  sandbox,
}) => {
  await openOrder(app, UNPAID)
  const detail = app.screen(DETAIL)
  for (const name of ['Pay Now', 'Cancel Order']) {
    const button = detail.getByRole('button', { name })
    await waitUntilStill(button)
    // on this machine's clock the other taps could come late: they fall in the page itself, on what is there by then
    const others = button.evaluate(async (first: HTMLElement) => {
      const frame = () => new Promise(requestAnimationFrame)
      while (!document.querySelector('[role="dialog"] button')) await frame()
      for (let taps = 0; taps < 3; taps++) {
        await new Promise(done => setTimeout(done, taps ? 250 : 150))
        const { x, y, width, height } = (
          document.querySelector('[data-test="modal-confirm"], [data-test="pay-yue"]') ?? first
        ).getBoundingClientRect()
        const hit = document.elementFromPoint(x + width / 2, y + height / 2)
        ;(hit ?? first).dispatchEvent(new PointerEvent('pointerdown', { bubbles: true }))
        if (hit instanceof HTMLElement) hit.click()
      }
    })
    const { x, y, width, height } = (await button.boundingBox())!
    await page.touchscreen.tap(x + width / 2, y + height / 2)
    await others
    await page.waitForTimeout(600)
    await expect(sheet(app)).toBeVisible()
    await page.goBack()
    await expect(sheet(app)).toHaveCount(0)
  }
  expect([...sandbox.asked(PAY), ...sandbox.asked('order/cancel')]).toEqual([])
})

test('a payment that fails says why, whatever comes back, and the order tells whether it is paid', async ({
  app,
  sandbox,
}) => {
  await openOrder(app, UNPAID)
  const pay = app.screen(DETAIL).getByRole('button', { name: 'Pay Now' })
  const by = async (channel: 'yue' | 'weixin') => {
    await pay.click()
    await sheet(app).getByTestId(`pay-${channel}`).click()
  }
  for (const [event, says] of [
    [{ refuse: 'The bank is resting' }, 'The bank is resting'],
    [{ data: { payType: 'shells' } }, 'Payment failed'],
  ] as const) {
    sandbox.when(PAY, { ...event, times: 1 })
    await by('yue')
    await expect(app.toast).toHaveText(says)
    await expect(sheet(app)).toHaveCount(0)
  }
  sandbox.when(PAY, { body: '<h1>Bad Gateway</h1>', times: 1 })
  await by('yue')
  await expect(outcome(app)).toHaveText('Processing payment')
  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await app.screen(DETAIL).getByRole('button', { name: 'Cancel Order' }).click()
  await expect(app.toast).toHaveText('Processing payment')
  await expect(app.page.getByTestId('modal')).toHaveCount(0)
  // closing the sheet before a second payment begins does not cancel the first one
  sandbox.when(`order/detail/${UNPAID}`, { delay: 1000, times: 1 })
  await by('yue')
  await app.page.goBack()
  await app.page.waitForTimeout(1500)
  expect(await app.toasts()).not.toContain('Payment cancelled')
  // nobody knows what became of it. A browser leaves the order to be paid in WeChat later
  await by('weixin')
  await expect(app.page.getByTestId('modal')).toContainText('you pay both')
  await app.page.getByTestId('modal-confirm').click()
  await expect(sheet(app)).toHaveCount(0)
  await expect(app.toast).toHaveText('Processing payment')
  await expect(now(app)).toHaveText('Processing payment')

  sandbox.world.person(1)!.record.nowMoney = 20
  const asked = sandbox.asked(PAY).length
  await pay.click()
  await expect(sheet(app).getByText('$20.00')).toBeVisible()
  await sheet(app).getByTestId('pay-yue').click()
  await expect(app.toast).toHaveText('Insufficient balance!')
  expect(sandbox.asked(PAY)).toHaveLength(asked)

  // taken, but its answer is lost
  sandbox.world.person(1)!.record.nowMoney = 54.7
  await sheet(app).getByRole('button', { name: 'Close' }).click()
  await pay.click()
  await expect(sheet(app).getByText('Available Balance: $54.70')).toBeVisible()
  sandbox.when(PAY, { lose: true, times: 1 })
  await sheet(app).getByTestId('pay-yue').click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  await app.page.goBack()
  await expect(now(app)).toHaveText('Pending Shipment')
})

test('paid in WeChat on a phone, an order is on view as paid though the shop hears of it late', async ({
  app,
  page,
  sandbox,
}) => {
  const pay = () => void setTimeout(() => (known(sandbox, UNPAID).paid = true), 1500)
  await simulatePhone(page, 'android', { CapacitorWechat: createWechatPlugin({ pay }) })
  await enableWechat(page)
  await openOrder(app, UNPAID)
  // WeChat does not open after the sheet was closed
  sandbox.when(PAY, { delay: 1000, times: 1 })
  await app.screen(DETAIL).getByRole('button', { name: 'Pay Now' }).click()
  await sheet(app).getByTestId('pay-weixin').click()
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(1)
  await page.goBack()
  await expect(app.toast).toHaveText('Payment cancelled')
  await app.screen(DETAIL).getByRole('button', { name: 'Pay Now' }).click()
  await sheet(app).getByTestId('pay-weixin').click()
  await expect(outcome(app)).toHaveText('Processing payment')
  sandbox.when(`order/detail/${UNPAID}`, { refuse: 'Busy', times: 1 })
  await expect(outcome(app)).toHaveText('Payment Successful')
  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await expect(now(app)).toHaveText('Pending Shipment')
})

test('orders are cancelled and deleted only by who means it, and what happened is said', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(LIST)
  const cancel = card(app, 'Sidr honey').getByRole('button', { name: 'Cancel Order' })
  await cancel.click()
  await page.getByRole('button', { name: 'Keep Order' }).click()
  sandbox.when('order/cancel', { refuse: 'Just a moment', times: 1 })
  await cancel.click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Just a moment')
  await cancel.click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Cancelled Successfully')
  await expect(card(app, 'Sidr honey')).toHaveCount(0)
  expect(sandbox.asked('order/cancel')).toHaveLength(2)
  await expect(app.screen(LIST).getByRole('tab', { name: 'Pending Payment' })).toContainText('1')

  await app.open(`${LIST}?status=4`)
  const completed = app.screen(LIST).getByTestId('order').first()
  const words = await completed.textContent()
  await completed.getByRole('button', { name: 'Delete Order' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Order removed')
  await expect(completed).not.toHaveText(words!)

  // what it was made of is no longer sold
  const order = known(sandbox, 'TS2026121014')
  sandbox.world.goods.find(({ id }) => id === order.orderInfoList[0]!.productId)!.withdrawn = true
  await openOrder(app, order.orderId)
  await app.screen(DETAIL).getByRole('button', { name: 'Buy Again' }).click()
  await expect(app.toast).toHaveText('This product is no longer available')
  // the second attempt succeeds before the order has loaded again after the first
  sandbox.when('order/del', { refuse: 'Just a moment', times: 1 })
  sandbox.when(`order/detail/${order.orderId}`, { delay: 3000, times: 1 })
  await app.screen(DETAIL).getByRole('button', { name: 'Delete Order' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Just a moment')
  await app.screen(DETAIL).getByRole('button', { name: 'Delete Order' }).click()
  const reloaded = page.waitForResponse('**/order/detail/**')
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Order removed')
  // below the message, the order stays until its page closes, although the server no longer has it
  await reloaded
  await page.waitForTimeout(200)
  await expect(app.screen(DETAIL).getByRole('button', { name: 'Buy Again' })).toBeVisible()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await openOrder(app, 'TS2026121013')
  await app.screen(DETAIL).getByRole('button', { name: 'Buy Again' }).dblclick()
  await expect(app.screen('/pages/users/order_confirm/index').getByTestId('pay')).toBeVisible()
  expect(sandbox.asked('order/pre/order')).toHaveLength(2)
})

test('where only the answer is lost, an order is received, reviewed and cancelled all the same', async ({
  app,
  page,
  sandbox,
}) => {
  for (const call of ['order/take', 'order/comment', 'order/cancel']) sandbox.when(call, { lose: true, times: 1 })
  const detail = app.screen(DETAIL)
  await openOrder(app, 'TS2026121005')
  await detail.getByRole('button', { name: 'Confirm Receipt' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Receipt confirmed')
  await detail.getByRole('button', { name: 'Evaluate' }).first().click()
  await app.screen(REVIEW).getByRole('textbox').fill('Soft and sweet')
  await app.screen(REVIEW).getByTestId('submit').click()
  await expect(app.toast).toHaveText('Thank you for your review!')
  await expect(detail.getByText('Evaluated')).toBeVisible()

  await openOrder(app, UNPAID)
  await detail.getByRole('button', { name: 'Cancel Order' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Cancelled Successfully')
  // it has no page any more, also for a user who has opened another one meanwhile
  await detail.getByText('Fig jam').click()
  await expect(page.locator(`[data-page="${DETAIL}"]`)).toHaveCount(0)
  await expect(app.screen('/pages/goods_details/index')).toBeVisible()
})

test('an order that is not to be had gives way to those that are', async ({ app, page, sandbox }) => {
  await openOrder(app, 'TS0')
  await expect(app.toast).toHaveText('You have no order with this number')
  await expect(app.screen(LIST)).toBeVisible()
  await page.goBack()
  await expect(app.screen('/pages/index/index')).toBeVisible()

  // the list that it was opened from comes back to view
  await app.open(LIST)
  sandbox.when(`order/detail/${UNPAID}`, { refuse: 'Not today' })
  await card(app, 'Sidr honey').getByText('Fig jam').click()
  await expect(app.toast).toHaveText('Not today')
  await expect(app.screen(LIST)).toBeVisible()
  await page.goBack()
  await expect(app.screen('/pages/index/index')).toBeVisible()

  // phones cut the requests of an app in the background
  sandbox.calm(`order/detail/${UNPAID}`)
  sandbox.when(`order/detail/${UNPAID}`, { delay: 1000, lose: true, times: 1 })
  const isAsked = page.waitForRequest('**/order/detail/**')
  await openOrder(app, UNPAID)
  await isAsked
  await leaveAndReturn(page)
  await expect(now(app)).toBeVisible()

  // one that is on view stays while the shop is busy, until it turns out to be cancelled on another phone
  sandbox.when(`order/detail/${UNPAID}`, { refuse: 'Busy', times: 1 })
  const isRefused = page.waitForResponse('**/order/detail/**')
  await leaveAndReturn(page)
  await isRefused
  await app.screen(DETAIL).getByRole('button', { name: 'Cancel Order' }).click()
  const { shopOrders } = sandbox.world
  shopOrders.splice(shopOrders.indexOf(known(sandbox, UNPAID)), 1)
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(LIST)).toBeVisible()
  await expect(app.toast).toHaveText('You have no order with this number')
})

test('what is picked up has a code to show, in digits where its picture does not come', async ({ app, sandbox }) => {
  const code = app.screen(DETAIL).getByTestId('pickup-code')
  await openOrder(app, 'TS2026121004')
  await expect(now(app)).toHaveText('Pending Pickup')
  await expect(code.locator('img')).toBeVisible()
  sandbox.when('qrcode/str2base64', { refuse: 'Out of ink' })
  await openOrder(app, 'TS2026121004')
  await expect(code).toHaveText(/^\d{8}$/)
  await expect(code.locator('img')).toHaveCount(0)
})

test('orders without lines, with sixty and with goods that are gone can all be read', async ({ app, sandbox }) => {
  const [first, second] = sandbox.world.shopOrders as [ShopOrder, ShopOrder]
  first.orderInfoList = Array.from({ length: 60 }, () => ({
    ...first.orderInfoList[0]!,
    productId: 999,
    productName: 'A lamp of former times',
  }))
  Object.assign(second, { orderInfoList: [], couponId: 7, couponPrice: 12, useIntegral: 500, deductionPrice: 5 })
  await app.open(LIST)
  await expect(card(app, 'A lamp of former times')).toContainText('Total 60 items')
  await card(app, 'A lamp of former times').getByText('+ 57').click()
  await app.screen(DETAIL).getByText('A lamp of former times').last().click()
  await expect(app.screen('/pages/goods_details/index').getByText('This product is no longer available')).toBeVisible()
  await openOrder(app, second.orderId)
  await expect(now(app)).toHaveText('Pending Payment')
  await expect(app.screen(DETAIL).getByText('Coupon Deduction').locator('..')).toContainText('-$12.00')
})

test('after a refused refund an order is followed, received and reviewed like any other', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(`${LIST}?status=2`)
  await card(app, 'Refund Rejected').getByRole('button', { name: 'View Details' }).click()
  const detail = app.screen(DETAIL)
  await expect(detail.getByText('Reason for rejection: The seal has been opened')).toBeVisible()
  await expect(now(app)).toHaveText('Pending Receipt')
  await expect(detail.getByRole('button', { name: 'View Logistics' })).toBeVisible()
  await expect(detail.getByRole('button', { name: 'Request Refund' })).toHaveCount(0)
  // the order stays on the screen while the server is too busy for anything
  const { path } = sandbox.calls.findLast(call => call.path.startsWith('order/detail/'))!
  for (const busy of ['order/take', path]) sandbox.when(busy, { refuse: 'Busy' })
  await detail.getByRole('button', { name: 'Confirm Receipt' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Busy')
  await page.waitForTimeout(500)
  for (const busy of ['order/take', path]) sandbox.calm(busy)
  await detail.getByRole('button', { name: 'Confirm Receipt' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(detail.getByRole('button', { name: 'Evaluate' })).toBeVisible()
  await page.goBack()
  await app.screen(LIST).getByRole('tab', { name: 'Pending Review' }).click()
  await card(app, 'Refund Rejected').getByRole('button', { name: 'Review' }).click()
  await expect(now(app)).toHaveText('Pending Review')
})

test('on a narrow phone all that can be done with an order has room, with long words too', async ({ app, page }) => {
  await app.store({ locale: 'ms-MY' })
  await page.setViewportSize({ width: 320, height: 568 })
  for (const number of ['TS2026121002', 'TS2026121005', 'TS2026121009']) {
    await openOrder(app, number)
    const actions = app.screen(DETAIL).locator('footer button')
    await expect(actions.nth(2)).toBeVisible()
    for (const action of await actions.all()) await expect(action).toBeInViewport({ ratio: 1 })
  }

  // Turkish has the longest words among the steps
  await app.store({ locale: 'tr-TR' })
  await page.setViewportSize({ width: 360, height: 640 })
  await openOrder(app, 'TS2026121002')
  const steps = app
    .screen(DETAIL)
    .getByRole('listitem')
    .filter({ hasText: /^(Ödeme|Hazır|Kargoda|Yorum|Tamam)/ })
  await expect(steps).toHaveCount(5)
  const titles = await steps.evaluateAll(items =>
    items.map(item => item.firstElementChild!.getBoundingClientRect()).map(({ left, right }) => ({ left, right })),
  )
  const card = (await steps.first().locator('..').boundingBox())!
  for (const [index, { right }] of titles.entries())
    expect(right).toBeLessThan((titles[index + 1]?.left ?? card.x + card.width) - 1)
})

test('of five hundred orders no more is loaded than is looked at', async ({ app, sandbox }) => {
  const { shopOrders } = sandbox.world
  const sample = known(sandbox, UNPAID)
  for (let id = 1; id <= 500; id++) shopOrders.push({ ...sample, id, orderId: `MANY${id}` })
  await app.open(LIST)
  await expect(app.screen(LIST).getByRole('tab', { name: 'Pending Payment' })).toContainText('502')
  await expect(app.screen(LIST).getByTestId('order').first()).toBeVisible()
  expect(sandbox.asked('order/list')).toHaveLength(1)
  expect(await app.screen(LIST).getByTestId('order').count()).toBeLessThan(20)
})

test('a review needs words, keeps them when it fails, and is sent once with its photos', async ({
  app,
  page,
  sandbox,
}) => {
  const { orderId, id } = known(sandbox, ARRIVED)
  sandbox.when('order/product', { refuse: 'Busy', times: 1 })
  await app.open(`${REVIEW}?unique=8001&orderId=${orderId}&id=${id}`)
  const form = app.screen(REVIEW)
  await expect(form.getByText('Busy')).toBeVisible()
  const send = form.getByTestId('submit')
  await send.click()
  await expect(form.getByRole('alert').last()).toHaveText('Please write what you think of it')
  await form.getByRole('textbox').fill('Lasts all day')
  await form.getByRole('radiogroup', { name: 'Service' }).getByRole('radio').nth(3).click()
  await form.getByTestId('add-upload').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: /album/i }).click()
  await (await chooser).setFiles('public/static/logo.png')
  await expect(form.getByTestId('upload')).toHaveAttribute('data-state', 'sent')

  sandbox.when('order/comment', { refuse: 'Too many reviews right now', times: 1 })
  await send.click()
  await expect(app.toast).toHaveText('Too many reviews right now')
  await expect(form.getByRole('textbox')).toHaveValue('Lasts all day')
  // whoever leaves it on its way, and writes another, has sent one
  sandbox.when('order/comment', { delay: 1500 })
  await send.dblclick()
  await expect.poll(() => sandbox.asked('order/comment')).toHaveLength(2)
  await page.evaluate(address => (location.hash = address), `${REVIEW}?unique=8001&orderId=${orderId}&id=${id}&again=1`)
  await expect(form.getByRole('textbox')).toHaveValue('')
  await form.getByRole('textbox').fill('Lasts two days')
  await send.click()
  await expect(app.toast).toHaveText('You have sent this before, and it has arrived. Nothing was sent again.')
  const [, ...sent] = sandbox.asked('order/comment')
  expect(sent.map(({ body }) => body)).toEqual([
    {
      comment: 'Lasts all day',
      productScore: '',
      serviceScore: 4,
      pics: '["/pictures/sent/0"]',
      productId: 8,
      orderNo: ARRIVED,
      unique: 8001,
      sku: 'Oud,6 ml',
    },
  ])
  await app.open('/pages/users/goods_comment_list/index?productId=8')
  await expect(page.getByText('Lasts all day')).toBeVisible()
})

test('a tracking service that is away can be asked again, and one that knows nothing yet says so', async ({
  app,
  sandbox,
}) => {
  const call = 'order/express/TS2026121005'
  sandbox.when(call, { refuse: 'The courier does not answer' })
  await app.open(`${LOGISTICS}?orderId=TS2026121005`)
  const screen = app.screen(LOGISTICS)
  await expect(screen.getByText('The courier does not answer')).toBeVisible()
  sandbox.when(call, { change: parcel => ({ ...(parcel as object), express: undefined }) })
  await screen.getByTestId('retry').click()
  await expect(screen.getByText('No news from the courier yet')).toBeVisible()
  await expect(screen.getByText('Delivery Company:')).toBeVisible()
})
