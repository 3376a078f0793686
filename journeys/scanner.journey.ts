import type { Locator, Page } from '@playwright/test'
import { expect, scrollTo, test, type App } from './app'
import { simulateClosingCamera } from './phone'

const TRADE = '/pages/trades/index'
const DETAIL = '/pages/trades/scanner/scan_detail/index'

async function open(app: App) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1, ingredient_scan_guide_shown: 1 })
  await app.open(TRADE)
  return app.screen(TRADE)
}

/** As a phone's camera gives it. */
const photo = (page: Page, width = 1200, height = 900) =>
  page
    .evaluate(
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
    )
    .then(bytes => Buffer.from(bytes))

async function pick(page: Page, screen: Locator, name: string, buffer: Buffer, type = 'image/jpeg') {
  await screen.getByRole('button', { name: 'Scan New Product' }).click()
  await page.getByRole('button', { name: /Scan Ingredients/ }).click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('Album', { exact: true }).click()
  await (await chooser).setFiles({ name, mimeType: type, buffer })
}

test('a package waits through a restart, is sent once, and joins the history, also when the phone’s clock is set right meanwhile', async ({
  app,
  page,
  sandbox,
}) => {
  const screen = await open(app)
  await expect(screen.getByRole('article').first()).toBeVisible()
  await pick(page, screen, 'package.jpg', await photo(page))
  const card = screen.getByRole('article').first()
  await expect(card).toHaveAttribute('data-status', 'PENDING')
  await expect(page.getByTestId('announcement')).toHaveText('Pending')
  await expect(card.getByRole('button', { name: 'Submit' })).toBeFocused()
  await expect(card.locator('img')).toBeVisible()
  await page.clock.setSystemTime(Date.now() - 86_400_000)
  await app.open(TRADE)
  await expect(card.getByRole('button', { name: 'Submit' })).toBeVisible()
  expect(sandbox.asked('v4/product/scan')).toEqual([])

  sandbox.when('v4/product/scan', { delay: 1000, times: 1 })
  await card.getByRole('button', { name: 'Submit' }).dblclick()
  await page.clock.setSystemTime(Date.now())
  // the server has yet to answer
  await expect(card.getByRole('progressbar')).toHaveText('')
  // another tab of the page neither loses the upload nor doubles it
  await screen.getByRole('tab', { name: 'Sell Offers' }).click()
  await screen.getByRole('tab', { name: 'AI Scan' }).click()
  await expect(card).toHaveAttribute('data-status', 'ANALYZING')
  await expect(card).toContainText(/Analyzing.*[5-9]\d%/)
  await expect(card).toHaveAttribute('data-status', 'COMPLETED')
  const row = screen.getByRole('article').filter({ hasText: 'Instant Miso Soup' })
  await expect(row).toContainText('みそ汁')
  const [sent, ...more] = sandbox.asked('v4/product/scan')
  expect([sent!.body, more]).toEqual([
    { module: 'HALAL_SCAN', locale: 'en', source: 'mobile_app', tempId: expect.stringMatching(/^temp_\d+_\w+$/) },
    [],
  ])
  await row.getByText('Instant Miso Soup').click()
  await expect(app.screen(DETAIL)).toBeVisible()
})

test('a photo that Android closed the app behind waits among the scans', async ({ app, page }) => {
  const phone = await simulateClosingCamera(app)
  const screen = await open(app)
  await screen.getByRole('button', { name: 'Scan New Product' }).click()
  await page.getByRole('button', { name: /Scan Ingredients/ }).click()
  await page.getByText('Camera', { exact: true }).click()
  await phone.restart()
  // faster than the phone
  await page.locator(`[data-tab="${TRADE}"]`).click()
  await expect(screen.getByRole('article').first()).toBeVisible()
  await phone.deliverPhoto()
  await expect(screen.getByRole('button', { name: 'Submit' })).toBeFocused()
  await app.open(TRADE)
  await expect(screen.getByRole('button', { name: 'Submit' })).toHaveCount(1)
})

