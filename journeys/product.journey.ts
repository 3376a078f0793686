import { expect, leaveAndReturn, test, type App } from './app'

const PRODUCT = '/pages/goods_details/index'
const REVIEWS = '/pages/users/goods_comment_list/index'
const CHECKOUT = '/pages/users/order_confirm/index'
const DETAIL = 'product/detail/1'

const signedIn = (app: App) => app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
const parts = (app: App) => {
  const screen = app.screen(PRODUCT)
  return {
    screen,
    sheet: screen.getByTestId('variants'),
    add: screen.getByTestId('add-cart'),
    buy: screen.getByTestId('buy'),
  }
}

test('a visitor follows a shared link, chooses, signs in and buys; who shared it is bound then', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('user/spread/bind', { refuse: 'Somebody else has invited you' })
  await app.follow(`${PRODUCT}?id=1&spread=7`)
  const { screen, sheet, add, buy } = parts(app)
  await expect(screen.getByTestId('price')).toHaveText('$24.90')
  await expect(screen.getByText('Full $30 minus $5')).toBeVisible()
  await page.waitForTimeout(2300)
  await expect(screen).toBeVisible()
  expect(sandbox.asked('user/spread/bind')).toEqual([])

  await screen.getByTestId('choose').click()
  await sheet.getByRole('radio', { name: 'Pistachio' }).click()
  await sheet.getByRole('radio', { name: '9 pieces' }).click()
  await expect(sheet.getByTestId('variant-price')).toHaveText('$14.94')
  await buy.click()
  await app.signIn()
  await expect(sheet.getByTestId('variant-price')).toHaveText('$14.94')
  const count = sheet.getByRole('spinbutton')
  await count.fill('')
  await expect(count).toHaveValue('')
  // iPhones zoom in on smaller fields
  await expect(count).toHaveCSS('font-size', '16px')
  await count.pressSequentially('٣')
  await buy.click()
  await expect(app.screen(CHECKOUT)).toBeVisible()
  expect(sandbox.asked('order/pre/order').map(({ body }) => body)).toEqual([
    { preOrderType: 'buyNow', orderDetails: [{ attrValueId: 1005, productId: 1, productNum: 3 }] },
  ])
  await expect.poll(() => sandbox.asked('user/spread/bind').map(({ body }) => body.spread)).toEqual(['7'])
  // refused or not, the friend has brought nobody else who signs in on this phone
  await expect.poll(() => app.stored('spread')).toBeUndefined()

  // the choice is kept, its sheet has closed
  await page.goBack()
  await expect(sheet).toBeHidden()
  await add.click()
  await page.waitForTimeout(500)
  await add.click()
  await expect(app.toast).toHaveText('Added to cart')
  await expect(sheet).toBeHidden()
  await expect(screen.getByTestId('cart')).toContainText('5')
  expect(sandbox.asked('cart/save').map(({ body }) => body)).toEqual([
    { productId: 1, cartNum: 3, isNew: false, productAttrUnique: 1005 },
  ])

  // the server is told again for this user, but only until it accepts the friend
  sandbox.calm('user/spread/bind')
  await app.open()
  await expect.poll(() => sandbox.asked('user/spread/bind').map(({ body }) => body.spread)).toEqual(['7', '7'])
  await expect.poll(() => app.stored('referrer')).toBeUndefined()
})

for (const [locale, pistachio] of [
  ['en', 'Pistachio'],
  ['ar', 'فستق'],
] as const)
  test(`a visitor who closes the choice and signs in, in English, finds it again: ${pistachio}`, async ({
    app,
    page,
  }) => {
    await app.store({ locale })
    await app.open(`${PRODUCT}?id=1`)
    const { screen, sheet, buy } = parts(app)
    await screen.getByTestId('choose').click()
    await sheet.getByRole('radio', { name: pistachio }).click()
    await sheet.getByRole('spinbutton').fill('3')
    await page.goBack()
    await buy.click()
    await page.getByTestId('language').click()
    await page.getByTestId('languages').getByText('English').click()
    await app.signIn()
    await expect(screen.getByTestId('choose')).toContainText('Pistachio')
    await buy.click()
    await expect(sheet.getByRole('spinbutton')).toHaveValue('3')
  })

