import { refuse } from '../sandbox/protocol'
import { expect, leaveAndReturn, test, type App } from './app'

const CART = '/pages/order_addcart/order_addcart'

async function openCart(app: App) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(CART)
  const screen = app.screen(CART)
  const line = (name: string) => screen.getByTestId('cart-line').filter({ hasText: name })
  await expect(line('Sidr honey')).toBeVisible()
  return { screen, line, total: screen.getByTestId('total'), pieces: screen.getByTestId('pieces') }
}

test('what is ticked is bought, in the number on view, once the server has agreed to it', async ({
  app,
  page,
  sandbox,
}) => {
  const { screen, line, total, pieces } = await openCart(app)
  const honey = line('Sidr honey')
  await expect(total).toHaveText('$77.78')
  await expect(pieces).toHaveText('5')
  await expect(line('Velvet prayer mat').getByRole('checkbox')).toBeDisabled()

  // two quick taps end in one number
  sandbox.when('cart/num', { delay: 300, times: 1 })
  await honey.getByRole('button').nth(2).dblclick()
  await expect(honey.getByRole('spinbutton')).toHaveValue('3')
  await expect(total).toHaveText('$141.78')
  await expect(pieces).toHaveText('7')
  expect(sandbox.asked('cart/num').map(({ body }) => body.number)).toEqual([2, 3])

  // refused while the checkout waits for it: the old number is back, and nothing is ordered
  sandbox.when('cart/num', { delay: 300, refuse: 'Only 3 left', times: 1 })
  await honey.getByRole('button').nth(2).click()
  await screen.getByRole('button', { name: 'Checkout' }).click()
  await expect(app.toast).toHaveText('Only 3 left')
  await expect(honey.getByRole('spinbutton')).toHaveValue('3')
  await expect(total).toHaveText('$141.78')
  expect(sandbox.asked('order/pre/order')).toEqual([])
  expect(sandbox.asked('cart/num').map(({ body }) => body.number)).toEqual([2, 3, 4])

  // a look at the product while a number is on its way: the list that is renewed meanwhile does not know it
  sandbox.when('cart/num', { delay: 2000, times: 1 })
  await honey.getByRole('button').nth(1).click()
  await honey.getByRole('button', { name: /^Sidr honey/ }).click()
  await expect(app.screen('/pages/goods_details/index')).toBeVisible()
  const before = sandbox.asked('cart/list').length
  await page.goBack()
  await expect.poll(() => sandbox.asked('cart/list').length).toBe(before + 2)
  await page.waitForTimeout(200)
  await expect(honey.getByRole('spinbutton')).toHaveValue('2')
  await expect(pieces).toHaveText('6')
  await honey.getByRole('button').nth(2).click()
  await expect(pieces).toHaveText('7')
  expect(
    sandbox
      .asked('cart/num')
      .slice(3)
      .map(({ body }) => body.number),
  ).toEqual([2, 3])

  // the server has the new number although its response is lost
  sandbox.when('cart/num', { lose: true, times: 1 })
  await honey.getByRole('button').nth(2).click()
  await expect(app.toast).toContainText('may have arrived')
  await expect(honey.getByRole('spinbutton')).toHaveValue('4')
  await expect(pieces).toHaveText('8')

  // the cart is closed and opened again before the server has the new number
  sandbox.when('cart/num', { delay: 1000, times: 1 })
  await honey.getByRole('button').nth(1).click()
  await page.evaluate(address => (location.hash = address), `${CART}?again`)
  await expect(pieces).toHaveText('7')
  await expect(honey.getByRole('spinbutton')).toHaveValue('3')

  await line('Chiffon scarf').getByRole('checkbox').click()
  await expect(total).toHaveText('$125.88')
  await screen.getByRole('button', { name: 'Checkout' }).click()
  const remark = app.screen('/pages/users/order_confirm/index').getByLabel('Please enter a remark (optional)')
  await remark.fill('The honey is a gift')
  expect(sandbox.asked('order/pre/order')[0]!.body).toMatchObject({
    preOrderType: 'shoppingCart',
    orderDetails: [{ shoppingCartId: 1 }, { shoppingCartId: 2 }],
  })

  // the remark is not sent with something else
  await page.goBack()
  await honey.getByRole('checkbox').click()
  await screen.getByRole('button', { name: 'Checkout' }).click()
  await expect(remark).toHaveValue('')

  // whoever looks at something else meanwhile is not called back to the checkout
  await page.goBack()
  sandbox.when('cart/num', { delay: 2500, times: 1 })
  const changed = page.waitForResponse('**/cart/num')
  await honey.getByRole('button').nth(1).click()
  await screen.getByRole('button', { name: 'Checkout' }).click()
  await honey.getByRole('button', { name: /^Sidr honey/ }).click()
  await changed
  await page.waitForTimeout(300)
  await expect(app.screen('/pages/goods_details/index')).toBeVisible()
  expect(sandbox.asked('order/pre/order')).toHaveLength(2)
})