test('a scan has ended when the history says so, whatever else is heard of it; until then it can be opened and deleted', async ({
  app,
  page,
  sandbox,
}) => {
  // the history does not load until the package has arrived
  sandbox.when('v4/product/scan/list', { drop: true })
  const screen = await open(app)
  await expect(screen.getByTestId('failed')).toBeVisible()
  const own = (status: string) => screen.locator('.processing').locator(`[data-status="${status}"]`)
  const send = async () => {
    await pick(page, screen, 'package.jpg', await photo(page))
    await screen.getByRole('button', { name: 'Submit' }).click()
  }
  // the older words of the server for the same end
  sandbox.when('v4/product/scan/task/status', { change: data => ({ ...(data as object), status: 'SUCCEED' }) })
  const error = await screen.getByTestId('failed').elementHandle()
  await send()
  await expect(own('ANALYZING')).toBeVisible()
  // the error does not blink while the history is requested again and again
  const listRequests = sandbox.asked('v4/product/scan/list').length
  await expect.poll(() => sandbox.asked('v4/product/scan/list').length).toBeGreaterThan(listRequests + 1)
  expect(await error!.evaluate(element => element.isConnected)).toBe(true)
  sandbox.calm('v4/product/scan/list')
  await expect(screen.getByRole('article').filter({ hasText: 'Instant Miso Soup' })).toBeVisible({ timeout: 20_000 })
  await expect(screen.locator('.processing')).toBeHidden()

  sandbox.calm('v4/product/scan/task/status')
  const former = (data: unknown) => (data as { taskId: string }[]).filter(({ taskId }) => !/^scan-\d/.test(taskId))
  sandbox.when('v4/product/scan/list', { change: former })
  await send()
  await expect(own('COMPLETED')).toBeVisible({ timeout: 20_000 })
  // the tick on the photo
  await expect(own('COMPLETED').locator('.photo svg')).toBeVisible()
  await expect(app.toast).toHaveText('Analysis successful')
  // screen readers hear it from the toast
  await expect(page.getByTestId('announcement')).not.toHaveText('Analysis Completed')
  await app.open(TRADE)
  await expect(own('COMPLETED')).toBeVisible()
  await page.waitForTimeout(1500)
  expect(await app.toasts()).toEqual([])
  await own('COMPLETED').getByRole('button', { name: 'Delete' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toHaveText('Deleted successfully')
  await expect(screen.locator('.processing')).toBeHidden()
  expect(sandbox.asked('product/scan/delete')).toHaveLength(1)
})

test('what goes wrong on the way says so, and the photo waits for another try', async ({ app, page, sandbox }) => {
  const screen = await open(app)
  const card = screen.getByRole('article').first()
  await expect(card).toBeVisible()
  await pick(page, screen, 'blurred.jpg', await photo(page))
  // the photo has arrived: its scan is in the history, where nothing tells whose it is
  sandbox.when('v4/product/scan', { lose: true })
  const submit = card.getByRole('button', { name: 'Submit' })
  await submit.click()
  await expect(card).toContainText('It may have arrived')
  await expect(screen.locator('.history').getByRole('article').first().locator('img')).toHaveAttribute('src', /sent\/0/)
  await expect(card).toHaveAttribute('data-status', 'PENDING')
  // the next day, the history is no longer reloaded again and again for it
  sandbox.clockAhead = 86_400_000
  await page.clock.setSystemTime(Date.now() + sandbox.clockAhead)
  await app.open(TRADE)
  await expect(screen.locator('.history').getByRole('article').first()).toBeVisible()
  const listRequests = sandbox.asked('v4/product/scan/list').length
  await page.waitForTimeout(3500)
  expect(sandbox.asked('v4/product/scan/list')).toHaveLength(listRequests)
  sandbox.when('v4/product/scan', { data: {} })
  await submit.click()
  await expect(card).toContainText('No task ID received')
  sandbox.when('v4/product/scan', { delay: 3000 })
  await submit.click()
  await page.waitForTimeout(500)
  await card.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Keep scanning' }).click()
  await expect(card).toHaveAttribute('data-status', 'ANALYZING')

  // the history takes it over, with its photo
  const failed = screen.getByRole('article').filter({ hasText: 'Image is unclear' }).first()
  await expect(card).toContainText('The photo is blurred')
  await expect(card).toHaveAttribute('data-status', 'FAILED')
  await expect(card).toContainText('Image is unclear')
  await expect(failed.locator('img')).toHaveAttribute('src', /^blob:/)
  await failed.getByRole('button', { name: 'Tip' }).click()
  await expect(page.getByRole('dialog')).toContainText('Please retake a clear photo')
})

test('a running scan reloads only the first page of the history, and not right after it has loaded', async ({
  app,
  sandbox,
}) => {
  const screen = await open(app)
  await scrollTo(screen.getByText('No more products'), screen.getByRole('article'))
  const getPages = () => sandbox.asked('v4/product/scan/list').map(({ query }) => query.page)
  await expect.poll(getPages).toEqual(['1', '2', '1', '1'])

  // unless an older scan is still running, for example from another phone
  sandbox.when('v4/product/scan/list', {
    change: (data, { query }) =>
      (data as object[]).map((row, index) => ({
        ...row,
        scanDate: Date.now() - (Number(query.page) * 10 + index) * 10_000,
        status: query.page === '2' && index === 5 ? 'PROCESSING' : 'COMPLETED',
      })),
  })
  await app.page.reload()
  const end = screen.getByText('No more products')
  await scrollTo(end, screen.getByRole('article'))
  await end.scrollIntoViewIfNeeded()
  await expect.poll(() => getPages().slice(4)).toEqual(['1', '2', '1', '2'])
})

test('the history is searched, narrowed and cleared, and stays as it was left', async ({ app, page, sandbox }) => {
  const screen = await open(app)
  const rows = screen.getByRole('article')
  await expect(rows.first()).toBeVisible()
  sandbox.when('v4/product/scan/list', { delay: 1500, times: 1 })
  await screen.getByRole('tab', { name: 'Failed' }).click()
  await screen.getByRole('tab', { name: 'Completed' }).click()
  await expect(rows.first()).toContainText('Strawberry Gummies')
  const asked = sandbox.asked('v4/product/scan/list').length
  await screen.getByRole('tab', { name: 'Completed' }).click()
  await expect.poll(() => sandbox.asked('v4/product/scan/list').length).toBe(asked + 1)
  // found by its brand, in another script than its name
  await screen.getByRole('searchbox').fill('mogumogu')
  await expect(rows).toHaveCount(1)
  await page.waitForTimeout(1000)
  await expect(rows).toHaveCount(1)
  expect(sandbox.asked('v4/product/scan/list').at(-1)!.query).toEqual({
    keyword: 'mogumogu',
    status: 'COMPLETED',
    page: '1',
    size: '10',
  })

  // the number of a production licence is no certificate
  await screen.getByRole('searchbox').fill('haiweixian')
  await expect(rows.locator('.certificate-count')).toHaveText('1')
  await expect(rows.locator('.certificates .tag')).toHaveText('Halal')
  // nor is a certificate of another name
  sandbox.when('v4/product/scan/list', {
    change: data => (data as object[]).map(scan => ({ ...scan, certList: 'NOT_HALAL' })),
    times: 1,
  })
  await screen.getByRole('searchbox').fill('haiwei')
  await expect(rows.locator('.certificates .tag')).toHaveText('NOT_HALAL')
  await screen.getByRole('searchbox').fill('mogumogu')

  await rows.getByText('Strawberry Gummies').click()
  await expect(app.screen(DETAIL)).toBeVisible()
  await page.goBack()
  await expect(screen.getByRole('searchbox')).toHaveValue('mogumogu')
  await expect(rows).toHaveCount(1)

  const remove = async () => {
    await rows.getByRole('button', { name: 'More' }).first().click()
    await page.getByText('Delete Record', { exact: true }).click()
    await page.getByRole('button', { name: 'Delete', exact: true }).last().click()
  }
  sandbox.when('product/scan/delete', { data: false, times: 1 })
  await remove()
  await expect(app.toast).toHaveText('Delete failed')
  await expect(rows).toHaveCount(1)
  await remove()
  await expect(app.toast).toHaveText('Deleted successfully')
  await expect(rows).toHaveCount(0)
  expect(sandbox.asked('product/scan/delete').map(({ body }) => body)).toEqual(
    Array(2).fill({ productId: 'scan-gummies' }),
  )
  await screen.getByRole('button', { name: 'Clear' }).click()
  await expect(rows.first()).toContainText('Rose Turkish Delight')
  sandbox.when('product/scan/delete', { lose: true, times: 1 })
  await remove()
  await expect(app.toast).toHaveText('Deleted successfully')
  await expect(rows.first()).toContainText('Coconut Biscuits')
})

test('the first scan is explained, and begins only with what the result cannot tell', async ({ app, page }) => {
  await page.setViewportSize({ width: 360, height: 640 })
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(2) })
  await app.open(TRADE)
  const screen = app.screen(TRADE)
  await expect(screen).toContainText('No scan records yet')
  const begin = async () => {
    await screen.getByRole('button', { name: 'Scan New Product' }).click()
    await page.getByRole('button', { name: /Scan Ingredients/ }).click()
  }
  await begin()
  await page.getByRole('button', { name: 'Next' }).click()
  await expect(page.getByRole('heading', { name: 'Step 2' })).toBeFocused()
  await page.getByRole('button', { name: 'Step 3' }).click()
  const start = page.getByRole('button', { name: 'Start Scan' })
  await expect(start).toBeDisabled()
  await expect(page.getByRole('checkbox')).toBeInViewport({ ratio: 1 })
  await page.getByRole('checkbox').click()
  await start.click()
  await page.getByText('Cancel', { exact: true }).click()
  await expect(screen.getByTestId('empty')).toBeVisible()
  await pick(page, screen, 'package.jpg', await photo(page))
  await expect(screen.getByRole('article')).toHaveAttribute('data-status', 'PENDING')
  await expect(screen.getByTestId('empty')).toHaveCount(0)

  await pick(page, screen, 'second.jpg', await photo(page))
  await expect(screen.getByRole('article')).toHaveCount(2)
  const second = screen.getByRole('article').first()
  await expect(second.getByRole('button', { name: 'Submit' })).toBeFocused()

  // the server completes a scan also if the user no longer waits for it
  await second.getByRole('button', { name: 'Submit' }).click()
  await expect(second).toHaveAttribute('data-status', 'ANALYZING')
  await page.waitForTimeout(500)
  await second.getByRole('button', { name: 'Cancel' }).click()
  await page.getByRole('button', { name: 'Stop scanning' }).click()
  await expect(screen.locator('.history').getByRole('article')).toHaveAttribute('data-status', 'COMPLETED')
})