test('the first tap only shows what is bought; what sold out meanwhile says so and stays out of the cart', async ({
  app,
  page,
  sandbox,
}) => {
  await signedIn(app)
  await app.open(`${PRODUCT}?id=1`)
  const { screen, sheet, add, buy } = parts(app)
  await add.dblclick()
  await expect(sheet).toBeVisible()
  // who looks before the next tap takes longer than a double tap
  await page.waitForTimeout(500)
  expect(sandbox.asked('cart/save')).toEqual([])
  for (const variant of sandbox.world.goods[0]!.variants.slice(0, 3)) variant.stock = 0
  await add.click()
  await expect(app.toast).toHaveText('Sold out. Please choose another one.')
  await expect(screen.getByTestId('sold-out')).toBeVisible()
  await sheet.getByRole('radio', { name: 'Almond' }).click()
  await expect(buy).toBeEnabled()
  await add.click()
  await expect(app.toast).toHaveText('Added to cart')

  // the checkout refuses it too: it is no longer offered
  await buy.click()
  await page.waitForTimeout(500)
  for (const variant of sandbox.world.goods[0]!.variants) variant.stock = 0
  await page.waitForTimeout(500)
  await buy.click()
  await expect(screen.getByTestId('sold-out')).toBeVisible()
  await sheet.getByRole('button', { name: 'Close' }).click()

  const heart = screen.getByRole('button', { name: 'Favorites' })
  sandbox.when('collect/add', { refuse: 'Your list is full', times: 1 })
  await heart.click()
  await expect(app.toast).toHaveText('Your list is full')
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  // the server adds it although its response is lost
  sandbox.when('collect/add', { lose: true, times: 1 })
  await heart.click()
  await expect(app.toast).toContainText('may have arrived')
  await expect(heart).toHaveAttribute('aria-pressed', 'true')

  // the next day, the shop has new ones
  for (const variant of sandbox.world.goods[0]!.variants) variant.stock = 5
  sandbox.clockAhead = 24 * 3_600_000
  await page.clock.setSystemTime(Date.now() + sandbox.clockAhead)
  const requestCount = sandbox.asked('product/detail/1').length
  sandbox.when('product/detail/1', { refuse: 'Busy', times: 1 })
  await leaveAndReturn(page)
  await expect.poll(() => sandbox.asked('product/detail/1').length).toBe(requestCount + 1)
  await page.waitForTimeout(500)
  await expect(screen.getByTestId('price')).toBeVisible()
  await leaveAndReturn(page)
  await expect(buy).toBeEnabled()
})

test('a code leads to its product; broken pictures, wild descriptions and odd rates do no harm', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when(DETAIL, {
    change: detail => {
      const { productInfo, ...rest } = detail as { productInfo: object }
      const content = `<script>window.ran = 1</script><img src="x" onerror="window.ran = 1"><table><tr>${'<td>unbreakable</td>'.repeat(60)}</tr></table><a href="https://www.tesmira.example/#/pages/goods_details/index?id=4&spread=9">Tea</a>`
      return { ...rest, productInfo: { ...productInfo, sliderImage: '["/a.jpg', content } }
    },
  })
  sandbox.when('reply/config/1', { data: { sumCount: 100, replyChance: 0.57 } })
  sandbox.when('product/good', { refuse: 'Busy' })
  await app.open(`${PRODUCT}?scene=${encodeURIComponent(encodeURIComponent('id=1&pid=9'))}`)
  const { screen } = parts(app)
  await expect(screen.getByTestId('reviews')).toContainText('57%')
  await expect(screen.getByText('1 / 1')).toBeVisible()
  expect(
    await page.evaluate(() => [(window as { ran?: 1 }).ran, document.documentElement.scrollWidth <= innerWidth]),
  ).toEqual([undefined, true])

  // the bar leads to the sections, and out of them
  await expect(screen.getByRole('tab', { includeHidden: true })).toHaveText(['Product', 'Reviews', 'Details'])
  await screen.getByRole('link', { name: 'Tea' }).scrollIntoViewIfNeeded()
  await expect(screen.getByRole('tab', { name: 'Details' })).toHaveAttribute('aria-selected', 'true')
  await screen.getByRole('tab', { name: 'Reviews' }).click()
  await expect(screen.getByTestId('product-review')).toBeInViewport()
  await screen.getByRole('link', { name: 'Tea' }).click()
  // without variants
  await expect(app.screen(PRODUCT).getByTestId('price')).toHaveText('$9.90')
  await page.goBack()
  await screen.getByTestId('reviews').click()

  const reviews = app.screen(REVIEWS)
  await expect(reviews.getByTestId('product-review').first()).toBeVisible()
  sandbox.when('reply/list/1', { delay: 500, times: 1 })
  await reviews.getByRole('tab', { name: 'Average' }).click()
  await reviews.getByRole('tab', { name: 'Poor' }).click()
  await expect(reviews.getByTestId('product-review').first()).toContainText('It came a week late')
  await page.waitForTimeout(600)
  await expect(reviews.getByTestId('product-review').first()).toContainText('It came a week late')
})

test('a product begins with what the list knew, and sells nothing before the rest has come', async ({
  app,
  sandbox,
}) => {
  sandbox.when('product/detail/2', { delay: 1500, refuse: 'Busy', times: 1 })
  await app.open('/pages/goods_list/index')
  await app.screen('/pages/goods_list/index').getByRole('button', { name: 'Velvet prayer mat' }).first().click()
  const { screen, buy } = parts(app)
  await expect(screen.getByTestId('price')).toHaveText('$38.00')
  await expect(buy).toHaveCount(0)
  await expect(screen.getByText('Busy')).toBeVisible()
  await screen.getByTestId('retry').click()
  await expect(buy).toBeEnabled()
})

