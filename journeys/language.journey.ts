import { expect, test } from './app'

const HOME = '/pages/index/index'
const LOGIN = '/pages/users/login/index'
const SETTINGS = '/pages/user/settings/index'

test.describe('on an Arabic phone', () => {
  test.use({ locale: 'ar-SA' })

  test('the first start is Arabic and right to left', async ({ app, page }) => {
    await app.open()
    await expect(page.locator('[data-tab="/pages/travel/index"]')).toHaveText('السفر')
    await expect(page.locator('html')).toHaveAttribute('lang', 'ar')
    await expect(app.screen(HOME)).toHaveCSS('direction', 'rtl')
    expect(await app.stored('locale')).toBe('ar')
  })

  test('texts that do not load leave English, until the next start', async ({ app, page }) => {
    await page.route('**/messages-ar-*', route => route.abort())
    await app.open()
    await expect(page.locator('[data-tab="/pages/travel/index"]')).toHaveText('Travel')
    await expect(app.screen(HOME)).toHaveCSS('direction', 'ltr')

    await page.unrouteAll()
    await app.open()
    await expect(page.locator('[data-tab="/pages/travel/index"]')).toHaveText('السفر')
  })
})

test('in Arabic, opening hours are read from right to left like the text around them', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, locale: 'ar', platformLocale: 'ar' })
  sandbox.when('restaurant/info', { change: data => ({ ...(data as object), businessHourList: ['18:00-02:00'] }) })
  for (const [address, start, end] of [
    ['/pages/restaurants/restaurant_detail/index?rid=202', '18:00', '02:00'],
    ['/pages/order_details/index?order_id=TS2026121004', '10:00', '22:00'],
    ['/pages/trades/buyer_support/index', '09:00', '18:00'],
  ] as const) {
    await app.open(address)
    const hours = page.getByText(new RegExp(`${start}.*${end}`)).last()
    const [startX, endX] = await hours.evaluate(
      (element, times) => {
        const text = [...element.childNodes].find(({ textContent }) => textContent?.includes(times[0]!))!
        return times.map(time => {
          const range = document.createRange()
          const position = text.textContent!.indexOf(time)
          range.setStart(text, position)
          range.setEnd(text, position + time.length)
          return range.getBoundingClientRect().x
        })
      },
      [start, end],
    )
    expect(startX, address).toBeGreaterThan(endX!)
  }
})

test('at the door, another language changes the texts and nothing else; what is seen after it is in that language', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({
    AUTO_CITY: {
      cityId: 2,
      userLangCityName: 'Kuala Lumpur',
      countryCode: 'MY',
      timestamp: Date.now(),
      language: 'en',
    },
  })
  await app.open()
  const restaurant = app.screen(HOME).getByTestId('restaurant-card').first()
  const name = await restaurant.textContent()
  // nothing moves any more
  await expect(app.screen(HOME)).toContainText('First dinner')
  await restaurant.click()
  const login = app.screen(LOGIN)
  await login.getByLabel('Email/Phone').fill('sara@tesmira.example')
  await login.getByLabel('Enter verification code').fill('1234')
  await login.getByTestId('language').click()
  await page.getByTestId('languages').getByText('العربية').click()
  await expect(login).toHaveCSS('direction', 'rtl')
  await expect(login.getByRole('textbox').first()).toHaveValue('sara@tesmira.example')
  await expect(login.getByRole('textbox').nth(1)).toHaveValue('1234')

  await login.getByTestId('back').click()
  await page.goBack()
  await expect(app.screen(HOME).getByTestId('city')).toHaveText('كوالالمبور')
  await expect(restaurant).not.toHaveText(name!)
  expect(sandbox.asked('user/language')).toEqual([])
})

test('from the settings another language soon shows Home in it, on a slow phone too; signed out, the server is not told', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(SETTINGS)
  await page.getByText('Language', { exact: true }).click()
  const phone = await page.context().newCDPSession(page)
  await phone.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  // the time that the page works: unlike the clock it does not count what else this machine does
  await phone.send('Performance.enable', { timeDomain: 'threadTicks' })
  const worked = async () =>
    (await phone.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'ThreadTime')!.value * 1000
  const before = await worked()
  const shown = await page
    .getByTestId('languages')
    .getByText('اُردُو')
    .evaluate(async (choice: HTMLElement, home) => {
      const from = performance.now()
      choice.click()
      while (!document.querySelector(`[data-page="${home}"]`)?.checkVisibility())
        await new Promise(requestAnimationFrame)
      return performance.now() - from
    }, HOME)
  const work = (await worked()) - before
  console.log(`Home stands in another language after ${shown.toFixed(0)} ms, ${work.toFixed(0)} ms of work`)
  expect(work).toBeLessThan(3000)
  await expect(page.locator(`[data-tab="${HOME}"]`)).toHaveText('ہوم')
  await expect(app.screen(HOME)).toHaveCSS('direction', 'rtl')

  await app.open()
  await expect(page.locator(`[data-tab="${HOME}"]`)).toHaveText('ہوم')
  expect(sandbox.asked('user/language')).toEqual([])
})

test('a server that refuses leaves the language and the screen, and the app says so; then the newest choice wins, in the city picked before', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    USER_SELECTED_CITY: {
      cityId: 5,
      userLangCityName: "Xi'an",
      countryCode: 'CN',
      timestamp: Date.now(),
      language: 'en',
    },
  })
  await app.open(SETTINGS)
  const choose = async (title: string, language: string) => {
    await page.getByText(title, { exact: true }).click()
    await page.getByTestId('languages').getByText(language, { exact: true }).click()
  }
  sandbox.when('user/language', { refuse: 'Not today', times: 1 })
  await choose('Language', 'Deutsch')
  await expect(app.toast).toContainText('Sprache konnte nicht synchronisiert werden')
  await expect(app.screen(SETTINGS)).toBeVisible()
  expect(await app.stored('locale')).toBe('de')

  sandbox.when('user/language', { delay: 20_000, times: 1 })
  await choose('Sprache', 'Français')
  await choose('Langue', 'العربية')
  await expect(app.screen(HOME)).toHaveCSS('direction', 'rtl')
  await expect(app.screen(HOME).getByTestId('city')).toHaveText('شيآن')
  expect(await app.stored('locale')).toBe('ar')
  expect(sandbox.asked('user/language').map(({ body }) => body.language)).toEqual(['de', 'fr-FR', 'ar'])
})
