import type { Locator } from '@playwright/test'
import type { TourBookingRequest } from '../src/api/tourBooking'
import { MINIMAL_RECORD_IDS } from '../sandbox/terse'
import { App, expect, leaveAndReturn, waitUntilStill, test } from './app'

const TAB = '/pages/travel/index'
const DETAIL = '/pages/travels/travel_product_detail/index'
const ALBUM = '/pages/travels/travel_product_album/index'
const CHECKOUT = '/pages/users/order_confirm/index'
const LIST = 'travel/product/list'
const TOUR = 'travel/product/detail'
const BOOKING = 'orders/tour-booking'

/** West of Greenwich, where midnight UTC is on the day before, and without summer time: each day has 24 hours. */
const TIME_ZONE = 'America/Bogota'
test.use({ timezoneId: TIME_ZONE })

test.beforeEach(async ({ app, sandbox }) => app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 }))

const cards = (screen: Locator) => screen.getByTestId('tour-card')

/** Opens the form of a tour and fills it in for one adult. */
async function fillIn(app: App, id: number) {
  await app.open(`${DETAIL}?id=${id}&openBooking=1`)
  const form = app.page.getByTestId('booking')
  await form.getByRole('group', { name: 'Adult' }).getByRole('button').first().click()
  await form.getByLabel('Phone Number').fill('(٠٦٠) 12 345')
  for (const [field, text] of [
    ['First Name', 'Amina'],
    ['Last Name', 'Rahman'],
    ['Passport ID', 'A48201936'],
  ] as const)
    await form.getByLabel(field).fill(text)
  await form.getByRole('checkbox').click()
  return { form, submit: form.getByTestId('submit') }
}

test('tours are found by their kind; who comes back from one finds the rows in their place', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(TAB)
  const tab = app.screen(TAB)
  await expect(cards(tab).first()).toContainText('From $1,290 USD')
  await expect(cards(tab).first()).toContainText('7D6N')

  // the newest question wins
  sandbox.when(LIST, { delay: 600, times: 1 })
  await tab.getByRole('tab', { name: 'Family Custom' }).click()
  await tab.getByRole('tab', { name: 'Large Group' }).click()
  await expect(cards(tab).first()).toContainText('Umrah in comfort')
  await page.waitForTimeout(700)
  await expect(cards(tab).first()).toContainText('Umrah in comfort')

  await tab.getByRole('tab', { name: 'All' }).click()
  await expect(cards(tab).first()).toContainText('Istanbul and Cappadocia')
  const far = cards(tab).filter({ hasText: 'Cappadocia for two' })
  await expect(async () => {
    await tab
      .locator('.scroller')
      .last()
      .evaluate(scroller => (scroller.scrollTop += 500))
    expect(await far.count()).toBe(1)
  }).toPass({ intervals: [100] })
  const asked = sandbox.asked(LIST).length
  await far.click()
  await expect(app.screen(DETAIL).getByTestId('tour-title')).toHaveText('Cappadocia for two')
  await page.goBack()
  await expect(far).toBeInViewport()
  await expect
    .poll(() =>
      sandbox
        .asked(LIST)
        .slice(asked)
        .map(({ query }) => query.current),
    )
    .toEqual(['1', '3'])
  await expect(far).toBeInViewport()

  // other tours are read from their beginning
  await tab.getByRole('tab', { name: 'Family Custom' }).click()
  await expect(cards(tab).filter({ hasText: 'Malaysia for families' })).toBeInViewport()
})

test('a heart shows on every screen, and turns back when the server refuses', async ({ app, sandbox }) => {
  await app.open(TAB)
  const tab = app.screen(TAB)
  const heart = tab.getByRole('button', { name: 'Favorites' }).nth(1)
  sandbox.when('user/action', { refuse: 'Your list is full', times: 1 })
  await heart.click()
  await expect(app.toast).toHaveText('Your list is full')
  await expect(heart).toHaveAttribute('aria-pressed', 'false')
  await heart.click()
  await expect(app.toast).toHaveText('Collection Success')
  expect(sandbox.asked('user/action').at(-1)!.body).toEqual({
    actionType: 'FAVORITE',
    targetType: 'TRAVEL_PRODUCT',
    targetId: 2,
  })
  await cards(tab).nth(1).click()
  await expect(app.screen(DETAIL).getByRole('button', { name: 'Favorites' })).toHaveAttribute('aria-pressed', 'true')
})

