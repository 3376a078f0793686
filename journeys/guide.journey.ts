import { expect, leaveAndReturn, test } from './app'
import { simulatePhone } from './phone'

const GUIDE = '/pages/travels/blogs/index'
const ARTICLE = 'Istanbul in three slow days'
const FILM = 'Langkawi: Mangroves by boat'

test('an article is read over the list, shared, and opened in the browser', async ({ app, page, sandbox, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open('/pages/travel/index')
  await page.waitForLoadState('networkidle')
  expect(sandbox.asked('content/list')).toEqual([])
  await page.getByRole('tab', { name: 'Guide' }).click()
  const card = page.getByRole('article').filter({ hasText: ARTICLE })
  await expect(card).toContainText('Hot')
  await card.getByRole('button', { name: 'Read More' }).click()
  const reader = page.getByTestId('reader')
  await expect(reader.frameLocator('iframe').getByRole('heading', { name: 'Where to eat' })).toBeVisible()

  await reader.getByRole('button', { name: 'Share' }).click()
  await page.getByTestId('share').getByRole('button', { name: 'Copy Link' }).click()
  const link = `${sandbox.url}/guide/101?lang=en`
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toContain(`${ARTICLE}\nTake the ferry before breakfast`)
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(link)

  const opened = context.waitForEvent('page')
  await reader.getByRole('button', { name: 'Open in browser' }).click()
  expect((await opened).url()).toBe(link)
  await (await opened).close()

  await page.goBack()
  await expect(reader).toBeHidden()
  await expect(card).toBeVisible()
})

test('a page that keeps its reader waiting can be asked for again, and still shows when it comes', async ({
  app,
  page,
}) => {
  let answer = () => {}
  const answered = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/guide/101*', async route => {
    await answered
    // the first question was given up
    await route.fulfill({ contentType: 'text/html', body: '<h1>Here at last</h1>' }).catch(() => {})
  })
  await page.clock.install()
  await app.open(GUIDE)
  await page.getByRole('button', { name: `Read More: ${ARTICLE}` }).click()
  const reader = page.getByTestId('reader')
  await expect(reader.locator('iframe')).toBeAttached()
  await page.clock.runFor(15_000)
  await expect(app.toast).toHaveText('Load Timeout')
  await expect(reader.getByRole('button', { name: 'Open in browser' })).toBeVisible()
  await reader.getByTestId('retry').click()
  await expect(reader.getByTestId('retry')).toBeHidden()
  await page.clock.runFor(15_000)
  await expect(reader.getByTestId('retry')).toBeVisible()
  answer()
  await expect(reader.getByTestId('retry')).toBeHidden()
  await expect(reader.frameLocator('iframe').getByText('Here at last')).toBeVisible()
})

test('phones, which block "http:", show an article by "https:", and once the network is back', async ({
  app,
  context,
  page,
  sandbox,
}) => {
  await simulatePhone(page, 'android')
  sandbox.when('content/list', {
    change: rows => (rows as object[]).map(row => ({ ...row, link: 'http://guide.example/101' })),
  })
  await app.open(GUIDE)
  await page.getByRole('button', { name: `Read More: ${ARTICLE}` }).click()
  const reader = page.getByTestId('reader')
  await expect(reader.getByTestId('retry')).toBeVisible()
  // the address itself, and the phone's request that finds out whether it can be reached
  await page.route(/https(:\/\/|%3A%2F%2F)guide\.example/, route =>
    route.fulfill({ contentType: 'text/html', body: '<h1>Ferries</h1>' }),
  )
  // the user switches the network on in the phone's settings
  await leaveAndReturn(page, async () => {
    await context.setOffline(true)
    await context.setOffline(false)
    await expect(reader.frameLocator('iframe').getByRole('heading', { name: 'Ferries' })).toBeVisible()
  })
})

test('a film plays; one that cannot be loaded says so', async ({ app, context, page }) => {
  await page.route('**/films/*', route => route.abort(), { times: 1 })
  await app.open(GUIDE)
  await page.getByRole('button', { name: `Read More: ${FILM}` }).click()
  const reader = page.getByTestId('reader')
  await expect(app.toast).toHaveText('Video Load Failed')
  await reader.getByTestId('retry').click()
  const position = () => reader.locator('video').evaluate((video: HTMLVideoElement) => video.currentTime)
  await expect.poll(position).toBeGreaterThan(0.5)

  // also once the network is back
  await page.route('**/films/*', route => route.abort(), { times: 1 })
  await page.goBack()
  await page.getByRole('button', { name: `Read More: ${FILM}` }).click()
  await expect(reader.getByTestId('retry')).toBeVisible()
  await context.setOffline(true)
  await context.setOffline(false)
  await expect.poll(position).toBeGreaterThan(0.5)
})

test('the reader closes when it is pulled down far enough', async ({ app, page }) => {
  await app.open(GUIDE)
  await page.getByRole('button', { name: `Read More: ${ARTICLE}` }).click()
  const reader = page.getByTestId('reader')
  const pull = (...way: number[]) =>
    reader
      .getByRole('heading')
      .first()
      .evaluate((target, way) => {
        const touch = (type: string, y: number) => {
          const touches = [new Touch({ identifier: 1, target, clientX: 100, clientY: 200 + y })]
          target.dispatchEvent(
            new TouchEvent(type, {
              bubbles: true,
              touches: type === 'touchend' ? [] : touches,
              changedTouches: touches,
            }),
          )
        }
        touch('touchstart', 0)
        way.forEach(y => touch('touchmove', y))
        touch('touchend', way.at(-1)!)
      }, way)
  await pull(99)
  await pull(150, 20)
  await expect(reader).toHaveCSS('translate', /^(0px|none)/)
  await expect(reader).toBeVisible()
  await pull(60, 100)
  await expect(reader).toBeHidden()
})

test('a guide that does not come says why and can be asked for again; an empty one says so', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('content/list', { refuse: 'The guide is being written', times: 1 })
  await app.open(GUIDE)
  await expect(page.getByTestId('failed')).toContainText('The guide is being written')
  await page.getByTestId('retry').click()
  await expect(page.getByRole('article').first()).toBeVisible()

  sandbox.when('content/list', { data: [] })
  await app.open(GUIDE)
  await expect(page.getByTestId('empty')).toHaveText('No Blogs')
})
