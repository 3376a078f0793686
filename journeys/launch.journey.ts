import type { Page } from '@playwright/test'
import type { ReviewPromptRecord } from '../src/services/rating/reviewRules'
import { expect, test, type App } from './app'
import { simulatePhone, throwPluginError } from './phone'

const HOME = '/pages/index/index'
const CITIES = '/pages/city_list/index'
const CALLBACK = '/pages/paypal/callback/index'

/** Opens the app and waits until its start has begun. */
async function start(app: App) {
  const begun = app.page.waitForRequest('**/health-check/')
  await app.open()
  await begun
}

const follow = (page: Page, link: string) =>
  page.evaluate(detail => void dispatchEvent(new CustomEvent('app-link', { detail })), link)

test('with a network at hand there is one Home with one set of questions, and a payment that comes back opens its screen', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await start(app)
  await app.screen(HOME).evaluate(home => (home.dataset.test = 'first'))
  await follow(page, 'tesmira://paypal/callback?orderId=42')
  await expect(app.screen(CALLBACK)).toBeVisible()
  await page.waitForTimeout(1300)
  await expect(app.screen(CALLBACK)).toBeVisible()
  await expect(page.getByTestId('first')).toBeAttached()
  expect(await app.toasts()).toEqual([])
  const asked = sandbox.calls.map(({ path, query }) => `${path} ${JSON.stringify(query)}`)
  expect(asked).toEqual([...new Set(asked)])
})

test('without a network the user is told once; with it Home alone starts anew, and a payment that waited opens its screen', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await page.addInitScript(() => {
    const network = { onLine: false, asked: 0 }
    Object.assign(window, { network })
    Object.defineProperty(navigator, 'onLine', { get: () => (network.asked++, network.onLine) })
  })

  await start(app)
  await app.screen(HOME).evaluate(home => (home.dataset.test = 'first'))
  await follow(page, 'tesmira://paypal/callback?internalOrderId=42')
  // longer than a toast is on view
  await expect
    .poll(() => page.evaluate(() => (window as unknown as { network: { asked: number } }).network.asked))
    .toBeGreaterThan(12)
  expect(await app.toasts()).toEqual(['Network unavailable, please check your connection'])
  await app.screen(HOME).getByTestId('city').click()
  const search = app.screen(CITIES).getByRole('searchbox')
  await search.fill('xian')

  await page.evaluate(() => Object.assign((window as unknown as { network: object }).network, { onLine: true }))
  await expect(app.screen(CALLBACK)).toBeVisible()
  await expect(page.getByTestId('first')).not.toBeAttached()
  await app.screen(CALLBACK).getByTestId('back').click()
  await expect(search).toHaveValue('xian')
})

test('a phone whose clock is two days off works as any other; where the server’s time is hidden, the user reads what is wrong', async ({
  app,
  page,
  sandbox,
}) => {
  await page.addInitScript(() => {
    const { now } = Date
    Date.now = () => now() - 2 * 86_400_000
  })
  await app.open('/pages/users/terms_use/index')
  await expect(page.getByText('What Tesmira offers')).toBeVisible()
  expect(sandbox.asked('public/terms-use')).toHaveLength(1)

  await page.route('**/api/front/**', async route => {
    const response = await route.fetch()
    const { date: _, ...headers } = response.headers()
    await route.fulfill({ response, headers })
  })
  await app.open('/pages/users/terms_use/index')
  await expect(page.getByTestId('failed')).toContainText('date or time is wrong')
})

test('a newer version is offered, and can wait', async ({ app, page, sandbox }) => {
  sandbox.when('public/version/check', {
    data: { latestVersionCode: '100700', updateDescription: 'Maps open faster', downloadUrl: 'https://store.example' },
  })
  await app.open()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('Maps open faster')
  await dialog.getByRole('button', { name: 'Update Later' }).click()
  await expect(dialog).toBeHidden()
})

test('a due rating and an update are asked for one after the other', async ({ app, page, sandbox }) => {
  await simulatePhone(page, 'android')
  sandbox.when('public/version/check', { data: { latestVersionCode: 100700, updateDescription: 'Maps open faster' } })
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    review_prompt_data: { launchCount: 1, favoriteCount: 1 } as ReviewPromptRecord,
  })
  const offered = page.waitForResponse(response => decodeURIComponent(response.url()).endsWith('/public/version/check'))
  await app.open()
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('5-star review')
  await offered
  await page.waitForTimeout(1500)
  await expect(dialog).toHaveCount(1)
  await dialog.getByRole('button', { name: 'Later' }).click()
  await expect(dialog).toContainText('Maps open faster')
})

test('nothing that fails at the start keeps the rest from starting', async ({ app, page, sandbox }) => {
  sandbox.when('health-check/', { drop: true })
  sandbox.when('public/version/check', { body: '<html>' })
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    review_prompt_data: 'garbled' as never,
    LOCATION: 'garbled' as never,
    lastVersionCheck: 'garbled' as never,
    locale: 'garbled' as never,
    deviceId: {} as never,
  })
  await start(app)
  await expect(app.screen(HOME)).toBeVisible()
  await follow(page, 'tesmira://paypal/callback?orderId=%E0%A4%A')
  await follow(page, 'tesmira://paypal/callback?orderId=42')
  await expect(app.screen(CALLBACK)).toHaveCount(1)
  expect(await app.stored('review_prompt_data')).toMatchObject({ launchCount: 1 })
  expect(await app.stored('locale')).toBe('en')
})

