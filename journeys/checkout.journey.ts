import type { Sandbox } from '../sandbox/sandbox'
import { MINIMAL_RECORD_IDS } from '../sandbox/terse'
import { App, expect, leaveAndReturn, test } from './app'
import { simulatePhone } from './phone'
import { cancelInWechat, enableWechat, neverAnswer, createWechatPlugin } from './wechat'

const CHECKOUT = '/pages/users/order_confirm/index'
const RESULT = '/pages/order_pay_status/index'
const PRICE = 'order/computed/price'
const CREATE = 'order/create'
const PAY = 'order/pay'

/** Dates and a prayer mat: 62.90 USD, and 4.90 for sending them to Kuala Lumpur. */
const open = (app: App) => app.open(`${CHECKOUT}?preOrderNo=sample`)
const checkout = (app: App) => app.screen(CHECKOUT)
const button = (app: App) => checkout(app).getByTestId('pay')
const outcome = (app: App) => app.screen(RESULT).getByTestId('outcome')
const sheet = (app: App) => app.page.getByRole('dialog')
const total = (app: App, amount: string) => expect(checkout(app).getByText(`$${amount} USD`)).toBeVisible()
const balanceOf = (sandbox: Sandbox) => sandbox.world.person(1)!.record.nowMoney

async function payBy(app: App, channel: string) {
  await checkout(app).getByRole('radio', { name: channel }).click()
  await button(app).click()
}

test.beforeEach(async ({ app, sandbox }) => {
  sandbox.world.person(1)!.record.nowMoney = 100
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
})