test('a family books once, in a few taps, and goes on to the checkout', async ({ app, page, sandbox }) => {
  await app.open(`${DETAIL}?id=1`)
  const tour = app.screen(DETAIL)
  await tour.getByText('On to Cappadocia').click()
  await expect(tour.getByText('You stay at Cave House Nar, Göreme.')).toBeVisible()
  await tour.getByTestId('book').click()
  const form = page.getByTestId('booking')
  const submit = form.getByTestId('submit')
  await expect(form.getByTestId('total')).toHaveText('$2,580.00 USD')
  await form.getByRole('group', { name: 'Child' }).getByRole('button').last().click()
  await expect(form.getByTestId('total')).toHaveText('$3,354.00 USD')
  await expect(form.getByText('Child (1 persons)').locator('..')).toContainText('$774.00')

  await submit.click()
  await expect(app.toast).toHaveText('Still missing: Phone Number')
  await form.getByLabel('Phone Number').fill('+60 12 345 6789')
  await submit.click()
  await expect(app.toast).toHaveText('Still missing: First Name, Last Name, and Passport ID')
  const people = [
    ['Amina', 'Rahman', 'A1'],
    ['Yusuf', 'Rahman', 'A2'],
    ['مريم', 'Rahman', 'A3'],
  ] as const
  for (const [index, person] of people.entries()) {
    for (const [field, label] of ['First Name', 'Last Name', 'Passport ID'].entries())
      await form.getByLabel(label).nth(index).fill(person[field]!)
  }
  await form.getByLabel('Passport ID').last().clear()
  await form.getByTestId('date').scrollIntoViewIfNeeded()
  await submit.click()
  await expect(form.getByRole('alert').first()).toHaveText('Still missing: Passport ID')
  await expect(form.getByLabel('Passport ID').last()).toBeInViewport()
  await form.getByLabel('Passport ID').last().fill('A3')
  await submit.click()
  await expect(form.getByRole('alert')).toHaveText('Please read the notes and tick the box')
  await form.getByRole('checkbox').click()
  // the first day that can be chosen is tomorrow
  const date = form.getByTestId('date')
  const tomorrow = new Date(Date.now() + 86_400_000).toLocaleDateString('sv', { timeZone: TIME_ZONE })
  const picker = page.getByTestId('date-picker')
  const turn = (column: string, key: string) =>
    picker.getByRole('group', { name: column }).getByRole('button', { pressed: true }).press(key)
  await date.click()
  for (const column of ['year', 'month', 'day']) await turn(column, 'ArrowUp')
  await picker.getByRole('button', { name: 'Done' }).click()
  await expect(picker).toBeHidden()
  await expect(date).toHaveText(tomorrow)
  await date.click()
  await turn('year', 'ArrowDown')
  await picker.getByRole('button', { name: 'Done' }).click()
  await expect(date).not.toHaveText(tomorrow)
  const chosenDate = await date.innerText()

  sandbox.when(BOOKING, { delay: 300 })
  await submit.dblclick()
  await expect(app.screen(CHECKOUT).getByText('2 adults, 1 child')).toBeVisible()
  await expect(app.screen(CHECKOUT).getByText('$3,354.00 USD')).toBeVisible()
  const [sent, ...more] = sandbox.asked(BOOKING).map(({ body }) => body as TourBookingRequest)
  expect(more).toEqual([])
  const travelers = people.map(([firstName, lastName, passportId]) => ({ firstName, lastName, passportId }))
  expect(sent).toEqual({
    productType: 'TRAVEL',
    productId: '1',
    productName: 'Istanbul and Cappadocia, from mosque to balloon',
    userId: 1,
    departureDate: chosenDate,
    participants: 3,
    contactName: 'Amina Rahman',
    contactPhone: '+60123456789',
    travelerInfo: { adults: travelers.slice(0, 2), children: travelers.slice(2) },
    currency: 'USD',
    totalAmount: 3354,
    paymentMethod: 'paypal',
    remark: '',
  })

  // the next booking begins anew, with a day of its own
  await page.goBack()
  await tour.getByTestId('book').click()
  await expect(form.getByTestId('date')).toHaveText('Select a date')
  await expect(form.getByLabel('First Name').first()).toHaveValue('')
  await expect(form.getByRole('checkbox')).toBeChecked()
})

test('a refused booking keeps the form and says why; the server alone decides about closed tours', async ({ app }) => {
  const { form, submit } = await fillIn(app, 38)
  await submit.click()
  await expect(app.toast).toHaveText('This tour takes no bookings at the moment')
  await expect(form.getByLabel('Phone Number')).toHaveValue('060 12 345')
  await expect(form.getByLabel('Passport ID')).toHaveValue('A48201936')
})