test('the desktop preview frames the app, and reads where the visitor is without running the answer', async ({
  page,
  sandbox,
}) => {
  await page.route('**/static/html/', async route => {
    const reply = await route.fetch()
    await route.fulfill({
      response: reply,
      body: (await reply.text()).replace('"visitor-service" content=""', '"visitor-service" content="/where"'),
    })
  })
  await page.route('**/where', route =>
    route.fulfill({ body: 'window.ran = true; var place = {"cip": "203.0.113.7", "cname": "İstanbul"};' }),
  )
  await page.goto(`${sandbox.url}/static/html/`)
  await expect(page.frameLocator('iframe').locator(`[data-page="${HOME}"]`)).toBeVisible()
  await expect
    .poll(() => page.evaluate(() => [localStorage.Ip, localStorage.cname, 'ran' in window]))
    .toEqual(['203.0.113.7', 'İstanbul', false])
})

test('a phone whose web view is too old is told what to update; any other goes on to the app', async ({
  app,
  page,
  sandbox,
  browser,
}) => {
  const address = `${sandbox.url}/static/html/update.html`
  const old = await browser.newPage({
    locale: 'ar-SA',
    userAgent: 'Mozilla/5.0 (Linux; Android 13) AppleWebKit/537.36 Version/4.0 Chrome/101.0.4951.61 Mobile',
  })
  await old.goto(address)
  await expect(old.getByText('Android System WebView')).toBeVisible()
  await expect(old.getByRole('link', { name: 'تحديث' })).toHaveAttribute(
    'href',
    'market://details?id=com.google.android.webview',
  )
  await old.close()
  await page.goto(address)
  await expect(app.screen(HOME)).toBeVisible()
})

test('whoever keeps the location of an Android phone off is asked once to switch it on', async ({ app, page }) => {
  let asked = 0
  let looked = 0
  await simulatePhone(page, 'android', {
    Geolocation: {
      checkPermissions: () => {
        looked++
        return throwPluginError('Location services are not enabled.', 'OS-PLUG-GLOC-0007')
      },
      getCurrentPosition: () => {
        asked++
        return throwPluginError('Request to enable location was denied.', 'OS-PLUG-GLOC-0009')
      },
    },
  })
  await app.open()
  await expect.poll(() => asked).toBe(1)
  await page.evaluate(() => void (location.hash = '/pages/restaurants/restaurant_list/index'))
  await expect.poll(() => looked).toBeGreaterThan(0)
  expect(asked).toBe(1)
})

test('a phone that tells of every change of its network asks for nothing anew until one is back', async ({
  app,
  page,
  sandbox,
}) => {
  const there = { connected: true, connectionType: 'wifi' }
  let isHeard = false
  const tellPhone = await simulatePhone(page, 'android', {
    Network: { getStatus: () => there, addListener: () => void (isHeard = true), removeListener: () => undefined },
  })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/user/index')
  await expect.poll(() => isHeard).toBe(true)
  await page.waitForLoadState('networkidle')
  const asked = sandbox.asked('user').length
  const change = (connected: boolean) => tellPhone('Network.networkStatusChange', { ...there, connected })
  for (const connected of [true, true, false, true, true]) await change(connected)
  await page.waitForLoadState('networkidle')
  await expect.poll(() => sandbox.asked('user').length).toBe(asked + 1)
})

test('an Android phone asks for the position once, and takes the rough one for an answer', async ({ app, page }) => {
  let asked = 0
  let state = { location: 'prompt', coarseLocation: 'prompt' }
  const fixes: boolean[] = []
  await simulatePhone(page, 'android', {
    Geolocation: {
      checkPermissions: () => state,
      requestPermissions: async () => {
        asked++
        await new Promise(resolve => setTimeout(resolve, 500))
        return (state = { location: 'prompt-with-rationale', coarseLocation: 'granted' })
      },
      getCurrentPosition: ({ enableHighAccuracy }) => {
        fixes.push(enableHighAccuracy)
        return { timestamp: Date.now(), coords: { latitude: 3.139, longitude: 101.687, accuracy: 2000 } }
      },
    },
  })
  await app.open()
  await expect.poll(() => fixes.length).toBeGreaterThan(1)
  expect([asked, new Set(fixes)]).toEqual([1, new Set([false])])
})

test('phone numbers begin with the calling code of the country where the phone is, whatever city is selected', async ({
  app,
  context,
  page,
}) => {
  await context.setGeolocation({ latitude: 41.01, longitude: 28.97 })
  await page.addInitScript(() => {
    const locate = navigator.geolocation.getCurrentPosition.bind(navigator.geolocation)
    navigator.geolocation.getCurrentPosition = (...request) => void setTimeout(locate, 500, ...request)
  })
  await app.store({
    USER_SELECTED_CITY: { cityId: 2, userLangCityName: 'Kuala Lumpur', countryCode: 'MY', timestamp: Date.now() },
  })
  await app.open('/pages/users/login/index')
  await page.getByLabel('Email/Phone').fill('532')
  await expect(page.getByLabel('Select Country/Region Code')).toHaveValue('90')
  await app.open()
  await expect.poll(() => app.stored('DEFAULT_COUNTRY')).toContain('"phoneCode":"90"')
})
