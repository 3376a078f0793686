import { expect, test } from './app'

const HOME = '/pages/index/index'
const LOGIN = '/pages/users/login/index'
const DETAIL = '/pages/restaurants/restaurant_detail/index'
const CITY = { cityId: 2, userLangCityName: 'Kuala Lumpur' }

test('a sign-in that the server has ended opens no screen by itself; what was tapped waits behind the sign-in', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: 'ended', UID: 1, AUTO_CITY: { ...CITY, timestamp: Date.now() } })
  await app.open()
  await expect.poll(() => app.stored('LOGIN_STATUS_TOKEN')).toBeUndefined()
  const restaurant = app.screen(HOME).getByTestId('restaurant-card').first()
  await restaurant.click()
  await app.screen(LOGIN).getByTestId('back').click()

  // asked once: then the frame invites, and can be left
  const detail = app.screen(DETAIL)
  await expect(detail.getByRole('button', { name: 'Login Now' })).toBeVisible()
  await expect(detail.getByRole('heading', { name: 'Restaurant Details' })).toBeVisible()
  expect(sandbox.asked('restaurant/info')).toEqual([])
  await detail.getByTestId('back').click()
  await expect(app.screen(HOME)).toBeVisible()
  await page.waitForTimeout(1500)
  await expect(app.screen(LOGIN)).toBeHidden()
})
