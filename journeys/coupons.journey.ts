import { expect, test } from './app'

const MINE = '/pages/users/user_coupon/index'
const OFFERED = '/pages/users/user_get_coupon/index'

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
})

test("a coupon is taken once, a spent one again, and stands among the user's own", async ({ app, page, sandbox }) => {
  await app.open(OFFERED)
  const offered = app.screen(OFFERED).getByTestId('coupon')
  const dinner = offered.filter({ hasText: 'First dinner' })
  await expect(dinner).toContainText('For orders over $30')
  sandbox.when('coupon/receive', { refuse: 'This coupon is no longer offered', times: 1 })
  await dinner.click()
  await expect(app.toast).toHaveText('This coupon is no longer offered')
  await expect(dinner).toContainText('Receive Now')

  sandbox.when('coupon/receive', { delay: 300, times: 1 })
  await dinner.dblclick()
  await expect(dinner).toContainText('Received')
  await expect(dinner).toBeDisabled()
  await expect(app.toast).toHaveText('Receive Success')
  await offered.filter({ hasText: 'Family dinner' }).click()
  await expect(offered.filter({ hasText: 'Received' })).toHaveCount(2)
  expect(sandbox.asked('coupon/receive').map(({ body }) => body)).toEqual([
    { couponId: 1 },
    { couponId: 1 },
    { couponId: 2 },
  ])
  // nobody is asked to take again what they have, when only the answer was lost
  sandbox.when('coupon/receive', { lose: true, times: 1 })
  await offered.filter({ hasText: 'Weekend trip' }).click()
  await expect(offered.filter({ hasText: 'Received' })).toHaveCount(3)

  // of two tabs, the later one counts
  sandbox.when('coupons', { delay: 600, times: 1 })
  await app.screen(OFFERED).getByRole('tab', { name: 'Product Coupon' }).click()
  await app.screen(OFFERED).getByRole('tab', { name: 'Category Coupon' }).click()
  await expect(offered).toContainText(['For the whole shelf'])
  await page.waitForTimeout(700)
  await expect(offered).toHaveCount(1)
  // the first kind is asked for again after a refusal, and for what became of a lost answer
  expect(sandbox.asked('coupons').map(({ query }) => query.type)).toEqual(['1', '1', '1', '2', '3'])

  // two of one kind are two
  sandbox.when('coupon/list', {
    change: data => ({ list: (data as { list: object[] }).list.flatMap(one => [one, one]) }),
    times: 1,
  })
  await app.open(MINE)
  const mine = app.screen(MINE).getByTestId('coupon')
  await expect(mine.filter({ hasText: 'First dinner' })).toHaveCount(2)
  await app.open(MINE)
  await expect(mine.filter({ hasText: 'First dinner' })).toContainText('Usable')
  await expect(mine.filter({ hasText: 'Lanterns' })).toContainText('Not Started')
  sandbox.when('coupon/list', { refuse: 'The shop is resting', times: 1 })
  await app.screen(MINE).getByRole('tab', { name: 'Used/Expired' }).click()
  await expect(app.screen(MINE).getByTestId('failed')).toContainText('The shop is resting')
  await app.screen(MINE).getByTestId('retry').click()
  await expect(mine).toHaveText([/Family dinner.*Used/, /Honey week.*Expired/])
  // a tap on the same tab asks again
  sandbox.when('coupon/list', { data: [] })
  await app.screen(MINE).getByRole('tab', { name: 'Used/Expired' }).click()
  await expect(app.screen(MINE).getByTestId('empty')).toHaveText('No coupons yet~')
})

test('a coupon that lapses while the buyer chooses is refused, and not offered again', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('coupons/order/sample', {
    change: data => (data as object[]).map(coupon => ({ ...coupon, currency: 'EUR' })),
    times: 1,
  })
  await app.open('/pages/users/order_confirm/index?preOrderNo=sample')
  const checkout = app.screen('/pages/users/order_confirm/index')
  await checkout.getByTestId('coupons').click()
  const coupons = page.getByRole('dialog').getByTestId('coupon')
  await expect(coupons.filter({ hasText: 'A gift for Eid' })).toContainText('€')
  sandbox.world.marked.delete('1:COUPON:7')
  await coupons.filter({ hasText: 'A gift for Eid' }).click()
  await expect(app.toast).toHaveText('This coupon cannot be used for this order')
  await expect(checkout.getByText('$67.80 USD')).toBeVisible()
  await checkout.getByTestId('coupons').click()
  await expect(coupons.filter({ hasText: 'Welcome back' })).toBeVisible()
  await expect(coupons.filter({ hasText: 'A gift for Eid' })).toHaveCount(0)

  // one that is used on another phone once it was chosen leaves the checkout; all else can still be changed
  await coupons.filter({ hasText: 'Welcome back' }).click()
  await expect(checkout.getByText('$62.80 USD')).toBeVisible()
  await expect(app.toast).toBeHidden()
  sandbox.world.marked.delete('1:COUPON:6')
  const points = checkout.getByRole('switch')
  await points.click()
  await expect(app.toast).toHaveText('This coupon cannot be used for this order')
  await expect(checkout.getByTestId('coupons')).toContainText('Please select')
  await expect(points).toBeChecked()

  // nor does it hold up the order itself
  sandbox.world.marked.add('1:COUPON:6')
  // a second tap on a coupon takes it off again
  for (const chosen of ['Welcome back', 'Please select', 'Welcome back']) {
    await checkout.getByTestId('coupons').click()
    await coupons.filter({ hasText: 'Welcome back' }).click()
    await expect(checkout.getByTestId('coupons')).toContainText(chosen)
  }
  await expect(checkout.getByTestId('pay')).toBeEnabled()
  sandbox.world.marked.delete('1:COUPON:6')
  await checkout.getByRole('radio', { name: 'Balance Pay' }).click()
  await checkout.getByTestId('pay').click()
  await expect(checkout.getByTestId('coupons')).toContainText('Please select')
  await checkout.getByTestId('pay').click()
  await expect(app.screen('/pages/order_pay_status/index').getByTestId('outcome')).toBeVisible()
})
