import type { Locator, Page } from '@playwright/test'
import { expect, test, type App } from './app'

const TRADE = '/pages/trades/index'
const DETAIL = '/pages/trades/scanner/scan_detail/index'

async function open(app: App) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), ingredient_scan_guide_shown: 1 })
  await app.open(TRADE)
  return app.screen(TRADE)
}

/** As a phone's camera gives it. */
const photo = (page: Page, width = 1200, height = 900) =>
  page.evaluate(
    async ([width, height]) => {
      const canvas = new OffscreenCanvas(width!, height!)
      const context = canvas.getContext('2d')!
      for (let row = 0; row < height!; row += 20) {
        context.fillStyle = `hsl(${row} 60% ${row % 40 ? 40 : 85}%)`
        context.fillRect(0, row, width!, 20)
      }
      const bytes = new Uint8Array(await (await canvas.convertToBlob({ type: 'image/jpeg' })).arrayBuffer())
      return [...bytes]
    },
    [width, height],
  ).then(bytes => Buffer.from(bytes))

async function pick(page: Page, screen: Locator, name: string, buffer: Buffer, type = 'image/jpeg') {
  await screen.getByRole('button', { name: 'Scan New Product' }).click()
  await page.getByRole('button', { name: /Scan Ingredients/ }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('Album', { exact: true }).click()
  await (await chooser).setFiles({ name, mimeType: type, buffer })
}

test('a package waits through a restart, is sent once, and joins the history', async ({ app, page, sandbox }) => {
  const screen = await open(app)
  await expect(screen.getByRole('article').first()).toBeVisible()
  await pick(page, screen, 'package.jpg', await photo(page))
  const card = screen.getByRole('article').first()
  await expect(card).toHaveAttribute('data-status', 'PENDING')
  await expect(card.locator('img')).toBeVisible()
  await app.open(TRADE)
  await expect(card.getByRole('button', { name: 'Submit' })).toBeVisible()
  expect(sandbox.asked('v4/product/scan')).toEqual([])

  sandbox.when('v4/product/scan', { delay: 1000, times: 1 })
  await card.getByRole('button', { name: 'Submit' }).dblclick()
  // another tab of the page neither loses the upload nor doubles it
  await screen.getByRole('tab', { name: 'Sell Offers' }).click()
  await screen.getByRole('tab', { name: 'AI Scan' }).click()
  await expect(card).toHaveAttribute('data-status', 'ANALYZING')
  await expect(card).toContainText(/Analyzing.*[5-9]\d%/)
  await page.waitForTimeout(1800)
  await page.screenshot({ path: '.cache/look/scanning.png' })
  await expect(card).toHaveAttribute('data-status', 'COMPLETED')
  const row = screen.getByRole('article').filter({ hasText: 'Instant Miso Soup' })
  await expect(row).toContainText('みそ汁')
  const [sent, ...more] = sandbox.asked('v4/product/scan')
  expect([sent!.body, more]).toEqual([{ module: 'HALAL_SCAN', locale: 'en', source: 'mobile_app', tempId: expect.stringMatching(/^temp_\d+_\w+$/) }, []])
  await row.getByText('Instant Miso Soup').click()
  await expect(app.screen(DETAIL)).toBeVisible()
})