test('a product that is gone or has no name can be left', async ({ app, page, sandbox }) => {
  await app.open(`${PRODUCT}?id=121`)
  const { screen } = parts(app)
  await expect(screen.getByText('This product is no longer available')).toBeVisible()
  await screen.getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await app.open(`${PRODUCT}?id=121`)
  await screen.getByTestId('shop').click()
  await expect(app.screen('/pages/goods_cate/goods_cate')).toBeVisible()
  await app.open(PRODUCT)
  await expect(app.toast).toHaveText('This link does not say which product to show')
  await expect(app.screen('/pages/index/index')).toBeVisible()

  // goods with a film are bought at once
  sandbox.when('product/detail/4', {
    change: detail => {
      const { productInfo, ...rest } = detail as { productInfo: object }
      return { ...rest, productInfo: { ...productInfo, videoLink: '/films/istanbul.webm' } }
    },
  })
  await app.open(`${PRODUCT}?id=4&type=video`)
  await expect(screen.getByTestId('buy')).toBeVisible()
  await page.waitForLoadState('networkidle')
  await expect(screen.getByTestId('add-cart')).toHaveCount(0)
  await expect(page.getByText('Full $30 minus $5')).toHaveCount(0)
  expect(sandbox.asked('coupons').filter(({ query }) => query.productId === '4')).toEqual([])
  // which rests when the page is covered
  const film = page.locator(`[data-page="${PRODUCT}"] video`)
  await film.evaluate((video: HTMLVideoElement) => Object.assign(video, { muted: true, loop: true }).play())
  await screen.getByTestId('buy').click()
  await expect.poll(() => film.evaluate((video: HTMLVideoElement) => video.paused)).toBe(true)
})

test('coupons are taken and a poster is kept; a picture that does not come can be asked for again', async ({
  app,
  page,
  sandbox,
}) => {
  await signedIn(app)
  const { screen } = parts(app)
  // without a minimum and a currency of its own, and with both
  sandbox.when('coupons', { data: [{ id: 2, name: 'Welcome', money: '5.00', currency: '' }], times: 1 })
  await app.open(`${PRODUCT}?id=1`)
  await expect(screen.getByTestId('coupons')).toContainText('$5 · Welcome')
  await app.open(`${PRODUCT}?id=1`)
  await expect(screen.getByTestId('coupons')).toContainText('Full $30 minus $5')
  await screen.getByTestId('coupons').click()
  await page.getByRole('tab', { name: 'Product Coupon' }).click()
  await page.getByRole('button', { name: 'For this product' }).click()
  await expect(app.toast).toHaveText('Receive Success')
  expect(sandbox.asked('coupon/receive').map(({ body }) => body)).toEqual([{ couponId: 4 }])

  sandbox.when('qrcode/base64', { refuse: 'No picture', times: 1 })
  await screen.getByTestId('share-product').click()
  const poster = page.getByTestId('poster')
  await expect(poster.getByText('Failed to generate the poster')).toBeVisible()
  sandbox.when('qrcode/base64', { delay: 1000, times: 1 })
  await poster.getByTestId('retry').click()
  // closed while it was being drawn
  await page.goBack()
  await expect(poster).toBeHidden()
  await screen.getByTestId('share-product').click()
  await expect(poster.locator('img')).toBeVisible()
  const [file] = await Promise.all([page.waitForEvent('download'), poster.getByTestId('save-poster').click()])
  expect(file.suggestedFilename()).toBe('tesmira-poster.jpg')
  await expect(app.toast).toHaveText('Poster saved')

  // the price has changed since
  await page.goBack()
  const posterCount = sandbox.asked('qrcode/base64').length
  sandbox.when(DETAIL, {
    change: detail => {
      const { productInfo, ...rest } = detail as { productInfo: object }
      return { ...rest, productInfo: { ...productInfo, price: '19.90' } }
    },
  })
  await page.clock.setFixedTime(Date.now() + 3_600_000)
  await leaveAndReturn(page)
  await expect(screen.getByTestId('price')).toHaveText('$19.90')
  await screen.getByTestId('share-product').click()
  await expect.poll(() => sandbox.asked('qrcode/base64').length).toBe(posterCount + 1)
  await expect(poster.locator('img')).toBeVisible()
})

test('whoever leaves while the checkout is on its way is not called back to it', async ({ app, page, sandbox }) => {
  await signedIn(app)
  await app.open(`${PRODUCT}?id=4`)
  const { sheet, buy } = parts(app)
  await buy.click()
  await expect(sheet).toBeVisible()
  await page.waitForTimeout(500)
  sandbox.when('order/pre/order', { delay: 1200 })
  const answered = page.waitForResponse(/order\/pre\/order/)
  await buy.click()
  await page.goBack()
  await expect(sheet).toBeHidden()
  await page.goBack()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await answered
  await page.waitForTimeout(500)
  await expect(app.screen(CHECKOUT)).toHaveCount(0)
})
