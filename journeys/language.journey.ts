import { expect, test } from './app'

test.describe('on an Arabic phone', () => {
  test.use({ locale: 'ar-SA' })

  test('the first start is Arabic and right to left, and is kept', async ({ app, page }) => {
    await app.open()
    await expect(page.locator('[data-tab="/pages/travel/index"]')).toHaveText('السفر')
    await expect(page.locator('html')).toHaveAttribute('lang', 'ar')
    await expect(app.screen('/pages/index/index')).toHaveCSS('direction', 'rtl')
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
