import type { Sandbox } from '../sandbox/sandbox'
import { App, expect, test } from './app'
import { simulatePhone } from './phone'
import { cancelInWechat, enableWechat, neverAnswer, createWechatPlugin } from './wechat'

const CHECKOUT = '/pages/users/order_confirm/index'
const RESULT = '/pages/order_pay_status/index'
const CALLBACK = '/pages/paypal/callback/index'
const DETAIL = '/pages/users/ai_order_detail/index'
const ORDERS = '/pages/users/ai_order_list/index'
const CAPTURE = 'orders/payment/paypal/capture'
const PREPARE = 'orders/payment/unified-order'

/** A tour that was booked and not yet paid: 3354 USD for two adults and a child. */
const TOUR = 70010

test.beforeEach(({ app, sandbox }) => app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 }))

const stateOf = (sandbox: Sandbox, id = TOUR) => sandbox.world.orders.find(({ orderId }) => orderId === id)!.orderStatus
const outcome = (app: App) => app.screen(RESULT).getByTestId('outcome')

/** Opens the checkout and pays; gives PayPal's page, which opens beside the app and leads back into it. */
async function pay(app: App, id = TOUR) {
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=${id}`)
  const button = app.screen(CHECKOUT).getByTestId('pay')
  const [paypal] = await Promise.all([app.page.waitForEvent('popup'), button.dblclick()])
  return new App(paypal, app.sandbox)
}

test('a tour is paid once: after the payer has agreed at PayPal the order says so on every screen', async ({
  app,
  sandbox,
}) => {
  // the currency of the screen before counts only for an order without one
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=${TOUR}&currency=CNY`)
  const checkout = app.screen(CHECKOUT)
  await expect(checkout.getByText('2 adults, 1 child')).toBeVisible()
  await expect(checkout.getByText('$3,354.00 USD')).toBeVisible()
  await checkout.getByLabel('Please enter a remark (optional)').fill('A room on the ground floor, please')
  sandbox.when(PREPARE, { delay: 300 })
  const [popup] = await Promise.all([app.page.waitForEvent('popup'), checkout.getByTestId('pay').dblclick()])
  const paypal = new App(popup, sandbox)
  await expect(outcome(app)).toHaveText('Processing payment')
  expect(sandbox.asked(PREPARE).map(({ body }) => body)).toEqual([
    {
      orderId: TOUR,
      paymentMethod: 'paypal',
      currency: 'USD',
      amount: 3354,
      description: '旅游产品预订: Istanbul and Cappadocia, from mosque to balloon',
      returnUrl: null,
      cancelUrl: null,
      remark: 'A room on the ground floor, please',
    },
  ])

  await paypal.page.getByRole('link', { name: 'Pay' }).click()
  await expect(outcome(paypal)).toHaveText('Payment Successful')
  // the screen that waited has asked again by itself
  await expect(outcome(app)).toHaveText('Payment Successful')

  // PayPal's way back, taken once more, takes no money
  await paypal.follow(`${CALLBACK}?internalOrderId=${TOUR}&token=${sandbox.asked(CAPTURE)[0]!.body.paypalOrderId}`)
  await expect(outcome(paypal)).toHaveText('Payment Successful')

  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await expect(app.screen(DETAIL).getByRole('heading', { name: 'Order Paid' })).toBeVisible()
  await expect(app.screen(DETAIL).getByRole('button', { name: 'Apply for Refund' })).toBeVisible()
  // a checkout of it that is still open somewhere leads here as well
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=${TOUR}`)
  await expect(app.screen(DETAIL).getByRole('heading', { name: 'Order Paid' })).toBeVisible()
})

test('while PayPal’s money is on its way, its order can be neither cancelled nor paid again', async ({
  app,
  sandbox,
}) => {
  const paypal = await pay(app)
  sandbox.when(CAPTURE, { delay: 8000, times: 1 })
  sandbox.when(CAPTURE, { refuse: 'Still working on it', times: 1 })
  await paypal.page.getByRole('link', { name: 'Pay' }).click()
  await paypal.screen(CALLBACK).getByRole('button', { name: 'Back to App' }).click()
  await paypal.page.evaluate(address => void (location.hash = address), `${DETAIL}?orderId=${TOUR}`)
  await paypal.screen(DETAIL).getByRole('button', { name: 'Cancel' }).click()
  await paypal.page.getByTestId('modal-confirm').click()
  await expect(paypal.toast).toHaveText('Processing payment')
  await paypal.screen(DETAIL).getByRole('button', { name: 'Pay', exact: true }).click()
  await paypal.screen(CHECKOUT).getByTestId('pay').click()
  // this is said even if the order cannot be loaded afterwards
  sandbox.when(`order/detail/${TOUR}`, { refuse: 'Busy' })
  await expect(paypal.toast).toHaveText('Payment successful')
  await expect(paypal.screen(RESULT).getByText('Failed to load order details')).toBeVisible()
  sandbox.calm(`order/detail/${TOUR}`)
  await paypal.screen(RESULT).getByTestId('retry').click()
  await expect(outcome(paypal)).toHaveText('Payment Successful')
  expect(sandbox.asked(CAPTURE)).toHaveLength(1)
  expect(app.page.context().pages()).toHaveLength(2)
})

test('a payer who changes their mind at PayPal reads that, and can pay later', async ({ app, sandbox }) => {
  const paypal = await pay(app)
  await paypal.page.getByRole('link', { name: 'Cancel' }).click()
  await expect(paypal.screen(CALLBACK).getByText('Payment cancelled')).toBeVisible()
  await expect(outcome(paypal)).toHaveText('Payment Failed')
  await expect(paypal.screen(RESULT).getByText('Cancel Payment')).toBeVisible()
  await paypal.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await paypal.screen(DETAIL).getByRole('button', { name: 'Pay', exact: true }).click()
  await expect(paypal.screen(CHECKOUT).getByTestId('pay')).toBeEnabled()
  expect(sandbox.asked(CAPTURE)).toEqual([])
})

test('PayPal closed without an answer: the order waits for its money, and nothing is called failed', async ({
  app,
  page,
}) => {
  await page.clock.install()
  const paypal = await pay(app)
  await expect(outcome(app)).toHaveText('Processing payment')
  await paypal.page.getByRole('link', { name: 'Close without answer' }).click()
  await page.clock.runFor(31_000)
  await expect(outcome(app)).toHaveText('Pending Payment')
  await expect(app.screen(RESULT).getByText('Failure Reason')).toHaveCount(0)
  await expect(app.screen(RESULT)).toContainText(/Order Time\s*\d{4}-/)

  // the order's page says that it is cancelled; the covered one reads out no failed payment
  await page.clock.runFor(6000)
  await expect(page.getByTestId('announcement')).toHaveText('')
  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await app.screen(DETAIL).getByRole('button', { name: 'Cancel' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(DETAIL).getByRole('heading', { name: 'Order Cancelled' })).toBeVisible()
  await expect(page.getByTestId('outcome')).toHaveText('Payment Failed')
  // without waiting, because an announcement disappears after a while
  expect(await page.getByTestId('announcement').textContent()).toBe('')
})

test('an approved payment survives a lost answer and an ended sign-in', async ({ app, sandbox }) => {
  const paypal = await pay(app)
  const back = paypal.screen(CALLBACK)
  sandbox.when(CAPTURE, { drop: true })
  await paypal.page.getByRole('link', { name: 'Pay' }).click()
  await expect(back.getByText('Your payment is not confirmed yet')).toBeVisible({ timeout: 25_000 })

  // taken, but nobody hears of it, and the app is closed: the second question is refused, and the order knows better,
  // though late
  sandbox.calm(CAPTURE)
  sandbox.when(CAPTURE, { lose: true, times: 1 })
  await back.getByTestId('retry').click()
  await expect.poll(() => stateOf(sandbox)).toBe('PAID')
  await paypal.page.reload()
  await expect(outcome(paypal)).toHaveText('Payment Successful')

  const second = await pay(app, 70009)
  sandbox.world.tokens.clear()
  await second.page.getByRole('link', { name: 'Pay' }).click()
  await expect(second.screen('/pages/users/login/index')).toBeVisible()
  expect(stateOf(sandbox, 70009)).toBe('PENDING')
  await second.signIn()
  await expect(outcome(second)).toHaveText('Payment Successful')
})

test('what the server refuses is said in its words, and the checkout can be tried again', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when(PREPARE, { refuse: 'PayPal is resting', times: 1 })
  sandbox.when(PREPARE, { change: payment => ({ ...(payment as object), paymentUrl: undefined }), times: 1 })
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=${TOUR}`)
  const checkout = app.screen(CHECKOUT)
  const button = checkout.getByTestId('pay')
  await button.click()
  await expect(app.toast).toHaveText('PayPal is resting')
  await button.click()
  await expect(app.toast).toHaveText('Payment failed')
  await expect(button).toBeEnabled()

  // the total changed meanwhile: the new one is shown before anybody pays it
  const order = sandbox.world.orders.find(({ orderId }) => orderId === TOUR)!
  order.totalAmount = 3400
  await button.click()
  await expect(app.toast).toHaveText('The total has changed: it is 3,400.00 USD now')
  await expect(checkout.getByText('$3,400.00 USD')).toBeVisible()

  // paid on another phone
  Object.assign(order, { orderStatus: 'PAID', paymentStatus: 'PAID' })
  await button.click()
  await expect(app.toast).toHaveText('This order has been paid already. You pay nothing more.')
  await expect(app.screen(DETAIL).getByRole('heading', { name: 'Order Paid' })).toBeVisible()
  expect(page.context().pages()).toHaveLength(1)
})