test('options that are gone are chosen again, and the line can be bought', async ({ app, sandbox }) => {
  // as floating-point numbers, the prices add up to slightly more
  sandbox.world.cart[0]!.count = 5
  sandbox.world.cart.push({ ...sandbox.world.cart[3]!, id: 9 })
  const { line, total } = await openCart(app)
  await expect(total).toHaveText('$122.60')
  const mat = line('Velvet prayer mat').first()
  const sheet = app.page.getByTestId('variants')
  sandbox.when('product/detail/2', { refuse: 'The shop is busy', times: 1 })
  await mat.getByRole('button', { name: 'Reselect' }).click()
  await expect(app.toast).toHaveText('The shop is busy')
  await mat.getByRole('button', { name: 'Reselect' }).click()
  await sheet.getByRole('radio', { name: 'Blue' }).click()
  sandbox.when('cart/resetcart', { refuse: 'Sold out', times: 1 })
  await sheet.getByTestId('confirm-variant').click()
  await expect(app.toast).toHaveText('Sold out')
  await sheet.getByTestId('confirm-variant').click()
  await expect(sheet).toBeHidden()
  await expect(mat.getByRole('checkbox')).toBeChecked()

  // for another mat nothing has been chosen yet
  await line('Velvet prayer mat').last().getByRole('button', { name: 'Reselect' }).click()
  await expect(sheet.getByRole('radio', { name: 'Green' })).toBeChecked()
})

test('nothing leaves the cart unasked; an empty one shows what others like', async ({ app, page, sandbox }) => {
  const { screen, line, total } = await openCart(app)
  const [product] = sandbox.world.cart
  await screen.getByRole('button', { name: 'Manage' }).click()
  const remove = screen.getByRole('button', { name: 'Delete' })
  await remove.click()
  await page.getByTestId('modal-cancel').click()

  await screen.getByRole('checkbox', { name: 'Select All' }).click()
  await screen.getByRole('checkbox', { name: 'Select All' }).click()
  await remove.click()
  await expect(app.toast).toHaveText('Please select a product')
  await line('Velvet prayer mat').getByRole('checkbox').click()
  await remove.click()
  sandbox.when('cart/delete', { refuse: 'The shop is busy', times: 1 })
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('The shop is busy')
  await remove.click()
  // the server removes it although its response is lost
  sandbox.when('cart/delete', { lose: true, times: 1 })
  await page.getByTestId('modal-confirm').click()
  await expect(line('Velvet prayer mat')).toBeHidden()
  await expect(screen.getByTestId('cart-line')).toHaveCount(3)
  expect(sandbox.asked('cart/delete')).toHaveLength(2)

  // what was not removed can still be bought
  await screen.getByRole('button', { name: 'Cancel' }).click()
  await expect(total).toHaveText('$77.78')
  await screen.getByRole('button', { name: 'Manage' }).click()
  await screen.getByRole('button', { name: 'Favorites' }).click()
  await expect(app.toast).toHaveText('Collection Success')
  await remove.click()
  await page.getByTestId('modal-confirm').click()
  await expect(screen.getByTestId('cart-line')).toHaveCount(0)
  await expect(screen.getByTestId('gone-line')).toHaveCount(2)
  sandbox.when('cart/delete', { lose: true, times: 1 })
  await screen.getByRole('button', { name: 'Clear' }).click()
  await expect(screen.getByTestId('empty')).toHaveText('Your cart is empty')
  await expect(screen.getByTestId('product-card').first()).toBeVisible()

  // something is added meanwhile, and the list with it is refused
  sandbox.world.cart.push(product!)
  sandbox.when('cart/list', { refuse: 'The shop is busy' })
  await leaveAndReturn(page)
  await expect(screen.getByTestId('failed')).toContainText('The shop is busy')
  sandbox.calm('cart/list')
  await screen.getByTestId('retry').click()
  await expect(screen.getByTestId('cart-line')).toHaveCount(1)
})