test('where the server says little of a booking, the checkout and the receipt know what was booked', async ({
  app,
  page,
  sandbox,
}) => {
  const { form, submit } = await fillIn(app, MINIMAL_RECORD_IDS.tour)
  const day = await form.getByTestId('date').innerText()
  const logged: Promise<unknown>[] = []
  page.on('console', message => logged.push(...message.args().map(value => value.jsonValue())))
  await submit.click()
  const checkout = app.screen(CHECKOUT)
  for (const told of ['Zanzibar: spice farms and the coral coast', '1 adult', `Travel Date: ${day}`, '$1,450.00 USD'])
    await expect(checkout.getByText(told)).toBeVisible()
  // passport numbers are not for the log
  expect(JSON.stringify(await Promise.all(logged))).not.toContain('A48201936')
  const [popup] = await Promise.all([page.waitForEvent('popup'), checkout.getByTestId('pay').click()])
  expect(sandbox.asked('orders/payment/unified-order').map(({ body }) => [body.amount, body.currency])).toEqual([
    [1450, 'USD'],
  ])
  await popup.getByRole('link', { name: 'Pay' }).click()
  for (const shown of [new App(popup, sandbox), app]) {
    const receipt = shown.screen('/pages/order_pay_status/index')
    await expect(receipt.getByText('Payment Successful')).toBeVisible()
    await expect(receipt.getByText('$1,450.00 USD')).toBeVisible()
    await expect(receipt.getByText('PayPal')).toBeVisible()
  }
})

test('a form that is open past midnight asks for a day to come, by the server’s clock', async ({
  app,
  page,
  sandbox,
}) => {
  const { form, submit } = await fillIn(app, 5)
  const now = Date.now()
  sandbox.clockAhead = 86_400_000
  await page.clock.setFixedTime(now + sandbox.clockAhead)
  await submit.click()
  await expect(app.toast).toHaveText('This day has passed. Please choose a later one.')
  await form.getByRole('button', { name: 'Close' }).click()
  await app.screen(DETAIL).getByTestId('book').click()
  // two days from now, where the phone is
  const tomorrow = new Date(now + 2 * 86_400_000).toLocaleDateString('sv', { timeZone: TIME_ZONE })
  await expect(form.getByTestId('date')).toHaveText(tomorrow)

  // on a phone whose clock is a day behind
  await page.clock.setFixedTime(now)
  await app.open(`${DETAIL}?id=1`)
  await app.screen(DETAIL).getByTestId('book').click()
  await expect(form.getByTestId('date')).toHaveText(tomorrow)

  // the open form still answers once the clock is set back
  await page.clock.setFixedTime(now - 86_400_000)
  await form.getByRole('button', { name: 'One more' }).first().click()
  await expect(form.getByRole('spinbutton').first()).toHaveValue('3')
})

test('a tour that was left open says its new total, and is booked at it', async ({ app, page, sandbox }) => {
  sandbox.when(TOUR, { change: tour => ({ ...(tour as object), price: 99 }), times: 1 })
  const { form, submit } = await fillIn(app, 5)
  await expect(form.getByTestId('total')).toHaveText('$99.00 USD')
  sandbox.clockAhead = 11 * 60_000
  await page.clock.setFixedTime(Date.now() + sandbox.clockAhead)
  // while the server is busy, the form stays open
  sandbox.when(TOUR, { refuse: 'Busy', times: 1 })
  await leaveAndReturn(page)
  await expect.poll(() => sandbox.asked(TOUR)).toHaveLength(2)
  await page.waitForTimeout(500)
  await expect(form.getByTestId('total')).toHaveText('$99.00 USD')
  await leaveAndReturn(page)
  await expect(app.toast).toHaveText('The total is $860.00 now. Please check it before you pay.')
  await submit.click()
  await expect(app.screen(CHECKOUT).getByText('$860.00 USD')).toBeVisible()
})

test('who books is known by the user record as well; nobody books in another name', async ({ app, sandbox }) => {
  await app.store({ UID: '', USER_INFO: {} })
  sandbox.when('user', { refuse: 'Busy' })
  const { submit } = await fillIn(app, 5)
  await submit.click()
  await expect(app.toast).toHaveText('We cannot tell who is booking. Please sign in again.')
  expect(sandbox.asked(BOOKING)).toEqual([])

  await app.store({ USER_INFO: { uid: 1 } })
  await (await fillIn(app, 1)).submit.click()
  await expect(app.screen(CHECKOUT)).toBeVisible()
  expect(sandbox.asked(BOOKING).map(({ body }) => body.userId)).toEqual([1])
})