test('an order that cannot be read says nothing about its payment', async ({ app, sandbox }) => {
  sandbox.when(`order/detail/${TOUR}`, { refuse: 'Busy', times: 1 })
  await app.open(`${RESULT}?order_id=${TOUR}&status=1`)
  const result = app.screen(RESULT)
  await expect(result.getByText('Failed to load order details')).toBeVisible()
  await expect(result.getByText(/Payment (Failed|Successful)/)).toHaveCount(0)
  await expect(result.getByRole('button', { name: 'View Order' })).toBeDisabled()
  await result.getByTestId('retry').click()
  await expect(outcome(app)).toHaveText('Processing payment')

  // one of the shop
  await app.open(`${RESULT}?order_id=TS2026121908&status=1`)
  await expect(outcome(app)).toHaveText('Payment Successful')
  await expect(result.getByText('Balance Pay')).toBeVisible()
  await result.getByRole('button', { name: 'View Order' }).click()
  await expect(app.screen('/pages/order_details/index')).toBeVisible()

  // one that does not say what it costs
  sandbox.when(`orders/${TOUR}`, { change: order => ({ ...(order as object), totalAmount: undefined }) })
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=${TOUR}`)
  const checkout = app.screen(CHECKOUT)
  await expect(checkout.getByTestId('inquire')).toBeVisible()
  await expect(checkout.getByText('0.00')).toHaveCount(0)
  await expect(checkout.getByTestId('pay')).toHaveCount(0)

  // one of two pieces, of which only the total is known
  await app.open(`${CHECKOUT}?order_type=existing_order&orderId=70007`)
  await expect(checkout.getByText('$49.80 USD')).toBeVisible()
  await expect(checkout.locator('.price-row')).toHaveText('× 2')

  // one from a foreign link
  await app.open(`${DETAIL}?orderId=..%2Fuser`)
  await expect(app.screen(DETAIL).getByText('You have no order with this number')).toBeVisible()
})

test('my orders are filtered by the last tap, and tell what has happened since they were last on view', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(ORDERS)
  const list = app.screen(ORDERS)
  const cards = list.getByTestId('order')
  await expect(cards.first()).toContainText('Pending Payment')
  sandbox.when('orders/my', { delay: 500, times: 1 })
  await list.getByRole('tab', { name: 'Paid' }).click()
  await list.getByRole('tab', { name: 'Cancelled' }).click()
  await expect(cards).toHaveCount(2)
  await page.waitForTimeout(600)
  await expect(cards).toHaveCount(2)
  await list.getByRole('tab', { name: 'Info', exact: true }).click()
  await expect(list.getByText('No orders')).toBeVisible()
  await list.getByRole('tab', { name: 'All types' }).click()
  await list.getByRole('tab', { name: 'Pending' }).click()
  await expect(cards).toHaveCount(3)

  // no page of PayPal opens over another screen
  sandbox.when(PREPARE, { delay: 500 })
  await cards.first().getByRole('button', { name: 'Pay' }).click()
  await app.screen(CHECKOUT).getByTestId('pay').click()
  await expect.poll(() => sandbox.asked(PREPARE)).toHaveLength(1)
  await page.goBack()
  await page.waitForTimeout(900)
  expect(page.context().pages()).toHaveLength(1)

  // cancelled from its checkout, with a reason
  await cards.first().getByRole('button', { name: 'Pay' }).click()
  await app.screen(CHECKOUT).getByRole('button', { name: 'Cancel' }).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('button', { name: 'Confirm Cancel' }).click()
  await expect(sheet.getByRole('alert')).toHaveText('Please enter the cancellation reason')
  await sheet.getByLabel('Tell us why you want to cancel').fill('  行程有变  ')
  await sheet.getByRole('button', { name: 'Confirm Cancel' }).click()
  await expect(app.toast).toHaveText('Order cancelled successfully')
  await expect(cards).toHaveCount(2)
  const [cancelled] = sandbox.asked(`orders/tour-booking/${TOUR}/cancel`)
  expect([cancelled!.query, cancelled!.body]).toEqual([{ reason: '行程有变' }, {}])

  // and one from its detail, which asks first; the answer is lost
  sandbox.when('orders/tour-booking/70009/cancel', { lose: true })
  await cards.first().getByRole('button', { name: 'Details' }).click()
  await app.screen(DETAIL).getByRole('button', { name: 'Cancel' }).click()
  await expect(app.toast).toHaveCount(0)
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Order cancelled successfully')
  await expect(app.screen(DETAIL).getByRole('heading', { name: 'Order Cancelled' })).toBeVisible()
  await page.goBack()
  await expect(cards).toHaveCount(1)
})

test('who wants their money back writes to the customer service, with all that it needs to know', async ({
  app,
  page,
  sandbox,
}) => {
  // the number of a service is not that of a tour, whose picture it would get
  await app.open(`${DETAIL}?orderId=70005`)
  await expect(app.screen(DETAIL).getByText('Halal rules for exporters, one year')).toBeVisible()
  expect(sandbox.asked('travel/product/detail')).toEqual([])
  await app.open(`${DETAIL}?orderId=70008`)
  await app.screen(DETAIL).getByRole('button', { name: 'Apply for Refund' }).click()
  const sheet = page.getByRole('dialog')
  await sheet.getByLabel('Tell us why you want a refund').fill('My mother fell ill')
  await sheet.getByRole('button', { name: 'Confirm' }).dblclick()
  await expect(app.screen('/pages/message/chat')).toBeVisible()
  await expect
    .poll(() => sandbox.asked('message/send').map(({ body }) => [String(body.receiverId), body.content]))
    .toEqual([
      [
        '0',
        expect.stringMatching(
          /^Refund Request\n\nOrder Number: T\d+70008\nProduct Name: Marrakesh.*\nOrder Time: 20\d\d-.*\nTotal Amount: \$2,360\.00\n\nReason: My mother fell ill$/,
        ),
      ],
    ])
  // the second tap asked for no other reason
  expect(await app.toasts()).toEqual([])
})

test('a link of PayPal that starts the app takes the payment, and leaves Home beneath', async ({
  app,
  page,
  sandbox,
}) => {
  const paypal = await pay(app)
  const token = paypal.page.url().split('/').at(-1)!
  await paypal.page.evaluate(address => fetch(address, { redirect: 'manual' }), `${token}/pay`)
  const begun = page.waitForRequest('**/health-check/')
  await app.open()
  await begun
  await page.evaluate(
    detail => void dispatchEvent(new CustomEvent('app-link', { detail })),
    `tesmira://paypal/callback?internalOrderId=${TOUR}&token=${token}`,
  )
  await expect(outcome(app)).toHaveText('Payment Successful')
  await app.screen(RESULT).getByRole('button', { name: 'Return Home' }).click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  expect(sandbox.asked(CAPTURE)).toHaveLength(1)
})

