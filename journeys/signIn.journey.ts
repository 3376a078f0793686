import { expect, test } from './app'

const HOME = '/pages/index/index'
const LOGIN = '/pages/users/login/index'
const DETAIL = '/pages/restaurants/restaurant_detail/index'
const REVIEWS = '/pages/restaurants/comment_list/index'
const CITY = { cityId: 2, userLangCityName: 'Kuala Lumpur' }

test('a sign-in that the server has ended opens no screen by itself; what was tapped waits behind the sign-in', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: 'ended', UID: 1, AUTO_CITY: { ...CITY, timestamp: Date.now() } })
  await app.open()
  await expect.poll(() => app.stored('LOGIN_STATUS_TOKEN')).toBeUndefined()
  const restaurant = app.screen(HOME).getByTestId('restaurant-card').first()
  await restaurant.click()
  await app.screen(LOGIN).getByTestId('back').click()

  // asked once: then the frame invites, and can be left
  const detail = app.screen(DETAIL)
  await expect(detail.getByRole('heading', { name: 'Restaurant Details' })).toBeVisible()
  await detail.getByTestId('back').click()
  await page.waitForTimeout(1500)
  expect(sandbox.asked('restaurant/info')).toEqual([])
  await expect(app.screen(HOME)).toBeVisible()

  await restaurant.click()
  await app.signIn()
  await expect(detail.getByRole('heading', { name: 'Opening Hours' })).toBeVisible()
  await page.goBack()
  await expect(restaurant).toBeVisible()
})

test('on a shared phone each account finds its own words again, and none of the other’s, also in an app that was closed', async ({
  app,
  page,
  sandbox,
}) => {
  const INFO = '/pages/users/user_info/index'
  const ADDRESSES = '/pages/users/user_address_list/index'
  const REQUEST = '/pages/tradeLeads/buyer/publish/index'
  const CHAT = '/pages/message/chat?userId=121'
  const TOUR = '/pages/travels/travel_product_detail/index?id=5&openBooking=1'
  const go = (address: string) => page.evaluate(to => (location.hash = to), address)
  const [product, message, firstName, passport] = [
    page.getByLabel('Product Name'),
    app.screen('/pages/message/chat').getByRole('textbox'),
    page.getByLabel('First Name').first(),
    page.getByLabel('Passport ID').first(),
  ]
  /** Finds one text in every form, and leaves another. */
  async function visit(found: string, words: string, foundPassport = found) {
    await go(REQUEST)
    await expect(product).toHaveValue(found)
    await product.fill(words)
    await go(CHAT)
    await expect(message).toHaveValue(found)
    await message.fill(words)
    await go(TOUR)
    await expect(passport).toHaveValue(foundPassport)
    await expect(firstName).toHaveValue(found)
    await firstName.fill(words)
    await passport.fill(words)
  }
  async function logOut() {
    await go(INFO)
    await app.screen(INFO).getByRole('button', { name: 'Log Out' }).click()
    await page.getByTestId('modal-confirm').click()
    await expect(app.screen(HOME)).toBeVisible()
  }
  async function signIn(...account: [] | [string, string]) {
    await go(ADDRESSES)
    await app.signIn(...account)
    await expect(app.screen(ADDRESSES)).toBeVisible()
  }

  const settings = { USER_CURRENCY: '{"code":"MYR","symbol":"RM"}', shippingCountry: '{"countryName":"Malaysia"}' }
  const getSettings = async () => [await app.stored('USER_CURRENCY'), await app.stored('shippingCountry')]
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, ...settings })
  await app.open()
  await visit('', 'Salt')
  await logOut()
  expect(await getSettings()).toEqual(Object.values(settings))
  await signIn('13800138000', '86')
  expect(await getSettings()).toEqual([undefined, undefined])
  await visit('', 'Pepper')
  await logOut()
  await signIn()
  await visit('Salt', 'Sugar')

  await app.open()
  await visit('Sugar', 'Sugar', '')
  await logOut()
  await app.open()
  await signIn('13800138000', '86')
  await visit('Pepper', 'Pepper', '')

  // what was sent is no longer there
  await go(CHAT)
  const chat = app.screen('/pages/message/chat')
  await chat.getByRole('button', { name: 'Send', exact: true }).click()
  await go(HOME)
  await go(CHAT)
  await expect(chat.getByTestId('message').filter({ hasText: 'Pepper' })).toBeVisible()
  await expect(message).toHaveValue('')
})

test('what was typed is there again after the sign-in; another user finds nothing of it', async ({
  app,
  page,
  sandbox,
}) => {
  const { world } = sandbox
  await app.store({
    LOGIN_STATUS_TOKEN: world.signIn(1),
    UID: 1,
    USER_INFO: world.person(1)!.record,
    phoneCode: '60123456789',
  })
  const kept = () => page.evaluate(async () => (await indexedDB.databases()).map(({ name }) => name))
  await app.open('/pages/message/list')
  await expect(app.screen('/pages/message/list').getByTestId('conversation').first()).toBeVisible()
  await expect.poll(kept).toContain('tesmira-conversations')
  await app.open(`${REVIEWS}?rid=201`)
  const reviews = app.screen(REVIEWS)
  const answer = reviews.getByRole('textbox')
  await reviews.getByRole('article').first().getByRole('button', { name: 'Replies' }).click()
  await answer.fill('See you there')
  world.tokens.clear()
  await reviews.getByRole('button', { name: 'Send' }).click()
  await app.screen(LOGIN).getByTestId('back').click()
  await expect(answer).toBeHidden()
  await reviews.getByRole('button', { name: 'Sign In' }).click()
  await app.signIn()
  await expect(answer).toHaveValue('See you there')
  await page.waitForLoadState('networkidle')

  world.tokens.clear()
  await reviews.getByRole('button', { name: 'Send' }).click()
  sandbox.when('user', { refuse: 'Busy', times: 1 })
  sandbox.when('survey/completed', { data: true })
  await app.signIn('13800138000', '86')
  await expect(app.toast).toHaveText('Busy')
  await page.goBack()
  await expect(app.screen(HOME)).toBeVisible()
  await expect(reviews).toHaveCount(0)
  expect([await app.stored('USER_INFO'), await app.stored('phoneCode')]).toEqual([undefined, undefined])
  expect(await kept()).not.toContain('tesmira-conversations')
  await page.locator('[data-tab="/pages/user/index"]').click()
  await expect(app.screen('/pages/user/index')).toContainText('李明')
})
