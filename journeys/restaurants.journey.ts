import type { Sandbox } from '../sandbox/sandbox'
import { expect, leaveAndReturn, test, type App } from './app'

const HOME = '/pages/index/index'
const CITIES = '/pages/city_list/index'
const LIST = '/pages/restaurants/restaurant_list/index'
const DETAIL = '/pages/restaurants/restaurant_detail/index'

const KUALA_LUMPUR = {
  cityId: 2,
  userLangCityName: 'Kuala Lumpur',
  countryCode: 'MY',
  latitude: 3.139,
  longitude: 101.6869,
}

/** Where restaurant 202 stands. */
const REBUNG = { latitude: 3.159, longitude: 101.7 }

/** The phone takes two seconds to find itself. */
function findLate() {
  const find = navigator.geolocation.getCurrentPosition.bind(navigator.geolocation)
  navigator.geolocation.getCurrentPosition = (...how) => void setTimeout(find, 2000, ...how)
}

const signIn = (app: App, sandbox: Sandbox, timestamp = Date.now()) =>
  app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    AUTO_CITY: { ...KUALA_LUMPUR, timestamp },
    LOCATION: { latitude: 3.2, longitude: 101.6, timestamp },
  })

test('a city picked from the list becomes Home’s, until the phone’s position decides again', async ({
  app,
  page,
  sandbox,
}) => {
  // the city at the phone's position is found only after the user has picked one
  const locate = 'restaurant/city/location'
  const found = page.waitForResponse(`**/${locate}?*`)
  let picked = () => {}
  const choice = new Promise<void>(resolve => (picked = resolve))
  await page.route(`**/${locate}?*`, route => choice.then(() => route.continue()), { times: 1 })
  await app.open()
  const home = app.screen(HOME)
  await expect(home.getByTestId('city')).toHaveText('Locating...')
  await home.getByTestId('city').click()
  const cities = app.screen(CITIES)
  await cities.getByRole('searchbox').fill('xian')
  await cities.getByRole('button', { name: "Xi'an/西安" }).click()
  await expect(home.getByTestId('city')).toHaveText("Xi'an")
  await expect(home.getByText('Old Ma Family Paomo')).toBeVisible()
  expect(await app.stored('USER_SELECTED_CITY')).toMatchObject({
    cityId: 5,
    userLangCityName: "Xi'an",
    localCityName: '西安',
    countryCode: 'CN',
  })
  picked()
  await (await found).finished()

  sandbox.when(locate, { delay: 2500 })
  await home.getByTestId('city').click()
  await expect(cities.getByText('Recently')).toBeVisible()
  expect(await app.stored('AUTO_CITY')).toBeUndefined()
  await cities.getByRole('button', { name: 'Reposition' }).click()
  await expect(home.getByTestId('city')).toHaveText('Locating...')
  await expect(home.getByTestId('city')).toHaveText('Kuala Lumpur')
  expect(sandbox.asked(locate)).toHaveLength(2)
  await expect(page.locator(`[data-page="${HOME}"]`)).toHaveCount(1)
})

test('without a position the restaurants ask for a city and go on with it, and the way to one is on the map', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.clearPermissions()
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    LOCATION: { latitude: 41, longitude: 29, timestamp: Date.now() - 3 * 86_400_000 },
  })
  await app.open(`${LIST}?searchValue=paomo`)
  const cities = app.screen(CITIES)
  await expect(cities).toBeVisible()
  await page.goBack()
  const list = app.screen(LIST)
  await list.getByRole('button', { name: 'Select City' }).click()
  await cities.getByRole('searchbox').fill('xian')
  await cities.getByRole('button', { name: "Xi'an/西安" }).click()
  await list.getByText('Old Ma Family Paomo').click()
  expect(sandbox.asked('restaurant/list')[0]!.query).toMatchObject({ cityId: '5', keyword: 'paomo', latitude: '' })
  await expect(app.screen(DETAIL).getByRole('button', { name: 'View Map' })).toBeVisible()
  expect(sandbox.asked('restaurant/info')[0]!.query.latitude).toBe('')

  await page.goBack()
  await list.getByRole('button', { name: 'Smart Sort' }).click()
  await list.getByRole('button', { name: 'Distance First' }).click()
  await expect(page.getByText('We could not find your location')).toBeVisible()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await context.grantPermissions(['geolocation'])
  await list.getByRole('button', { name: 'Distance First' }).click()
  await list.getByRole('button', { name: 'Distance First' }).last().click()
  await expect.poll(() => sandbox.asked('restaurant/list').at(-1)!.query.latitude).toBe('3.139')
})