test('a booking whose answer is lost is looked for before it is sent again', async ({ app, page, sandbox }) => {
  sandbox.world.orders.length = 0
  const { form, submit } = await fillIn(app, 5)
  // not made, and answered by a gateway: the form stays, and goes out again
  sandbox.when(BOOKING, { status: 504, body: '{"message":"Endpoint request timed out"}', times: 1 })
  await submit.click()
  await expect(app.toast).toContainText('It may have arrived', { timeout: 25_000 })
  await expect(form.getByLabel('Passport ID')).toHaveValue('A48201936')
  // made, and answered by nobody
  sandbox.when(BOOKING, { lose: true, times: 1 })
  await submit.click()
  await expect(app.screen(CHECKOUT)).toContainText('$860.00')
  expect(sandbox.world.orders).toHaveLength(1)
  // whoever leaves it unpaid need not book again
  await page.goBack()
  await expect(app.toast).toHaveText('Not paid yet. Your booking waits in "My Orders".')

  // the app is closed while the server is still at work: the form comes back with a warning
  const { submit: submitAgain } = await fillIn(app, 5)
  sandbox.when(BOOKING, { lose: true, late: 2000, times: 1 })
  await submitAgain.click()
  await expect.poll(() => sandbox.asked(BOOKING)).toHaveLength(3)
  await app.open(`${DETAIL}?id=5&openBooking=1`)
  await expect(form.getByLabel('First Name').first()).toHaveValue('Amina')
  await expect(app.toast).toContainText('It may have arrived: please check')
})

test('the checkout of a booking does not open after the user has closed the form or left', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when(BOOKING, { delay: 1500 })
  for (const leave of [() => page.goBack(), () => page.evaluate(address => void (location.hash = address), TAB)]) {
    const { submit } = await fillIn(app, 5)
    await submit.click()
    await leave()
    await expect(app.toast).toHaveText('Not paid yet. Your booking waits in "My Orders".')
  }
  await expect(app.screen(TAB)).toBeVisible()
})

test('the sign-in that ended at the last tap costs nothing that was typed', async ({ app, sandbox }) => {
  sandbox.world.orders.length = 0
  const { form, submit } = await fillIn(app, 5)
  sandbox.world.tokens.clear()
  await submit.click()
  await app.signIn()
  await expect(form.getByLabel('Passport ID')).toHaveValue('A48201936')
  await submit.click()
  await expect(app.screen(CHECKOUT)).toBeVisible()
  expect(sandbox.world.orders).toHaveLength(1)
})

test('a tour that does not come can be left or asked for again, and offers nothing before it is there', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when(TOUR, { refuse: 'Closed for prayer', times: 1 })
  sandbox.when(TOUR, { change: tour => ({ ...(tour as object), userId: undefined }), times: 1 })
  await app.open(`${DETAIL}?id=39&openBooking=1`)
  const tour = app.screen(DETAIL)
  await expect(tour.getByText('Closed for prayer')).toBeVisible()
  await expect(tour.getByTestId('back')).toBeVisible()
  await expect(tour.getByRole('button', { name: 'Customer Service' })).toHaveCount(0)
  await expect(page.getByTestId('booking')).toHaveCount(0)
  await tour.getByTestId('retry').click()
  // it has no price: nobody books it for nothing
  await page.getByTestId('booking').getByRole('button', { name: 'Inquire Price' }).click()
  // and nobody answers for it: the support does
  await expect(app.screen('/pages/message/chat')).toContainText('Tesmira Support')
  expect(sandbox.asked(BOOKING)).toEqual([])
})

test('an album shows its photos two by two, each in its shape, and loads those that come near', async ({
  app,
  page,
}) => {
  const asked: (string | undefined)[] = []
  page.on('request', request => request.url().includes('/pictures/album/') && asked.push(request.url().split('~')[1]))
  await app.open(`${DETAIL}?id=2`)
  await app.screen(DETAIL).getByRole('button', { name: 'Album' }).click()
  const album = app.screen(ALBUM)
  await expect(album.getByText('60 photos')).toBeVisible()
  await expect(album.getByRole('heading')).toHaveText('Silk Road tables: Xi’an and Lanzhou')
  await waitUntilStill(album.getByRole('button', { name: 'Image 1', exact: true }))
  const [first, second, third] = await Promise.all(
    ['1', '2', '3'].map(number => album.getByRole('button', { name: `Image ${number}`, exact: true }).boundingBox()),
  )
  expect(first!.y).toBe(second!.y)
  expect(third!.x).toBe(first!.x)
  expect(asked).not.toContain('58')
  await album.getByRole('button', { name: 'Image 59', exact: true }).scrollIntoViewIfNeeded()
  await expect.poll(() => asked).toContain('58')

  await album.getByRole('button', { name: 'Image 3', exact: true }).click()
  await expect(page.getByTestId('image-preview').getByText('3 / 60')).toBeVisible()
  await page.goBack()
  await album.getByTestId('share-album').click()
  await expect(page.getByTestId('share')).toBeVisible()
})