test('on a phone a booking that names WeChat is paid in its app; what the phone has no app for says so', async ({
  app,
  page,
  sandbox,
}) => {
  const asked: unknown[] = []
  let answer: () => unknown = cancelInWechat.ios
  const tellPhone = await simulatePhone(page, 'ios', {
    CapacitorWechat: createWechatPlugin({ pay: order => (asked.push(order), answer()) }),
  })
  await enableWechat(page)
  const booking = (paymentMethod: string) => ({
    productId: '1',
    productName: 'Istanbul',
    totalPrice: 3300,
    currency: 'USD',
    paymentMethod,
    bookingForm: {
      departureDate: '2027-03-01',
      adults: 2,
      children: 1,
      participants: 3,
      travelerInfo: { adults: [], children: [] },
    },
    contact: { name: 'Amina', phone: '+60' },
    backendBooking: { orderId: TOUR },
  })
  const open = (method: string) =>
    app.open(`${CHECKOUT}?order_type=tour_booking&order_data=${encodeURIComponent(JSON.stringify(booking(method)))}`)
  const button = app.screen(CHECKOUT).getByTestId('pay')

  await open('alipay')
  await expect(app.screen(CHECKOUT).getByRole('radio', { checked: true })).toContainText('Alipay')
  // the server has another price than the form
  await expect(app.screen(CHECKOUT).getByText('$3,354.00 USD')).toBeVisible()
  await button.click()
  await expect(app.toast).toHaveText('Alipay cannot be used on this phone. Please choose another way to pay.')
  expect(sandbox.asked(PREPARE)).toEqual([])

  await open('wechat')
  await button.click()
  await expect(app.toast).toHaveText('Payment failed')
  // back by the list of open apps, and nothing was paid
  answer = neverAnswer
  await button.click()
  await expect.poll(() => asked).toHaveLength(2)
  for (const isActive of [false, true]) await tellPhone('App.appStateChange', { isActive })
  await expect(app.toast).toHaveText('WeChat has not told us whether you paid. Please check before you pay again.')
  answer = () => undefined
  await button.click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(asked.at(-1)).toMatchObject({
    partnerId: '1900000109',
    prepayId: `wx${TOUR}`,
    nonceStr: 'sandbox',
    package: 'Sign=WXPay',
    sign: 'sandbox',
  })
})
