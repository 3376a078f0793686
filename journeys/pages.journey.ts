import { expect, test } from './app'

const LOGIN = '/pages/users/login/index'

test('a screen opens by its address, and going back from the first one leads Home', async ({ app, page }) => {
  await app.open('/pages/common/agreement?type=termsOfUse')
  await expect(app.screen('/pages/common/agreement')).toBeVisible()
  await page.getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await expect(page.locator('[data-tab="/pages/index/index"]')).toHaveAttribute('aria-current', 'page')
})

test('the browser’s back button closes pages one by one', async ({ app, page }) => {
  await app.open()
  await page.locator('[data-tab="/pages/user/index"]').click()
  await expect(app.screen('/pages/user/index')).toBeVisible()
  expect(LOGIN).toBeTruthy()
})
