import { expect, test } from './app'
import { getRestaurantCategories } from '../sandbox/restaurants'

test('a favourite that is dropped leaves the list, and comes back when the server refuses', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/users/user_goods_collection/index')
  const favourites = app.screen('/pages/users/user_goods_collection/index')
  const first = favourites.getByRole('article').first()
  await expect(first).toContainText('Ma Yulong Beef Noodles')

  sandbox.when('restaurant/favorite', { refuse: 'Not now', times: 1 })
  const heart = first.getByRole('button', { name: 'Favorites' })
  await heart.click()
  await expect(app.toast).toHaveText('Failed to remove from favorites, please try again')
  await expect(first).toContainText('Ma Yulong Beef Noodles')
  await heart.click()
  await expect(first).toContainText('Old Ma Family Paomo')
  expect(sandbox.asked('restaurant/favorite').map(({ body }) => body)).toEqual(
    Array(2).fill({ rid: 503, favorite: false }),
  )

  await first.getByRole('button').first().click()
  await expect(app.screen('/pages/restaurants/restaurant_detail/index')).toBeVisible()
  await page.goBack()
  await expect(first).toContainText('Old Ma Family Paomo')
})

test('categories lead to their restaurants, and so does a search, in the city that was found an hour ago', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    AUTO_CITY: { cityId: 2, userLangCityName: 'Kuala Lumpur', timestamp: Date.now() - 3_600_000 },
  })
  // one that cannot be used takes no other with it
  sandbox.when('restaurant/category', { data: [null, { id: 9, name: {} }, ...getRestaurantCategories('en')] })
  await app.open('/pages/restaurants/restaurant_category/index')
  const categories = app.screen('/pages/restaurants/restaurant_category/index')
  const last = categories.getByRole('navigation').getByRole('button', { name: 'Cafés & sweets' })
  await last.click()
  await expect(last).toHaveAttribute('aria-current', 'true')
  await categories.getByRole('button', { name: 'Bakery' }).click()
  const list = app.screen('/pages/restaurants/restaurant_list/index')
  await expect(list).toBeVisible()
  await page.goBack()
  await categories.getByRole('searchbox').fill('  ')
  await categories.getByRole('searchbox').press('Enter')
  await expect(app.toast).toHaveText('Please type what you are looking for')
  await categories.getByRole('searchbox').fill('tea & more')
  await categories.getByRole('searchbox').press('Enter')
  await expect(list).toBeVisible()
})

test('proposed restaurants: those still looked at first, and a page that failed is asked for again', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/restaurants/restaurant_audit_list/index')
  const screen = app.screen('/pages/restaurants/restaurant_audit_list/index')
  await expect(screen.getByRole('listitem')).toHaveCount(10)
  sandbox.when('restaurant/audit/list', { refuse: 'Not now', times: 1 })
  const more = screen.getByRole('button', { name: 'Show more' })
  // the end of the list lies above the phone's home bar
  const device = await page.context().newCDPSession(page)
  await device.send('Emulation.setSafeAreaInsetsOverride', { insets: { bottom: 34 } })
  const findRoomBelow = (button: Element) => {
    button.closest('.scroller')!.scrollTo(0, 1e6)
    return innerHeight - button.getBoundingClientRect().bottom
  }
  await expect.poll(() => more.evaluate(findRoomBelow)).toBeGreaterThan(34)
  await more.click()
  await expect.poll(() => sandbox.asked('restaurant/audit/list').length).toBe(2)
  await more.click()
  await expect(screen.getByRole('listitem')).toHaveCount(14)
  await expect(more).toBeHidden()
  expect(sandbox.asked('restaurant/audit/list').map(({ query }) => query.page)).toEqual(['1', '2', '2'])
  const states = await screen.getByText(/^(Under review|Accepted)$/).allTextContents()
  expect(states.join()).toMatch(/^(Under review,?)+(Accepted,?)+$/)
})