for (const selectedCity of [undefined, 'Penang'])
  test(`the list moves to the city where the phone is found later${selectedCity ? ', unless the user has selected one' : ''}`, async ({
    app,
    page,
    sandbox,
    context,
  }) => {
    await signIn(app, sandbox, Date.now() - 3_600_000)
    await context.setGeolocation({ latitude: 41.01, longitude: 28.97 })
    await page.addInitScript(findLate)
    await app.open(LIST)
    const list = app.screen(LIST)
    const cityMenu = list.locator('.menu-button').nth(1)
    await expect(list.getByRole('article').first()).toBeVisible()
    await expect(cityMenu).toHaveText('Kuala Lumpur')
    if (selectedCity) {
      await cityMenu.click()
      await list.getByRole('button', { name: selectedCity }).click()
    }
    await expect.poll(async () => (await app.stored('AUTO_CITY'))?.userLangCityName).toBe('Istanbul')
    await expect(cityMenu).toHaveText(selectedCity ?? 'Istanbul')
    await expect(list.getByText('Usta Hamza 1970')).toBeVisible({ visible: !selectedCity })
    expect(sandbox.asked('restaurant/list').some(({ query }) => query.cityId === '3')).toBe(!selectedCity)
  })

test('restaurants are searched, filtered and sorted; the newest question wins', async ({ app, page, sandbox }) => {
  await signIn(app, sandbox, Date.now() - 3_600_000)
  await page.addInitScript(findLate)
  await app.open(`${LIST}?cateId=11`)
  const list = app.screen(LIST)
  const asked = () => sandbox.asked('restaurant/list').at(-1)!.query
  await expect(list.getByRole('button', { name: 'Malay', exact: true })).toBeVisible()
  await expect(list.getByText('Nasi Lemak Mak Limah')).toBeVisible()
  // the old position serves until there is a new one
  expect(sandbox.asked('restaurant/list')[0]!.query.latitude).toBe('3.2')
  await expect.poll(() => asked().latitude).toBe('3.139')
  expect(asked()).toMatchObject({
    cateId: '11',
    cityId: '2',
    sortType: '1',
    keyword: '',
    distance: '',
    page: '1',
    limit: '20',
  })

  await list.getByRole('button', { name: 'Malay', exact: true }).click()
  await list.getByRole('button', { name: 'All Foods' }).click()
  await expect(list.getByText('Cedars of Beirut')).toBeVisible()

  // the answer to the first of two questions comes last
  sandbox.when('restaurant/list', { delay: 600, times: 1 })
  await list.getByRole('searchbox').fill('burger')
  await list.getByRole('searchbox').press('Enter')
  await list.getByRole('searchbox').fill('100% & 🍗 ')
  await list.getByRole('searchbox').press('Enter')
  await expect(list.getByText("Can't find any halal restaurants nearby?")).toBeVisible()
  expect(asked()).toMatchObject({ keyword: '100% & 🍗', cateId: '' })
  await list.getByRole('button', { name: 'Show all restaurants' }).click()
  await expect(list.getByRole('searchbox')).toHaveValue('')
  await list.getByRole('button', { name: 'Smart Sort' }).click()
  await list.getByRole('button', { name: 'Rating First' }).click()
  await expect(list.getByRole('article').first()).toContainText('Cendol Kampung Baru')
})