test('a large cart has one total; what was sold out meanwhile is said and shown', async ({ app, page, sandbox }) => {
  const { cart, goods } = sandbox.world
  const more = goods.filter(({ id, variants, withdrawn }) => id > 30 && !withdrawn && variants[0]!.stock).slice(0, 41)
  cart.push(
    ...more.map(({ id, variants }, index) => ({
      id: 100 + index,
      uid: 1,
      productId: id,
      variantId: variants[0]!.id,
      count: 1,
    })),
  )
  // the last page is lost once: nobody pays for a part
  sandbox.when('cart/list', {
    change: (data, { query }) =>
      query.isValid === 'true' && query.page === '3' && isLost ? refuse('The shop is busy') : data,
  })
  let isLost = true
  const { screen, line, total } = await openCart(app)
  await expect(screen.getByRole('alert')).toContainText('The shop is busy')
  await expect(screen.getByRole('button', { name: 'Checkout' })).toBeDisabled()
  await expect(total).toHaveCount(0)
  await line('Sidr honey').getByRole('button').nth(2).click()
  isLost = false
  await screen.getByTestId('retry').click()
  await expect(total).toBeVisible()
  await expect(screen.getByRole('checkbox', { name: 'Select All' })).toHaveText('Select All (44)')
  await expect(line('Sidr honey').getByRole('spinbutton')).toHaveValue('2')
  expect(
    sandbox
      .asked('cart/list')
      .filter(({ query }) => query.isValid === 'true')
      .map(({ query }) => query.page),
  ).toEqual(['1', '2', '3', '1', '2', '3'])

  goods.find(({ id }) => id === 3)!.variants[0]!.stock = 0
  await screen.getByRole('button', { name: 'Checkout' }).click()
  await expect(app.toast).toContainText('Sold out')
  await expect(line('Sidr honey').getByRole('button', { name: 'Reselect' })).toBeVisible()
  await expect(screen.getByRole('checkbox', { name: 'Select All' })).toHaveText('Select All (43)')

  // of one far down there is less now than the cart holds
  const last = cart.at(-1)!
  last.count = 3
  more.at(-1)!.variants[0]!.stock = 1
  await expect(app.toast).toBeHidden()
  await screen.getByRole('button', { name: 'Checkout' }).click()
  await expect(app.toast).toHaveText('Only 1 left')
  const short = screen.getByTestId('short')
  await expect(short).toBeInViewport({ ratio: 1 })
  await expect(short).toHaveText('Stock: 1')
  await screen
    .getByTestId('cart-line')
    .filter({ has: page.getByTestId('short') })
    .getByRole('button', { name: 'One less' })
    .click()
  await expect(short).toHaveCount(0)
  await expect.poll(() => last.count).toBe(1)
})
