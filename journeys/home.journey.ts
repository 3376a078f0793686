import { expect, waitForHistory, test } from './app'

const HOME = '/pages/index/index'
const CITIES = '/pages/city_list/index'
const STRIP = 'restaurant/special/recommend'

test('Home finds the city at the phone’s position and recommends its restaurants', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  sandbox.when('index', {
    change: data => ({
      ...(data as object),
      menus: [{ name: 'Market', pic: '/pictures/place/handshake.jpg', url: '/pages/trades/index' }],
    }),
  })
  await context.setGeolocation({ latitude: 41.01, longitude: 28.97 })
  await app.open()
  const home = app.screen(HOME)
  await expect(home.getByTestId('city')).toHaveText('Istanbul')
  await expect(home.getByText('Usta Hamza 1970').first()).toBeVisible()
  expect(sandbox.asked(STRIP).map(({ query }) => query.cityId)).toEqual(['2', '3'])
  expect(sandbox.asked('restaurant/city/location')).toHaveLength(1)
  expect(sandbox.asked('index')).toHaveLength(1)
  await expect.poll(() => app.stored('chatUrl')).toBe(`${sandbox.url}/support?lang=en`)

  await home.getByRole('tab', { name: 'Taste City' }).click()
  await expect(home.getByText('Fıstık Baklava').first()).toBeVisible()
  expect(sandbox.asked(STRIP).at(-1)?.query).toEqual({
    cityId: '3',
    recommendType: 'local_special',
    page: '1',
    limit: '20',
  })
  // a tap on the selected tab asks anew
  await home.getByRole('tab', { name: 'Taste City' }).click()
  await expect.poll(() => sandbox.asked(STRIP).length).toBe(4)

  // a menu entry that names a tab switches to it
  await home.getByRole('button', { name: 'Market' }).click()
  await expect(page.locator('[data-tab="/pages/trades/index"]')).toHaveAttribute('aria-current', 'page')
})

test('without a position Home asks for a city once, and once more after another try; it stays usable without an answer', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.clearPermissions()
  await app.open()
  await expect(app.screen(CITIES)).toBeVisible()
  await page.goBack()
  const home = app.screen(HOME)
  await expect(home.getByTestId('city')).toHaveText('Unknown City')
  await expect(home.getByText('Nasi Lemak Mak Limah').first()).toBeVisible()

  // asked for its position, the phone says why there is none instead of opening the list again
  await home.getByTestId('city').click()
  await app.screen(CITIES).getByRole('button', { name: 'Reposition' }).click()
  await expect(page.getByTestId('modal')).toContainText('Please allow location access in Settings')
  await expect(page.getByTestId('modal-confirm')).toHaveText('Go to Settings')
  await page.getByTestId('modal-cancel').click()
  await expect(home.getByTestId('city')).toHaveText('Unknown City')

  // a city without an id is of no use either
  await context.grantPermissions(['geolocation'])
  sandbox.when('restaurant/city/location', { data: { userLangCityName: 'Nowhere' } })
  await home.getByTestId('city').click()
  await app.screen(CITIES).evaluate(cities => (cities.dataset.test = 'left'))
  await app.screen(CITIES).getByRole('button', { name: 'Reposition' }).click()
  // Home is on view for a moment only
  await expect(page.getByTestId('left')).toHaveCount(0)
  await expect(app.screen(CITIES)).toBeVisible()
  await expect(app.toast).toHaveText('Location failed')
  await waitForHistory(page)
  await page.goBack()
  await expect(home.getByTestId('city')).toHaveText('Unknown City')

  await page.locator('[data-tab="/pages/user/index"]').click()
  const asked = Promise.all(
    ['restaurant/city/location', STRIP].map(path => page.waitForResponse(response => response.url().includes(path))),
  )
  await page.locator(`[data-tab="${HOME}"]`).click()
  await asked
  await expect(app.screen(CITIES)).toBeHidden()

  // nor does it ask again after signing in, when the screen is created anew
  await page.locator('[data-tab="/pages/user/index"]').click()
  await app.screen('/pages/user/index').getByRole('button', { name: 'Login Now' }).click()
  const askedAgain = page.waitForResponse(response => response.url().includes('restaurant/city/location'))
  await app.signIn()
  await askedAgain
  await expect(home.getByTestId('city')).toHaveText('Unknown City')
  await expect(app.screen(CITIES)).toBeHidden()
})

test('a favourite shows at once, is taken back when the server refuses, and stays when only the answer is lost', async ({
  app,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  sandbox.when('restaurant/favorite', { refuse: 'Not now', delay: 2500, times: 1 })
  sandbox.when('restaurant/favorite', { lose: true, times: 1 })
  await app.open()
  const heart = app.screen(HOME).getByRole('button', { name: 'Favorites' }).nth(1)
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  await heart.click()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  await heart.click()
  await expect.poll(() => sandbox.asked('restaurant/info').length).toBe(1)
  expect(sandbox.asked('restaurant/favorite').map(({ body }) => body)).toEqual(
    Array(2).fill({ rid: 202, favorite: true }),
  )
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
})

test('Home says why it is not there, and one tap asks for all of it, also while the first call hangs', async ({
  app,
  sandbox,
}) => {
  for (const path of ['index', STRIP]) sandbox.when(path, { refuse: 'The kitchen is closed', times: 1 })
  await app.open()
  const home = app.screen(HOME)
  await expect(home.getByText('The kitchen is closed')).toHaveCount(2)
  sandbox.when('index', { delay: 30_000, times: 1 })
  await home.getByRole('button', { name: 'Retry' }).first().click()
  await expect(home.getByText('Nasi Lemak Mak Limah').first()).toBeVisible()
  await expect(home.getByText('longer than usual')).toBeVisible()
  await home.getByRole('button', { name: 'Retry' }).first().click()
  await expect(home.getByRole('button', { name: 'AI Scan' })).toBeVisible()
})

test('whoever has not finished the survey is reminded once a day', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2 })
  await app.open()
  const reminder = page.getByTestId('survey-reminder')
  await reminder.getByRole('button', { name: 'Remind Me Later' }).click()
  await expect(reminder).toBeHidden()
  expect(Date.now() - (await app.stored('survey_remind_2'))!).toBeLessThan(60_000)
  await page.locator('[data-tab="/pages/user/index"]').click()
  await page.locator(`[data-tab="${HOME}"]`).click()
  await expect.poll(() => sandbox.asked('survey/completed').length).toBe(2)
  await page.waitForTimeout(500)
  await expect(reminder).toBeHidden()

  await app.store({ survey_remind_2: Date.now() - 86_400_001 })
  await app.open()
  await reminder.getByRole('button', { name: 'Fill Now' }).click()
  await expect(app.screen('/pages/survey/index')).toBeVisible()
})

test('banners go on by themselves, in the direction of the language, and follow a finger', async ({ app }) => {
  await app.store({ locale: 'ar', platformLocale: 'ar' })
  await app.open()
  const strip = app.screen(HOME).locator('.strip')
  const isShown = (name: string) =>
    expect(strip.getByRole('button', { name: new RegExp(`\\b${name}$`) })).toBeInViewport({ ratio: 0.9 })
  await isShown('1')
  await isShown('2')
  await strip.evaluate(element => element.scrollBy(-element.clientWidth, 0))
  await isShown('3')
})