test('a page of restaurants that fails can be asked for again', async ({ app, page, sandbox }) => {
  await signIn(app, sandbox)
  // phones cut the requests of an app in the background
  sandbox.when('restaurant/list', { delay: 1000, lose: true, times: 1 })
  await app.open(LIST)
  const list = app.screen(LIST)
  await expect.poll(() => sandbox.asked('restaurant/list').length).toBe(1)
  await leaveAndReturn(page)
  await expect(list.getByRole('article').first()).toBeVisible()
  sandbox.when('restaurant/list', { refuse: 'Too many guests', times: 1 })
  const scroller = list.locator('.scroller')
  // what is still rolling can be tapped
  const isTapped = await scroller.evaluate(async element => {
    element.scrollTo(0, 200)
    await new Promise<unknown>(done => requestAnimationFrame(() => requestAnimationFrame(done)))
    return document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('article') !== null
  })
  expect(isTapped).toBe(true)
  await scroller.evaluate(element => element.scrollTo(0, 1e6))
  await expect(list.getByText('Too many guests')).toBeVisible()
  await expect(list.getByRole('article').last()).toBeVisible()
  await list.getByTestId('retry').click()
  await expect(list.getByText('All Loaded')).toBeAttached()
  expect(sandbox.asked('restaurant/list').map(({ query }) => query.page)).toEqual(['1', '1', '2', '2'])
})

test('a restaurant shows what there is to know, takes a check-in and leads to the next', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await signIn(app, sandbox)
  await app.open()
  await app.screen(HOME).getByText('Rebung & Serai').first().click()
  const detail = app.screen(DETAIL)
  await expect(detail.getByRole('heading', { name: 'Rebung & Serai' })).toBeVisible()
  await expect(detail.getByText('Opening Hours')).toBeVisible()

  await detail.getByRole('button', { name: 'Call Now' }).click()
  await expect(page.getByTestId('action-sheet').getByRole('button', { name: /^\+/ })).toHaveCount(2)
  await page.goBack()
  await expect(page.getByTestId('action-sheet')).toBeHidden()

  await detail.getByRole('button', { name: 'Check In' }).click()
  await expect(app.toast).toHaveText('Please check in near the restaurant')
  await context.setGeolocation(REBUNG)
  await detail.getByRole('button', { name: 'Check In' }).click()
  await expect(app.toast).toHaveText('Check-in successful! +10 points')
  expect(sandbox.asked('restaurant/checkin')[0]!.body).toEqual({
    rid: 202,
    ...REBUNG,
    restaurantName: 'Rebung & Serai',
    coordinateType: 'wgs84',
  })
  await detail.getByRole('button', { name: 'Checked In' }).click()
  await expect(app.toast).toHaveText('Already checked in today')
  expect(sandbox.asked('restaurant/checkin')).toHaveLength(1)

  await detail.getByText('Hot Recommend').scrollIntoViewIfNeeded()
  expect(sandbox.asked('restaurant/recommends')[0]!.query).toMatchObject({
    cityId: '2',
    keyword: '',
    page: '2',
    limit: '20',
  })

  // the list from which a restaurant was opened still has the position where the user was before
  await app.open(`${DETAIL}?rid=202&where=${encodeURIComponent(JSON.stringify({ latitude: 41, longitude: 29 }))}`)
  await detail.getByTestId('restaurant-card').first().click()
  await expect
    .poll(() =>
      sandbox
        .asked('restaurant/info')
        .slice(-2)
        .map(({ query }) => query.latitude),
    )
    .toEqual(['41', '3.159'])
})

