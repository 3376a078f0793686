import type { StoredKey } from '../src/config/stored'
import { expect, test } from './app'

const COUNTRIES = '/pages/public/country_list/index'
const CODES = '/pages/public/phone_code_list/index'
const HOME = '/pages/index/index'

test('a country is found by its name and kept for the purpose that asked', async ({ app, page }) => {
  await app.open(`${COUNTRIES}?businessType=companyCountry&defaultCode=SA`)
  const search = page.getByRole('searchbox')
  await search.fill(' SAUDI ')
  await expect(page.getByRole('button', { name: 'Saudi Arabia' })).toHaveAttribute('aria-current', 'true')
  await search.fill('atlantis')
  await expect(page.getByTestId('empty')).toBeVisible()
  await expect(page.getByTestId('announcement')).toHaveText('No results found')
  await search.fill('türk')
  await expect(page.getByTestId('announcement')).toHaveText('Search Results: 2')
  await page.getByRole('button', { name: 'Türkiye' }).dblclick()
  await expect(app.screen(HOME)).toBeVisible()
  expect(JSON.parse(String(await app.stored('companyCountry' as StoredKey)))).toEqual({
    countryName: 'Türkiye',
    code: 'TR',
    flagUrl: '/static/flags/tr.png',
  })
})

test('a letter at the edge leads to its countries', async ({ app, page }) => {
  await app.store({ locale: 'ar' })
  await app.open(COUNTRIES)
  const row = page.getByRole('button', { name: 'ماليزيا' })
  await expect(page.getByRole('button', { name: 'ألبانيا' })).toBeVisible()
  await expect(row).toHaveCount(0)
  await page.getByRole('navigation').getByRole('button', { name: 'م' }).click()
  await expect(row).toBeInViewport()
  const [heading, list] = [
    page.getByRole('heading', { name: 'م', exact: true }),
    app.screen(COUNTRIES).locator('.list'),
  ]
  await expect
    .poll(async () => Math.abs((await heading.boundingBox())!.y - (await list.boundingBox())!.y))
    .toBeLessThan(2)
  // from here, Tab leads to the countries below
  await expect(heading).toBeFocused()
})

test('without the server a few calling codes remain, and countries can be asked for again', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('public/country/list', { refuse: 'Server busy' })
  await app.open(`${CODES}?businessType=bindPhoneCode`)
  await page.getByRole('searchbox').fill('212')
  await expect(page.getByTestId('failed')).toContainText('Server busy')
  await page.getByRole('button', { name: 'Morocco / المغرب +212' }).click()
  await expect(app.screen(HOME)).toBeVisible()
  for (const key of ['DEFAULT_COUNTRY', 'bindPhoneCode'] as StoredKey[]) {
    expect(JSON.parse(String(await app.stored(key)))).toMatchObject({ phoneCode: '212', countryName: 'Morocco' })
  }

  await app.open(COUNTRIES)
  await expect(page.getByTestId('failed')).toContainText('Server busy')
  sandbox.calm('public/country/list')
  await page.getByTestId('retry').click()
  await expect(page.getByRole('button', { name: 'Afghanistan' })).toBeVisible()
})

test('a search waits for the countries, and the last one can be scrolled above the home bar of the phone', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('public/country/list', { delay: 1500 })
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
  await app.open(`${CODES}?businessType=bindPhoneCode`)
  const search = page.getByRole('searchbox')
  await search.fill('malaysia')
  await expect(app.screen(CODES).locator('.skeleton')).toBeVisible()
  await expect(page.getByTestId('empty')).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Malaysia' })).toBeVisible()
  await expect(page.getByTestId('announcement')).toHaveText('Search Results: 1')

  await search.fill('')
  const list = app.screen(CODES).locator('.list')
  const findRoomBelow = () =>
    list.evaluate(element => {
      element.scrollTo(0, element.scrollHeight)
      return innerHeight - [...element.querySelectorAll('button')].at(-1)!.getBoundingClientRect().bottom
    })
  await expect.poll(findRoomBelow).toBeGreaterThanOrEqual(34)
})

test('the currency picked becomes the user’s', async ({ app, page }) => {
  await app.store({
    USER_CURRENCY: 'garbage',
    DEFAULT_CURRENCY: JSON.stringify({ code: 'AED', symbol: '', flagUrl: '' }),
  })
  await app.open('/pages/public/currency_list/index')
  await expect(page.getByRole('button', { name: 'AED' })).toHaveAttribute('aria-current', 'true')
  await page.getByRole('searchbox').fill('rm')
  await page.getByRole('button', { name: '(RM) MYR' }).click()
  await expect(app.screen(HOME)).toBeVisible()
  expect(JSON.parse(String(await app.stored('USER_CURRENCY')))).toEqual({
    code: 'MYR',
    symbol: 'RM',
    flagUrl: '/static/flags/my.png',
  })
})

test('a purpose that no picker has is none: what is stored under that name stays', async ({ app, page, sandbox }) => {
  const token = sandbox.world.signIn(1)
  await app.store({ LOGIN_STATUS_TOKEN: token })
  for (const [picker, row, key] of [
    [COUNTRIES, 'Malaysia', 'shippingCountry'],
    [CODES, 'Malaysia', 'DEFAULT_COUNTRY'],
    ['/pages/public/currency_list/index', 'MYR', 'USER_CURRENCY'],
  ] as const) {
    await app.open(`${picker}?businessType=LOGIN_STATUS_TOKEN`)
    await page.getByRole('searchbox').fill(row)
    await page.getByRole('button', { name: row }).first().click()
    await expect(app.screen(HOME)).toBeVisible()
    expect([await app.stored('LOGIN_STATUS_TOKEN'), await app.stored(key)]).toEqual([
      token,
      expect.stringContaining('flagUrl'),
    ])
  }
})
