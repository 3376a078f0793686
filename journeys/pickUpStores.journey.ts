import { App, expect, test } from './app'

const CHECKOUT = '/pages/users/order_confirm/index'
const STORES = '/pages/users/goods_details_store/index'
const CALL = 'store/list'

const rows = (app: App) => app.screen(STORES).getByTestId('store')
const asked = (app: App) => app.sandbox.asked(CALL).map(({ query }) => [query.page, query.latitude, query.longitude])

test('the store that is tapped is the one of the order, and is asked for from where the phone is now', async ({
  app,
  page,
  sandbox,
}) => {
  const KUALA_LUMPUR = ['1', '3.139', '101.687']
  // of last year
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, user_latitude: 41, user_longitude: 29 })
  await app.open(`${CHECKOUT}?preOrderNo=sample`)
  const checkout = app.screen(CHECKOUT)
  await checkout.getByRole('tab', { name: 'Store Pick Up' }).click()
  const place = checkout.getByTestId('place')
  await expect(place).toContainText('Tesmira KLCC')
  expect(asked(app)).toEqual([KUALA_LUMPUR])
  await place.click()
  await expect(rows(app).first()).toContainText('Tesmira KLCC')
  await expect(app.screen(STORES).getByTestId('map').first()).toHaveText(/Distance 3\.\d{1,2} km/)
  expect(asked(app).at(-1)).toEqual(KUALA_LUMPUR)
  expect([await app.stored('user_latitude'), await app.stored('user_longitude')]).toEqual([3.139, 101.687])
  await rows(app).filter({ hasText: 'Shah Alam' }).dblclick()
  await expect(place).toContainText('Tesmira Shah Alam')
  await expect(page.locator(`[data-page="${STORES}"]`)).toHaveCount(0)
})

test('without a position the stores are there all the same, and a page that failed can be asked for again', async ({
  app,
  context,
  sandbox,
}) => {
  await context.clearPermissions()
  sandbox.when(CALL, { refuse: 'Our stores are resting', times: 1 })
  await app.open(STORES)
  await app.screen(STORES).getByTestId('retry').click()
  await expect(rows(app)).toHaveCount(4)
  await expect(app.screen(STORES).getByTestId('map').first()).toHaveText('View Map')
  expect(asked(app)).toEqual([
    ['1', '', ''],
    ['1', '', ''],
  ])

  // the checkout chooses the store near the last known position
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    UID: 1,
    LOCATION: { latitude: 5.41, longitude: 100.33, timestamp: Date.now() - 3_600_000 },
  })
  await app.open(`${CHECKOUT}?preOrderNo=sample`)
  await app.screen(CHECKOUT).getByRole('tab', { name: 'Store Pick Up' }).click()
  await expect(app.screen(CHECKOUT).getByTestId('place')).toContainText('Tesmira George Town')
})

test('a position that comes late begins the list anew, so that all its pages are counted from there', async ({
  app,
  page,
  sandbox,
}) => {
  await page.addInitScript(() => {
    const { geolocation } = navigator
    const ask = geolocation.getCurrentPosition.bind(geolocation)
    geolocation.getCurrentPosition = (...question) => void setTimeout(() => ask(...question), 1000)
  })
  sandbox.when(CALL, {
    change: answer => {
      const { list, ...rest } = answer as { list: object[] }
      return { ...rest, totalPage: 2, list: Array.from({ length: 20 }, (_, id) => ({ ...list[0], id })) }
    },
  })
  await app.open(STORES)
  await expect(app.screen(STORES).getByTestId('map').first()).toHaveText('View Map')
  await expect(app.screen(STORES).getByTestId('map').first()).toHaveText(/Distance/)
  await app
    .screen(STORES)
    .locator('.scroller')
    .evaluate(view => view.scrollTo(0, view.scrollHeight))
  await expect
    .poll(() => asked(app))
    .toEqual([
      ['1', '', ''],
      ['1', '3.139', '101.687'],
      ['2', '3.139', '101.687'],
    ])
})