test('a restaurant hears of the phone’s position when it comes late, and whether it has closed when one comes back', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await signIn(app, sandbox, Date.now() - 3_600_000)
  await page.addInitScript(findLate)
  await app.open(`${DETAIL}?rid=202`)
  const detail = app.screen(DETAIL)
  const from = () => sandbox.asked('restaurant/info').map(({ query }) => query.latitude)
  await expect.poll(from).toEqual(['3.2', '3.139'])

  for (const [businessStatus, text] of [
    [true, 'Open'],
    [false, 'Closed'],
  ] as const) {
    sandbox.when('restaurant/info', { change: data => ({ ...(data as object), businessStatus }) })
    await detail.getByRole('button', { name: 'Write Review' }).last().click()
    await expect(app.screen('/pages/restaurants/comment_add/index')).toBeVisible()
    await page.goBack()
    await expect(detail.getByText(text, { exact: true })).toBeVisible()
  }
  expect(from()).toEqual(['3.2', ...Array(3).fill('3.139')])

  // the user has gone there meanwhile
  await context.setGeolocation(REBUNG)
  await page.evaluate(() => {
    const { now } = Date
    Date.now = () => now() + 11 * 60_000
  })
  await leaveAndReturn(page)
  await expect.poll(() => from().at(-1)).toBe('3.159')
})

test('a check-in whose answer is lost counts once, though the user taps again a few steps further on', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await signIn(app, sandbox)
  await context.setGeolocation(REBUNG)
  await page.clock.install()
  await app.open(`${DETAIL}?rid=202`)
  const checkIn = app.screen(DETAIL).getByRole('button', { name: 'Check In' })
  sandbox.when('restaurant/checkin', { lose: true, times: 1 })
  await expect(checkIn).toBeEnabled()
  sandbox.when('restaurant/checkin/status', { refuse: 'Not now' })
  await checkIn.click()
  await expect(async () => {
    await page.clock.runFor(2000)
    await expect(app.toast).toContainText('may have arrived', { timeout: 100 })
  }).toPass()
  // the status is loaded again, and refused too
  await page.waitForTimeout(500)

  sandbox.calm('restaurant/checkin/status')
  await context.setGeolocation({ ...REBUNG, latitude: REBUNG.latitude + 0.0001 })
  await checkIn.click()
  await expect(app.screen(DETAIL).getByRole('button', { name: 'Checked In' })).toBeVisible()
  expect(sandbox.asked('restaurant/checkin')).toHaveLength(1)
})

test('a restaurant that does not load shows what the list knew, and is asked for again', async ({ app, sandbox }) => {
  await signIn(app, sandbox)
  sandbox.when('restaurant/info', { refuse: 'The kitchen is closed', times: 3 })
  await app.open()
  await app.screen(HOME).getByText('Rebung & Serai').first().click()
  const detail = app.screen(DETAIL)
  await expect(detail.getByRole('heading', { name: 'Rebung & Serai' })).toBeVisible()
  await expect(detail.getByText('The kitchen is closed')).toBeVisible()
  expect(sandbox.asked('restaurant/info')).toHaveLength(3)
  await detail.getByTestId('retry').click()
  await expect(detail.getByText('Opening Hours')).toBeVisible()
})

test('a restaurant of which little is known is shown with what there is', async ({ app, sandbox }) => {
  await signIn(app, sandbox)
  const name = 'مشويات & 100% 🍗'
  sandbox.when('restaurant/list', {
    data: [null, 'soon', { rid: 9, name, image: null, address: null, rating: null, averagePrice: null, tags: null }],
  })
  sandbox.when('restaurant/info', {
    data: {
      rid: 9,
      name: { target: name },
      address: null,
      sliderImage: null,
      businessHourList: null,
      phoneNumberList: null,
    },
  })
  await app.open(LIST)
  await app.screen(LIST).getByText(name).click()
  const detail = app.screen(DETAIL)
  await expect(detail.getByRole('heading', { name })).toBeVisible()
  await expect(detail.getByRole('heading', { name: 'Storefront Signboard' })).toBeVisible()
  await expect(detail.getByText('User Comment (0)')).toBeVisible()
  expect(sandbox.asked('restaurant/info')[0]!.query.rid).toBe('9')
})