test('what is bought in the shop costs what coupon, points and address make of it, and is paid once', async ({
  app,
  page,
  sandbox,
}) => {
  const product = app.screen('/pages/goods_details/index')
  const buy = async (id: number, quantity: number) => {
    await page.evaluate(address => (location.hash = address), `/pages/goods_details/index?id=${id}`)
    await product.getByTestId('buy').click()
    await product.getByRole('spinbutton').fill(String(quantity))
    // sooner it would be a double tap
    await page.waitForTimeout(500)
    await product.getByTestId('buy').click()
  }
  const remark = checkout(app).getByLabel('Please enter a remark (optional)')
  await app.open()
  await buy(1, 1)
  await remark.fill('A gift: no invoice, please')
  await buy(3, 1)
  await expect(remark).toHaveValue('')
  // what was typed stays when the quantity is changed
  await buy(1, 3)
  await total(app, '79.60')
  await checkout(app).getByTestId('coupons').click()
  await sheet(app).getByRole('button', { name: 'A gift for Eid' }).click()
  await total(app, '67.60')
  await checkout(app).getByRole('switch').click()
  await total(app, '54.80')
  await expect(checkout(app).getByText('Remaining Points: 0')).toBeVisible()
  await checkout(app).getByTestId('place').click()
  await sheet(app).getByRole('radio', { name: 'مريم' }).click()
  await total(app, '62.40')

  await checkout(app).getByRole('radio', { name: 'Balance Pay' }).click()
  sandbox.when(CREATE, { delay: 300 })
  await button(app).dblclick()
  await expect(app.toast).toHaveText('Payment successful')
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect([balanceOf(sandbox), sandbox.asked(PAY).length]).toEqual([37.6, 1])
  expect(sandbox.asked(CREATE).map(({ body }) => body)).toEqual([
    {
      addressId: 2,
      couponId: 7,
      useIntegral: true,
      shippingType: 1,
      preOrderNo: expect.any(String),
      payType: 'yue',
      payChannel: 'weixinh5',
      mark: 'A gift: no invoice, please',
      realName: '',
      phone: '',
      storeId: 0,
    },
  ])
  // nothing is left that could be paid again
  await page.goBack()
  await expect(product).toBeVisible()
  await expect(sheet(app)).toBeHidden()

  // the remark of a buyer who left before the order was refused is kept
  await buy(1, 1)
  await remark.fill('Another gift')
  sandbox.calm(CREATE)
  sandbox.when(CREATE, { delay: 1000, refuse: 'Sold out today', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect.poll(() => sandbox.asked(CREATE)).toHaveLength(2)
  await page.goBack()
  await expect(app.toast).toHaveText('Sold out today')

  // also if nobody can tell whether the order has arrived
  await buy(1, 1)
  await expect(remark).toHaveValue('Another gift')
  sandbox.when(CREATE, { drop: true })
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toContainText('It may have arrived', { timeout: 25_000 })
  sandbox.calm(CREATE)
  await page.goBack()

  // an order that is not paid yet has its remark: the next one begins without it
  await buy(1, 1)
  await expect(remark).toHaveValue('Another gift')
  sandbox.when(PAY, { refuse: 'Not now', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('Not now')
  await page.goBack()
  await buy(1, 1)
  await expect(remark).toHaveValue('')
})

test('the price of a product stays what it is up to the receipt, however little the server says of its order; so does its kind', async ({
  app,
  page,
  sandbox,
}) => {
  // a video sold something before
  await app.open('/pages/goods_details/index?id=1&type=video')
  await expect(app.screen('/pages/goods_details/index').getByTestId('buy')).toBeVisible()
  await page.evaluate(id => (location.hash = `/pages/goods_details/index?id=${id}`), MINIMAL_RECORD_IDS.product)
  const product = app.screen('/pages/goods_details/index')
  await expect(product.getByTestId('price')).toHaveText('$12.40')
  await product.getByTestId('buy').click()
  await page.waitForTimeout(500)
  await product.getByTestId('buy').click()
  await total(app, '17.30')
  await expect(checkout(app).getByTestId('coupons')).toBeVisible()
  await payBy(app, 'Balance Pay')
  await expect(outcome(app)).toHaveText('Payment Successful')
  for (const told of ['$17.30 USD', 'Balance Pay']) await expect(app.screen(RESULT).getByText(told)).toBeVisible()
  // a total without a currency is in that of the price
  sandbox.when('*', {
    change: data => (data && typeof data === 'object' && 'paid' in data ? { ...data, payPrice: 17.3 } : data),
  })
  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await expect(app.screen('/pages/order_details/index').getByText('$17.30 USD')).toBeVisible()
  await app.screen('/pages/order_details/index').getByRole('button', { name: 'Request Refund' }).click()
  await expect(app.screen('/pages/users/goods_return/index').getByText('$17.30')).toBeVisible()
})

test('an order that turns out to be in another currency is read again before it is paid', async ({ app, sandbox }) => {
  sandbox.when('*', {
    change: (data, { path }) =>
      path.startsWith('order/detail/') ? data : JSON.parse(JSON.stringify(data).replaceAll('"currency"', '"unread"')),
  })
  await open(app)
  await expect(checkout(app).getByText('¥67.80 CNY')).toBeVisible()
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('The total is $67.80 now. Please check it before you pay.')
  await total(app, '67.80')
  expect(sandbox.asked(PAY)).toEqual([])
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  await expect(app.screen(RESULT).getByText('$67.80 USD')).toBeVisible()
})

test('a price that changes after the tap is shown before it is paid', async ({ app, page, sandbox }) => {
  sandbox.when('order/load/pre/sample', {
    change: preOrder => JSON.parse(JSON.stringify(preOrder).replace('"payFee":67.8', '"payFee":60')),
    times: 1,
  })
  await open(app)
  await total(app, '60.00')
  sandbox.when('address/detail/1', { delay: 1500, times: 1 })
  await payBy(app, 'Balance Pay')
  await leaveAndReturn(page)
  await total(app, '67.80')
  await expect(app.toast).toHaveText('The total is $67.80 now. Please check it before you pay.')
  expect(sandbox.asked(PAY)).toEqual([])
})

test('a choice whose price does not come is taken back; of quick choices the last one counts', async ({
  app,
  page,
  sandbox,
}) => {
  await open(app)
  await total(app, '67.80')
  const points = checkout(app).getByRole('switch')
  sandbox.when(PRICE, { refuse: 'Points rest today', delay: 300, times: 1 })
  await points.click()
  await expect(points).toBeChecked()
  await expect(button(app)).toBeDisabled()
  await expect(app.toast).toHaveText('Points rest today')
  await expect(points).not.toBeChecked()
  await expect(button(app)).toBeEnabled()
  await total(app, '67.80')

  sandbox.when(PRICE, { delay: 500, times: 1 })
  await points.click()
  await checkout(app).getByRole('tab', { name: 'Store Pick Up' }).click()
  await total(app, '50.10')
  await expect(points).toBeChecked()
  expect(sandbox.asked(PRICE).at(-1)!.body).toMatchObject({ useIntegral: true, shippingType: 2 })

  // phones cut the requests of an app in the background: that takes nothing back
  sandbox.when(PRICE, { refuse: 'Too late', delay: 500, times: 1 })
  const isRefused = page.waitForResponse(`**/${PRICE}`)
  await points.click()
  await leaveAndReturn(page, async () => {
    await isRefused
    await page.waitForTimeout(100)
  })
  await total(app, '62.90')
  await expect(points).not.toBeChecked()
})

test('an order is made once: a refused payment is tried again for the same one, with what was chosen for it', async ({
  app,
  sandbox,
}) => {
  await open(app)
  sandbox.when(PAY, { refuse: 'The bank is resting', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('The bank is resting')
  await expect(checkout(app).getByText('Your order is placed. Only the payment is missing.')).toBeVisible()
  // it has an address now
  await expect(checkout(app).getByTestId('place').click({ timeout: 500 })).rejects.toThrow()

  // the shop has found a mistake meanwhile
  const order = sandbox.world.shopOrders[0]!
  order.payPrice = 70
  await button(app).click()
  await expect(app.toast).toHaveText('The total is $70.00 now. Please check it before you pay.')
  await total(app, '70.00')
  expect(balanceOf(sandbox)).toBe(100)
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect([balanceOf(sandbox), sandbox.asked(CREATE).length]).toEqual([30, 1])
})

test('what became of a lost answer is asked of the shop: nobody orders or pays twice', async ({
  app,
  page,
  sandbox,
}) => {
  const before = sandbox.world.shopOrders.length
  sandbox.world.person(1)!.record.nowMoney = 400
  await open(app)
  sandbox.when(CREATE, { lose: true, times: 1 })
  sandbox.when(PAY, { lose: true, times: 1 })
  await payBy(app, 'Balance Pay')
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect([
    balanceOf(sandbox),
    sandbox.world.shopOrders.length - before,
    sandbox.asked(CREATE).length,
    sandbox.asked(PAY).length,
  ]).toEqual([332.2, 1, 1, 1])

  // while nobody can tell, what was chosen stays as it went out, and the same goes out again
  await open(app)
  sandbox.when(CREATE, { lose: true, times: 1 })
  sandbox.when('order/list', { times: 1 })
  sandbox.when('order/list', { drop: true, times: 99 })
  await payBy(app, 'Balance Pay')
  await expect(checkout(app).getByText('your order may have been placed')).toBeVisible({ timeout: 25_000 })
  sandbox.calm('order/list')
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(sandbox.world.shopOrders.length - before).toBe(2)

  // paid on another phone while this one still shows its checkout
  await open(app)
  sandbox.when(PAY, { refuse: 'Not now', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('Not now')
  sandbox.world.shopOrders[0]!.paid = true
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(sandbox.asked(PAY)).toHaveLength(3)

  // whoever goes back while it is being paid is told of it, and need not buy again
  await open(app)
  sandbox.when(PAY, { delay: 1000 })
  await payBy(app, 'Balance Pay')
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(4)
  await page.goBack()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await expect(outcome(app)).toHaveText('Payment Successful')

  // whoever goes back before the payment begins has ordered, but not paid
  await open(app)
  sandbox.when(CREATE, { delay: 1000, times: 1 })
  const created = sandbox.asked(CREATE).length
  await payBy(app, 'Balance Pay')
  await expect.poll(() => sandbox.asked(CREATE)).toHaveLength(created + 1)
  await page.goBack()
  await expect(outcome(app)).toHaveText(/^Order Created\s*Awaiting payment$/)
  expect(sandbox.asked(PAY)).toHaveLength(4)

  // and whoever goes back before that has not ordered either
  await open(app)
  sandbox.when('address/detail/1', { delay: 3000, times: 1 })
  const addressChecked = page.waitForResponse('**/address/detail/1')
  await payBy(app, 'Balance Pay')
  await page.goBack()
  // said at once: later, it could be taken for the next purchase
  await expect(app.toast).toHaveText('Payment cancelled', { timeout: 1500 })
  await expect(app.toast).toBeHidden()
  await addressChecked
  await page.waitForTimeout(500)
  await expect(app.toast).toBeHidden()
  expect(sandbox.asked(CREATE)).toHaveLength(created + 1)

  // ordered on another phone
  await open(app)
  await total(app, '67.80')
  sandbox.when(CREATE, { refuse: 'You have ordered this. You find it among your orders.' })
  await payBy(app, 'WeChat Pay')
  await expect(app.toast).toHaveText('You have ordered this. You find it among your orders.')
  await expect(checkout(app).getByText('Your order is placed.')).toHaveCount(0)
})

test('whoever leaves a payment that is under way is asked before the next one, also in other pages and methods', async ({
  app,
  page,
  sandbox,
}) => {
  const question = page.getByTestId('modal')
  sandbox.when(PAY, { gateway: true, late: 12_000, times: 1 })
  await open(app)
  await payBy(app, 'Balance Pay')
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(1)
  await open(app)
  await checkout(app).getByRole('switch').click()
  await total(app, '55.00')
  await payBy(app, 'Balance Pay')
  await expect(question).toContainText('you pay both: $67.80 and $55.00')
  await page.getByTestId('modal-cancel').click()
  await expect(checkout(app).getByText('Only the payment is missing')).toBeVisible()

  await app.open('/pages/users/order_list/index')
  const order = app
    .screen('/pages/users/order_list/index')
    .getByTestId('order')
    .filter({ hasText: 'Processing payment' })
  await order.getByRole('button', { name: 'Pay Now' }).click()
  await page.getByTestId('pay-weixin').click()
  await expect(question).toContainText('you pay both: $67.80 and $67.80')
  expect(sandbox.asked(PAY)).toHaveLength(1)
})

test('a checkout is paid although the result of an earlier payment opens over it', async ({ app, page, sandbox }) => {
  const buy = async (productId: number) => {
    await page.evaluate(id => (location.hash = `/pages/goods_details/index?id=${id}`), productId)
    const buyButton = app.screen('/pages/goods_details/index').getByTestId('buy')
    await buyButton.click()
    await page.waitForTimeout(500)
    await buyButton.click()
    await payBy(app, 'Balance Pay')
  }
  await app.open()
  sandbox.when(PAY, { delay: 4000, times: 1 })
  await buy(1)
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(1)
  await page.goBack()
  sandbox.when(CREATE, { delay: 4000, times: 1 })
  await buy(3)
  await expect(outcome(app)).toHaveText('Payment Successful')
  await expect.poll(() => sandbox.world.shopOrders.slice(0, 2).map(({ paid }) => paid)).toEqual([true, true])
})

test('a payment that the server confirms late shows on the page that has stopped waiting for it', async ({
  app,
  page,
  sandbox,
}) => {
  await page.clock.install()
  await open(app)
  await total(app, '67.80')
  sandbox.when(PAY, { status: 504, body: '{"message":"Endpoint request timed out"}', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect.poll(() => sandbox.asked(PAY)).toHaveLength(1)
  await page.clock.runFor(12_000)
  await expect(outcome(app)).toHaveText('Processing payment')
  await page.clock.runFor(31_000)
  await expect(outcome(app)).toHaveText('Processing payment')
  sandbox.world.shopOrders[0]!.paid = true
  await page.clock.runFor(20_000)
  await expect(outcome(app)).toHaveText('Payment Successful')
})

test('a balance that is too low makes no order, and a browser leaves it to be paid in WeChat later, or cancelled', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.world.person(1)!.record.nowMoney = 20
  await open(app)
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('Insufficient balance!')
  expect(sandbox.asked(CREATE)).toEqual([])
  await payBy(app, 'WeChat Pay')
  await expect(outcome(app)).toHaveText(/^Order Created\s*Awaiting payment$/)
  await expect(app.screen(RESULT).getByText('Failure Reason')).toHaveCount(0)

  // then nothing speaks of it any more
  await app.screen(RESULT).getByRole('button', { name: 'View Order' }).click()
  await app.screen('/pages/order_details/index').getByRole('button', { name: 'Cancel Order' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await expect(app.screen(RESULT)).toHaveCount(0)

  // left before the balance is known: there is nothing more to say
  await open(app)
  await checkout(app).getByRole('radio', { name: 'Balance Pay' }).click()
  sandbox.when('user', { delay: 2500, times: 1 })
  const balanceRequested = page.waitForRequest('**/api/front/user')
  await button(app).click()
  const balance = await balanceRequested
  await page.goBack()
  await expect(app.toast).toHaveText('Payment cancelled')
  await balance.response()
  await page.waitForTimeout(300)
  expect((await app.toasts()).at(-1)).toBe('Payment cancelled')

  // topped up on another phone while the checkout is open
  await open(app)
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('Insufficient balance!')
  sandbox.world.person(1)!.record.nowMoney = 100
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
})

test('on a phone WeChat takes the payment, also of somebody who comes back without its answer', async ({
  app,
  page,
  sandbox,
}) => {
  let installed = false
  let pay: () => unknown = cancelInWechat.android
  const tellPhone = await simulatePhone(page, 'android', {
    CapacitorWechat: createWechatPlugin({ isInstalled: () => installed, pay: () => pay() }),
  })
  // this build has no ID for WeChat
  await open(app)
  await expect(checkout(app).getByRole('radio')).toHaveCount(1)
  await enableWechat(page)
  await open(app)
  await payBy(app, 'WeChat Pay')
  await expect(app.toast).toHaveText('WeChat Pay cannot be used on this phone. Please choose another way to pay.')
  expect(sandbox.asked(CREATE)).toEqual([])
  installed = true
  await button(app).click()
  await expect(app.toast).toHaveText('Payment failed')
  const asked = new Promise<void>(resolve => {
    pay = () => {
      sandbox.world.shopOrders[0]!.paid = true
      resolve()
      return neverAnswer()
    }
  })
  await button(app).click()
  await asked
  for (const isActive of [false, true]) await tellPhone('App.appStateChange', { isActive })
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(sandbox.asked(CREATE)).toHaveLength(1)
})

test('whoever picks an order up gives a name of any script; without an address nothing is sent', async ({
  app,
  sandbox,
}) => {
  sandbox.when('store/list', { refuse: 'Our stores are resting', times: 1 })
  await open(app)
  await checkout(app).getByRole('tab', { name: 'Store Pick Up' }).click()
  const store = checkout(app).getByTestId('place')
  await expect(store).toHaveText('Our stores are resting')
  await store.click()
  await expect(store).toContainText('Tesmira KLCC')
  await total(app, '62.90')
  const name = checkout(app).getByLabel('Contact Name')
  const fault = checkout(app).getByRole('alert')
  await button(app).click()
  await expect(fault).toHaveText('Please enter contact name')
  for (const wrong of ['A', '12 34']) {
    await name.fill(wrong)
    await expect(fault).toHaveText('Please enter a name of 2 to 50 characters')
  }
  for (const right of ['Abu Bakr', 'أبو بكر', '李明']) {
    await name.fill(right)
    await expect(fault).toHaveText('Please enter contact phone')
  }
  await checkout(app).getByLabel('Contact Phone').fill('+60 12 345')
  await payBy(app, 'Balance Pay')
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(sandbox.asked(CREATE)[0]!.body).toMatchObject({
    shippingType: 2,
    storeId: 1,
    realName: '李明',
    phone: '+60 12 345',
  })

  // the only one there is need not be the default one
  sandbox.world.addresses.splice(0, 3, sandbox.world.addresses[1]!)
  await open(app)
  await expect(store).toContainText('مريم')
  sandbox.world.addresses.splice(0)
  await open(app)
  await payBy(app, 'Balance Pay')
  await expect(fault).toHaveText('Please select recipient address')
  expect(sandbox.asked(CREATE)).toHaveLength(1)
})

test('the address of another screen is priced before it can be paid, or not taken', async ({ app, page, sandbox }) => {
  // phones cut the requests of an app in the background
  sandbox.when(PRICE, { delay: 1000, lose: true, times: 1 })
  const isAsked = page.waitForRequest(`**/${PRICE}`)
  await app.open(`${CHECKOUT}?is_address=1&preOrderNo=sample&addressId=2`)
  await isAsked
  await leaveAndReturn(page)
  await total(app, '75.40')
  await expect(checkout(app).getByTestId('place')).toContainText('مريم')
  sandbox.when(PRICE, { refuse: 'We do not send there' })
  await app.open(`${CHECKOUT}?is_address=1&preOrderNo=sample&addressId=3`)
  await expect(app.toast).toHaveText('We do not send there')
  await expect(checkout(app).getByTestId('place')).toContainText('Amina Rahman')
  await total(app, '67.80')
})

test('an address that was changed or deleted on another phone is shown before anything is sent there', async ({
  app,
  sandbox,
}) => {
  await open(app)
  await total(app, '67.80')
  const place = checkout(app).getByTestId('place')
  // a refusal alone does not mean that the address was deleted
  sandbox.when('address/detail/1', { refuse: 'Busy', times: 1 })
  await payBy(app, 'Balance Pay')
  await expect(app.toast).toHaveText('Loading failed, please try again later.')
  sandbox.world.addresses[0]!.detail = '20 Jalan Sultan'
  await button(app).click()
  await expect(app.toast).toHaveText('Your shipping address has changed. Please check it before you pay.')
  await expect(place).toContainText('20 Jalan Sultan')
  await expect(place).toBeInViewport({ ratio: 1 })
  // the shipping fee may have changed too
  expect(sandbox.asked(PRICE)).toHaveLength(2)

  const [deletedAddress] = sandbox.world.addresses.splice(0, 1)
  await button(app).click()
  await expect(place).toHaveText('Set Shipping Address')
  sandbox.world.addresses.unshift(deletedAddress!)
  await place.click()
  await sheet(app).getByRole('radio', { name: 'مريم' }).click()
  await expect(place).toContainText('مريم')
  expect(sandbox.asked(CREATE)).toEqual([])
  await button(app).click()
  await expect(outcome(app)).toHaveText('Payment Successful')
  expect(sandbox.asked(CREATE)).toHaveLength(1)
})

test('a purchase that has ended leads to the cart; the only thing of an order can be taken out, which leaves the checkout', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(`${CHECKOUT}?preOrderNo=ended`)
  await checkout(app).getByTestId('cart').click()
  await expect(app.screen('/pages/order_addcart/order_addcart')).toBeVisible()

  await open(app)
  await total(app, '67.80')
  await expect(checkout(app).getByRole('button', { name: 'Delete' })).toHaveCount(0)
  sandbox.when('order/load/pre/sample', {
    change: answer => {
      const { orderInfoVo, ...rest } = answer as { orderInfoVo: { orderDetailList: unknown[] } }
      return {
        ...rest,
        orderInfoVo: { ...orderInfoVo, orderDetailList: orderInfoVo.orderDetailList.slice(0, 1), seckillId: 5 },
      }
    },
  })
  await open(app)
  const remove = checkout(app).getByRole('button', { name: 'Delete' })
  await expect(remove).toBeVisible()
  // a promotion has its price
  await expect(checkout(app).getByTestId('coupons')).toHaveCount(0)
  await remove.click()
  await expect(app.toast).toHaveText('No items left in this order')
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await expect(page.getByTestId('pay')).toHaveCount(0)
})
