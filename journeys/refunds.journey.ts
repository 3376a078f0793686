import type { Locator, Page } from '@playwright/test'
import { expect, test } from './app'

const REFUND = '/pages/users/goods_return/index'
const DETAIL = '/pages/order_details/index'
const LIST = '/pages/users/user_return_list/index'
const ORDER = 'TS2026121908'
const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function addProofs(page: Page, form: Locator, ...names: string[]) {
  await form.getByTestId('add-upload').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByTestId('action-sheet').getByRole('button').nth(1).click()
  await (await chooser).setFiles(names.map(name => ({ name: `${name}.png`, mimeType: 'image/png', buffer: DOT })))
}

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
})

test('a refund is asked for once, with its reason and proofs, and the shop decides', async ({ app, page, sandbox }) => {
  await app.open(`${DETAIL}?order_id=${ORDER}&currency=CNY`)
  await expect(app.screen(DETAIL).getByText('$62.90 USD')).toBeVisible()
  await app.screen(DETAIL).getByRole('button', { name: 'Request Refund' }).click()
  const form = app.screen(REFUND)
  await expect(form.getByText('Refund Amount').locator('..')).toContainText('$62.90')
  await form.getByRole('button', { name: 'Refund Reason: Arrived damaged' }).click()
  await page.getByTestId('picker').getByText('Something is missing').click()
  await page.getByTestId('picker').getByText('Done').click()
  await expect(form.getByRole('button', { name: 'Refund Reason: Something is missing' })).toBeVisible()
  await form.getByLabel('Tell the seller more about your request').fill('Only 17 of 18 dates')

  sandbox.when('user/upload/image', { refuse: 'Too many photos today', times: 1 })
  const add = form.getByTestId('add-upload')
  await addProofs(page, form, '1', '2', '3')
  await expect(form.locator('[data-state="sent"]')).toHaveCount(2)
  await expect(add).toHaveCount(0)
  await form.locator('[data-state="failed"]').getByTestId('remove-upload').click()
  await expect(add).toBeVisible()

  // the answer is lost, but not the request
  sandbox.when('order/refund', { lose: true, delay: 300, times: 1 })
  await form.getByTestId('submit').dblclick()
  const refunds = app.screen(LIST).getByTestId('order')
  await expect(refunds.filter({ hasText: 'Velvet prayer mat' })).toContainText('Refund Under Review')
  expect(sandbox.asked('order/refund').map(({ body }) => body)).toEqual([
    {
      text: 'Something is missing',
      refund_reason_wap_explain: 'Only 17 of 18 dates',
      refund_reason_wap_img: expect.stringMatching(/^[^,]+,[^,]+$/),
      uni: ORDER,
    },
  ])

  sandbox.world.hear(`refund refused ${ORDER} The seal was broken`)
  await refunds.filter({ hasText: ORDER }).getByRole('button').click()
  await expect(app.screen(DETAIL)).toContainText('The seal was broken')
  await expect(app.screen(LIST)).toHaveCount(0)
  await page.goBack()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('nothing is sent for an order that did not load, nor for one that has been asked for already', async ({
  app,
  sandbox,
}) => {
  sandbox.when('order/refund/reason', { refuse: 'The shop is resting', times: 2 })
  await app.open(`${REFUND}?orderId=${ORDER}&currency=CNY`)
  const form = app.screen(REFUND)
  await expect(form.getByTestId('failed')).toContainText('The shop is resting')
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('The shop is resting')
  expect(sandbox.asked('order/refund')).toEqual([])
  await form.getByTestId('retry').click()
  await expect(form.getByRole('button', { name: 'Refund Reason: Arrived damaged' })).toBeVisible()
  await expect(form.getByText('Refund Amount').locator('..')).toContainText('$62.90')

  sandbox.world.shopOrders.find(({ orderId }) => orderId === ORDER)!.refundStatus = 1
  await form.getByLabel('Tell the seller more about your request').fill('Too sweet')
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('You have asked for this refund already. The shop is looking into it.')
  await expect(form.getByLabel('Tell the seller more about your request')).toHaveValue('Too sweet')

  await app.open(REFUND)
  await expect(app.toast).toHaveText('Missing order ID')
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('who leaves while the request is on its way finds the order as it stands then', async ({ app, page, sandbox }) => {
  await app.open(`${DETAIL}?order_id=${ORDER}`)
  const order = app.screen(DETAIL)
  await order.getByRole('button', { name: 'Request Refund' }).click()
  await expect(app.screen(REFUND).getByText('Refund Amount')).toBeVisible()
  // the request waits for the photo, which is still on its way
  sandbox.when('user/upload/image', { delay: 1000, times: 1 })
  await addProofs(page, app.screen(REFUND), '1')
  await expect(app.screen(REFUND).locator('[data-state="sending"]')).toBeVisible()
  sandbox.when('order/refund', { delay: 1500, times: 1 })
  await app.screen(REFUND).getByTestId('submit').click()
  await page.goBack()
  await expect(order.getByRole('button', { name: 'Request Refund' })).toBeVisible()
  await expect(order.getByRole('button', { name: 'Request Refund' })).toHaveCount(0)
  await expect(order).toContainText('Refund Under Review')
  expect(sandbox.asked('order/refund').map(({ body }) => body.refund_reason_wap_img)).toEqual([
    expect.stringContaining('/sent/'),
  ])
})

test('sixty lines do not stand before the form; a list of refunds that fails can be asked for again', async ({
  app,
  sandbox,
}) => {
  const order = sandbox.world.shopOrders.find(({ orderId }) => orderId === ORDER)!
  order.orderInfoList = Array.from({ length: 60 }, () => order.orderInfoList[0]!)
  await app.open(`${REFUND}?orderId=${ORDER}`)
  const lines = app.screen(REFUND).getByText('Stuffed Medjool dates from Madinah')
  await expect(lines).toHaveCount(3)
  await app.screen(REFUND).getByTestId('more').click()
  await expect(lines).toHaveCount(60)

  sandbox.when('order/list', { refuse: 'The shop is resting', times: 1 })
  await app.open(LIST)
  await app.screen(LIST).getByTestId('retry').click()
  await expect(app.screen(LIST).getByTestId('order')).toHaveCount(3)
  sandbox.when('order/list', { data: { list: [] } })
  await app.open(LIST)
  await expect(app.screen(LIST).getByTestId('empty')).toHaveText('No refund orders yet')
})
