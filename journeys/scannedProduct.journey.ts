import type { ScannedProduct } from '../src/api/scanner'
import { expect, leaveAndReturn, test, type App } from './app'

const TRADE = '/pages/trades/index'
const PRODUCT = '/pages/trades/scanner/scan_detail/index'
const INGREDIENT = '/pages/trades/scanner/ingredient_detail/index'

async function open(app: App, address: string) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), ingredient_scan_guide_shown: 1 })
  await app.open(address)
}

test('a product tells its ingredients, each tells why, and the scan can be deleted', async ({
  app,
  context,
  page,
  sandbox,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  // the package names its first ingredient twice
  sandbox.when('v4/product/detail', {
    change: data => {
      const gummies = data as { ingredientIs: object[] }
      return { ...gummies, ingredientIs: [gummies.ingredientIs[0], ...gummies.ingredientIs] }
    },
  })
  await open(app, TRADE)
  await app.screen(TRADE).getByText('Strawberry Gummies').click()
  const product = app.screen(PRODUCT)
  await expect(product.getByRole('heading', { level: 1 })).toHaveText('Strawberry Gummies')
  await expect(product).toContainText('Mogumogu (もぐもぐ)')
  await expect(product.getByRole('img', { name: 'Haram: 1, Mashbooh: 2, Unknown: 1, Halal: 5' })).toBeVisible()
  await expect(product.getByRole('listitem').first()).toHaveText(/Carbohydrate\s*26% NRV\s*78g/)
  await product.getByRole('button', { name: 'Copy' }).click()
  await expect(app.toast).toHaveText('Barcode copied to clipboard')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('4901234567894')

  // the verdict stays in view beside what scrolls
  const row = product.getByRole('row').filter({ hasText: 'Gelatin (pork)' })
  await row.getByText('Haram').scrollIntoViewIfNeeded()
  await row.getByText('Made from pork').scrollIntoViewIfNeeded()
  // scrolling ends between two pixels now and then
  await expect(row.getByText('Haram')).toBeInViewport({ ratio: 0.95 })
  await row.getByText('Made from pork').click()
  const ingredient = app.screen(INGREDIENT)
  await expect(ingredient.getByRole('heading', { level: 1 })).toHaveText('Gelatin (pork)')
  expect(sandbox.asked('v4/product/ingredient/detail')[0]!.query).toEqual({
    ingredientCode: 'pork-gelatin.ja',
    lang: 'en',
  })
  await expect(ingredient.getByRole('button', { name: 'Health Assessment' }).locator('../..')).toHaveText(
    /^Health Assessment\s*Healthy$/,
  )
  await expect(ingredient.getByRole('listitem').filter({ hasText: 'Naturalness Index' })).toContainText('2/5')
  await expect(ingredient).toContainText(/Comprehensive Score\s*1\.6\s*Lower is better/)
  const reason = ingredient.getByText('The pack names pork as the source')
  await reason.click()
  await expect(reason).toBeHidden()
  await ingredient.getByRole('button', { name: 'Haram Explanation' }).press('Enter')
  await expect(reason).toBeVisible()
  await ingredient.getByTestId('back').click()

  const remove = async () => {
    await product.getByRole('button', { name: 'More' }).click()
    await page.getByRole('button', { name: 'Delete Record' }).click()
    await page.getByTestId('modal-confirm').click()
  }
  sandbox.when('product/scan/delete', { data: false, times: 1 })
  await remove()
  await expect(app.toast).toHaveText('Delete failed')
  await expect(product).toBeVisible()
  await remove()
  await expect(app.toast).toHaveText('Deleted successfully')
  await expect(app.screen(TRADE).getByText('Rose Turkish Delight')).toBeVisible()
  await expect(app.screen(TRADE).getByText('Strawberry Gummies')).toBeHidden()
  expect(sandbox.asked('v4/product/detail')).toHaveLength(1)
})

test('what does not load is asked for again, then says why', async ({ app, sandbox }) => {
  sandbox.when('v4/product/detail', { drop: true, times: 1 })
  sandbox.when('v4/product/detail', { data: null, times: 1 })
  await open(app, `${PRODUCT}?productId=gummies`)
  const product = app.screen(PRODUCT)
  await expect(product.getByTestId('failed')).toContainText('Failed to fetch product details')
  expect(sandbox.asked('v4/product/detail')).toHaveLength(2)
  await product.getByTestId('retry').click()
  await expect(product.getByRole('heading', { level: 1 })).toBeVisible()

  sandbox.when('v4/product/ingredient/detail', { refuse: 'Not today', times: 1 })
  await product.getByText('Emulsifier').click()
  const ingredient = app.screen(INGREDIENT)
  await expect(ingredient.getByTestId('failed')).toContainText('Not today')
  sandbox.when('v4/product/ingredient/detail', {
    change: data => ({ ...(data as object), alcoholContent: 0.4, manuallyReviewed: null }),
  })
  await ingredient.getByTestId('retry').click()
  await expect(ingredient.getByRole('heading', { level: 1 })).toHaveText('Emulsifier')
  await expect(ingredient).toContainText('Pending Review')
  await expect(ingredient).toContainText(/Alcohol Content\s*0\.4%/)
})

test('a verdict that is older than ten minutes is loaded again when its screen is shown, stays while the server refuses, and does not count as another scan', async ({
  app,
  page,
  sandbox,
}) => {
  await open(app, `${PRODUCT}?productId=gummies`)
  const product = app.screen(PRODUCT)
  const summary = product.getByRole('img', { name: /^Haram: 1, / })
  await expect(summary).toBeVisible()
  await product.getByText('Emulsifier').click()
  const ingredient = app.screen(INGREDIENT)
  await expect(ingredient.locator('.verdict').first()).toHaveText('Mashbooh')

  sandbox.clockAhead = 11 * 60_000
  await page.clock.setSystemTime(Date.now() + sandbox.clockAhead)
  sandbox.when('v4/product/ingredient/detail', { refuse: 'Busy' })
  await leaveAndReturn(page)
  await expect.poll(() => sandbox.asked('v4/product/ingredient/detail').length).toBe(2)
  await page.waitForTimeout(300)
  await expect(ingredient.locator('.verdict').first()).toHaveText('Mashbooh')
  sandbox.when('v4/product/ingredient/detail', { change: data => ({ ...(data as object), halalStatus: 'HARAM' }) })
  sandbox.when('v4/product/detail', {
    change: data => ({
      ...(data as ScannedProduct),
      ingredientIs: (data as ScannedProduct).ingredientIs.map(row => ({ ...row, halalStatus: 'HARAM' })),
    }),
  })
  await leaveAndReturn(page)
  await expect(ingredient.locator('.verdict').first()).toHaveText('Haram')
  await ingredient.getByTestId('back').click()
  await expect(product.getByRole('img', { name: /^Haram: 9/ })).toBeVisible()
  expect(await app.stored('review_prompt_data')).toMatchObject({ scanSuccessCount: 2 })
})

test('a package of which nothing was read says so', async ({ app, sandbox }) => {
  sandbox.when('v4/product/detail', { change: data => ({ ...(data as object), ingredientIs: [] }) })
  await open(app, `${PRODUCT}?productId=gummies`)
  await expect(app.screen(PRODUCT)).toContainText('Image is unclear or ingredient information is incomplete')
})

test.describe('an ingredient’s verdict is never guessed, and hidden from Chinese readers of Chinese records alone', () => {
  for (const [locale, record, words, verdicts] of [
    [
      'en',
      { halalStatus: 'MASHBOOH', longReason: '', language: undefined },
      'The halal status of this ingredient is currently unknown',
      ['Unknown', 'Unknown'],
    ],
    ['en', { halalStatus: 'HARAM', language: 'zh', sourceColor: '#4CAF50' }, 'Sugar', ['Haram']],
    ['zh-CN', { halalStatus: 'HARAM', language: 'zh' }, '糖', []],
  ] as const) {
    test(`${locale}: ${JSON.stringify(record)}`, async ({ app, sandbox }) => {
      sandbox.when('v4/product/ingredient/detail', { change: data => ({ ...(data as object), ...record }) })
      await app.store({ locale })
      await open(app, `${INGREDIENT}?ingredientCode=sugar.ja&lang=${locale}`)
      const ingredient = app.screen(INGREDIENT)
      await expect(ingredient).toContainText(words)
      await expect(ingredient.locator('.verdict')).toHaveText(verdicts)
    })
  }
})
