import type { Locator, Page } from '@playwright/test'
import { expect, leaveAndReturn, test, type App } from './app'

const TOOLS = '/pages/foods/scanner/index'

async function open(app: App) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1) })
  await app.open(TOOLS)
  return app.screen(TOOLS)
}

async function choose(page: Page, name = 'package.png') {
  await page.locator('.choose-photo').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText(/^(Album|الألبوم|从相册选择)$/).click()
  await (
    await chooser
  ).setFiles({ name, mimeType: name.endsWith('pdf') ? 'application/pdf' : 'image/png', buffer: PICTURE })
}
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test('a package is judged ingredient by ingredient, and each verdict belongs to its own photo', async ({
  app,
  page,
  sandbox,
}) => {
  const screen = await open(app)
  const start = screen.getByRole('button', { name: 'Start Analysis' })
  // the first photo is taken away while the server thinks; its answer would be gummies
  await choose(page)
  await start.click()
  await expect(screen).toContainText('Recognizing text...')
  const heard = page.getByTestId('announcement')
  await expect(heard).toHaveText('Analyzing...')
  await expect(screen.getByRole('button', { name: 'Analyzing...' })).toBeDisabled()
  await expect.poll(() => sandbox.asked('halal/v2/analyze')).toHaveLength(1)
  await screen.getByRole('button', { name: 'Delete' }).click()
  await choose(page)
  await page.waitForTimeout(2000)
  await expect(start).toBeEnabled()
  await expect(screen).not.toContainText('Main Ingredients')

  await start.dblclick()
  await expect(screen).toContainText('Güllü Lokum (Rose Turkish Delight)')
  // what each sign means, in the order of their colours
  await expect(screen.locator('.legend [data-verdict]')).toHaveText(['Halal', 'Uncertain', 'Haram'])
  await expect(heard).toHaveText(/^Halal: \d+$/)
  const rows = screen.getByRole('row')
  await expect(rows.filter({ hasText: 'Şeker' })).toContainText('Sugar')
  await expect(rows.filter({ hasText: 'Şeker' }).getByRole('img', { name: 'Halal' })).toBeVisible()
  expect(sandbox.asked('halal/v2/analyze').map(({ body }) => body)).toEqual(Array(2).fill({ module: 'HALAL_SCAN' }))

  const photo = screen.getByRole('button', { name: 'Preview' })
  const folded = (await photo.boundingBox())!.height
  await screen.getByRole('button', { name: 'Expand' }).click()
  await expect.poll(async () => (await photo.boundingBox())!.height).toBeGreaterThan(2 * folded)
  // the tool on view begins anew, with what was learned
  await screen.getByRole('tab', { name: 'Ingredients' }).click()
  await expect(screen).toContainText('Scan History')
  await expect(screen.locator('.scan').first()).toContainText('Rose Turkish Delight')
  await screen.getByRole('button', { name: /Spicy Noodles/ }).click()
  await expect(page.getByRole('dialog')).toContainText(/Analysis Result\s*Non-Halal\s*Halal Score\s*5%/)

  // the lowest score is a score, too
  sandbox.when('scan/history/list', {
    data: { list: [{ id: 'lard', productName: 'Lard', isHalal: 0, DeepSeekEvaluation: { halalScore: 0 } }] },
  })
  await app.open(TOOLS)
  await screen.getByRole('button', { name: /Lard/ }).click()
  await expect(page.getByRole('dialog')).toContainText(/Non-Halal\s*Halal Score\s*0%/)

  // who returns the next day reads the verdict of that day
  sandbox.clockAhead = 24 * 3_600_000
  await page.clock.setSystemTime(Date.now() + sandbox.clockAhead)
  sandbox.when('scan/history/list', { data: { list: [{ id: 'lard', productName: 'Vegetable Fat', isHalal: 1 }] } })
  await leaveAndReturn(page)
  await expect(page.getByRole('dialog')).toContainText(/Vegetable Fat.*Analysis Result\s*Halal/)
})

test.describe('on a small phone the worst verdict is seen at once, and so is a photo of which nothing was read', () => {
  test.use({ viewport: { width: 360, height: 640 } })
  for (const [locale, sum, nothing] of [
    ['ar', 'حرام: 1', 'الصورة غير واضحة'],
    ['zh-CN', '非清真： 1', '图片不清晰'],
  ] as const) {
    test(locale, async ({ app, page, sandbox }) => {
      await app.store({ locale })
      const screen = await open(app)
      const seenAbove = async (what: Locator) => {
        await expect(what).toBeVisible()
        const [seen, tabs] = await Promise.all([what.boundingBox(), screen.getByRole('tablist').boundingBox()])
        expect(seen!.y + seen!.height).toBeLessThan(tabs!.y)
      }
      const analyse = async () => {
        await choose(page)
        await screen.locator('.van-button--primary').click()
      }
      await analyse()
      await seenAbove(screen.getByRole('img', { name: sum }))
      sandbox.when('halal/v2/analyze', { data: { original: {}, translated: {} } })
      // Playwright would scroll to it where no finger can
      await expect(screen.locator('.remove')).toBeInViewport({ ratio: 1 })
      await screen.locator('.remove').click()
      await analyse()
      await seenAbove(screen.getByText(nothing))
    })
  }
})

test('a photo that could not be judged stays, with the reason and another try', async ({ app, page, sandbox }) => {
  const screen = await open(app)
  await choose(page, 'menu.pdf')
  await expect(app.toast).toHaveText('Please choose a picture, other files cannot be added here')
  await screen.getByRole('tab', { name: 'Menu' }).click()
  await choose(page)
  const start = screen.getByRole('button', { name: 'Start Translation' })
  for (const [event, words] of [
    [{ drop: true }, /./],
    [{ data: { ingredient: 'no menu' } }, 'Loading failed, please try again later.'],
    [{ data: { ingredient: '{"menuItems":[]}' } }, 'No menu items recognized'],
  ] as const) {
    sandbox.when('halal/menu/translate', event)
    await start.click()
    await expect(app.toast).toHaveText(words)
    await expect(start).toBeEnabled()
  }
  sandbox.calm('halal/menu/translate')
  await start.click()
  await expect(screen.getByRole('button', { name: /Kung pao chicken/ })).toContainText('Questionable Product')
  await screen.getByRole('button', { name: /Twice-cooked pork/ }).click()
  await expect(page.getByRole('dialog')).toContainText('Pork belly')
})

test('a restaurant is recognised from its front', async ({ app, page, sandbox }) => {
  const screen = await open(app)
  await screen.getByRole('tab', { name: 'Restaurant' }).click()
  await choose(page)
  await screen.getByRole('button', { name: 'Start Recognition' }).click()
  await expect(screen).toContainText(
    /Name\s*马家兰州拉面\s*Translation\s*Ma’s Lanzhou Noodles\s*Category\s*Chinese, halal\s*Status\s*Halal/,
  )
  expect(sandbox.asked('halal/restaurant/identify')[0]!.body).toEqual({ module: 'HALAL_SCAN_RESTAURANT' })
})
