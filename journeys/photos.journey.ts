import { fileURLToPath } from 'node:url'
import type { Locator, Page } from '@playwright/test'
import { build, type Rolldown } from 'vite'
import { expect, leaveAndReturn, test, waitUntilStill } from './app'
import { simulatePhone } from './phone'

const PLACE = 'https://photos.example'

/** An empty page that can load one module of the app, for what only a real browser can do. */
async function openWith(page: Page, path: string) {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    build: {
      write: false,
      lib: { entry: fileURLToPath(new URL(`../src/${path}`, import.meta.url)), formats: ['es'], fileName: 'module' },
    },
  })) as [Rolldown.RolldownOutput]
  await page.route(`${PLACE}/**`, route => {
    const file = output.find(({ fileName }) => route.request().url() === `${PLACE}/${fileName}`)
    if (!file) return route.fulfill({ contentType: 'text/html', body: '<!doctype html>' })
    return route.fulfill({
      contentType: 'text/javascript',
      body: file.type === 'chunk' ? file.code : Buffer.from(file.source),
    })
  })
  await page.goto(PLACE)
}

const countLoaded = (pictures: Locator) =>
  pictures.evaluateAll(
    all => (all as HTMLImageElement[]).filter(({ complete, naturalWidth }) => complete && naturalWidth).length,
  )

test('on a slow line photos come one after the other, and none that nobody sees', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await page.route('**/pictures/**', async route => {
    await new Promise(resolve => setTimeout(resolve, 2500))
    await route.continue()
  })
  await app.open('/pages/travels/travel_product_detail/index?id=1')
  const tour = app.screen('/pages/travels/travel_product_detail/index')
  const gallery = tour.locator('.gallery').first()
  await expect(gallery.locator('img')).toHaveCount(1)
  // the next is asked for when this one is there
  await expect.poll(() => countLoaded(gallery.locator('img'))).toBe(1)
  await expect(gallery.locator('img')).toHaveCount(2)
  await tour.getByTestId('book').click()
  await expect(page.getByTestId('booking')).toBeVisible()
  await page.waitForTimeout(3000)
  const before = await gallery.locator('img').count()
  await page.waitForTimeout(6000)
  expect(await gallery.locator('img').count()).toBe(before)

  // a restaurant's own photo does not share the line with those of others beneath it
  await app.open('/pages/restaurants/restaurant_detail/index?rid=201')
  const pictures = app.screen('/pages/restaurants/restaurant_detail/index').locator('.picture')
  await expect(pictures.nth(5)).toBeAttached()
  await expect(pictures.locator('img[src]')).toHaveCount(1)
  await expect(pictures.nth(5).locator('img[src]')).toBeAttached()
})

test('the next picture of a product is there before the user swipes to it, also after a film', async ({
  app,
  page,
  sandbox,
}) => {
  const pictures = page.locator('.gallery img')
  await app.open('/pages/goods_details/index?id=8')
  await expect.poll(() => countLoaded(pictures)).toBe(2)
  sandbox.when('product/detail/8', {
    change: detail => {
      const { productInfo, ...rest } = detail as { productInfo: object }
      return { ...rest, productInfo: { ...productInfo, videoLink: '/films/istanbul.webm' } }
    },
  })
  await app.open('/pages/goods_details/index?id=8')
  await expect.poll(() => countLoaded(pictures)).toBe(1)
})

for (const { address, tapped, selectors } of [
  { address: '/pages/index/index', selectors: ['nav .picture img'] },
  {
    address: '/pages/tradeLeads/supplier/productDetail/index?id=8001',
    selectors: ['[data-test="detail-picture"] img', 'img.avatar'],
  },
  { address: '/pages/news_details/index?id=1', selectors: ['.html img'] },
  {
    address: '/pages/travels/travel_product_album/index?productCode=1',
    tapped: 'Image 1',
    selectors: ['.photo img', '[data-test="image-preview"] img'],
  },
])
  test(`${address}: pictures that failed without a network are there once it is back`, async ({
    app,
    context,
    page,
    sandbox,
  }) => {
    await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
    await page.route('**/pictures/**', route => route.abort())
    const failed = page.waitForEvent('requestfailed')
    await app.open(address)
    await failed
    if (tapped) await page.getByRole('button', { name: tapped, exact: true }).click()
    await page.waitForLoadState('networkidle')
    for (const selector of selectors) expect(await countLoaded(page.locator(selector))).toBe(0)
    await page.unroute('**/pictures/**')
    await context.setOffline(true)
    await context.setOffline(false)
    for (const selector of selectors) await expect.poll(() => countLoaded(page.locator(selector))).toBeGreaterThan(0)
  })

test('a film in a text can be played once the network is back', async ({ app, context, page, sandbox }) => {
  sandbox.when('article/info', {
    change: article => ({
      ...(article as object),
      content: '<video src="/films/istanbul.webm" autoplay></video><video><source src="/films/istanbul.webm"></video>',
    }),
  })
  await page.route('**/films/*', route => route.abort())
  await app.open('/pages/news_details/index?id=1')
  const films = page.locator('.html video')
  const countReady = () =>
    films.evaluateAll(all => (all as HTMLVideoElement[]).filter(({ readyState }) => readyState).length)
  await expect(films).toHaveCount(2)
  await page.waitForLoadState('networkidle')
  expect(await countReady()).toBe(0)
  await page.unroute('**/films/*')
  // not by itself: the user is elsewhere when the network returns
  await leaveAndReturn(page, async () => {
    await context.setOffline(true)
    await context.setOffline(false)
    await expect.poll(countReady).toBe(2)
  })
  expect(await films.first().evaluate((film: HTMLVideoElement) => film.paused)).toBe(true)
})

test('phones, which block "http:", load pictures and films in texts by "https:" or from the server', async ({
  app,
  page,
  sandbox,
}) => {
  await simulatePhone(page, 'ios')
  sandbox.when('article/info', {
    change: article => ({
      ...(article as object),
      content: '<img src="http://news.example/1.jpg"><video src="/films/1.mp4" poster="//news.example/2.jpg"></video>',
    }),
  })
  await app.open('/pages/news_details/index?id=1')
  const text = page.locator('.html')
  await expect(text.locator('img')).toHaveAttribute('src', 'https://news.example/1.jpg')
  await expect(text.locator('video')).toHaveAttribute('src', 'https://server.tesmira.example/films/1.mp4')
  await expect(text.locator('video')).toHaveAttribute('poster', 'https://news.example/2.jpg')
})

test('a 12-megapixel photo becomes small and upright while the screen stays alive', async ({ page }) => {
  await openWith(page, 'utils/form/compressImage.ts')
  // as slow as a phone, whose screen would stand still for some 150 ms if it drew the photo itself
  await (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: 6 })
  const result = await page.evaluate(async () => {
    const address = '/module.js'
    const { compressImage } = (await import(address)) as typeof import('../src/utils/form/compressImage')

    // held upright: the camera wrote it lying, with a note to turn it clockwise; red lies at the left
    const canvas = new OffscreenCanvas(4000, 3000)
    const context = canvas.getContext('2d')!
    context.fillStyle = 'blue'
    context.fillRect(0, 0, 4000, 3000)
    context.fillStyle = 'red'
    context.fillRect(0, 0, 2000, 3000)
    const jpeg = await canvas.convertToBlob({ type: 'image/jpeg' })
    const note = new Uint8Array([
      0xff, 0xe1, 0, 34, 69, 120, 105, 102, 0, 0, 77, 77, 0, 42, 0, 0, 0, 8, 0, 1, 1, 18, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0,
      0, 0, 0, 0,
    ])
    const photo = new File([jpeg.slice(0, 2), note, jpeg.slice(2)], 'IMG_1.HEIC', { type: 'image/jpeg' })

    let [longest, last] = [0, performance.now()]
    const clock = setInterval(() => {
      const now = performance.now()
      longest = Math.max(longest, now - last)
      last = now
    }, 4)
    const small = await compressImage(photo, { width: 768, height: 576 })
    clearInterval(clock)

    const shown = await createImageBitmap(small)
    const view = new OffscreenCanvas(shown.width, shown.height).getContext('2d')!
    view.drawImage(shown, 0, 0)
    const colour = (y: number) => (view.getImageData(200, y, 1, 1).data[0]! > 200 ? 'red' : 'blue')
    const unreadable = await compressImage(new File(['no picture'], 'a.jpg'), { width: 1, height: 1 }).catch(
      () => 'refused',
    )
    return {
      name: small.name,
      size: [shown.width, shown.height],
      top: colour(20),
      bottom: colour(550),
      alive: longest < 80,
      unreadable,
    }
  })

  expect(result).toEqual({
    name: 'IMG_1.jpg',
    size: [432, 576],
    top: 'red',
    bottom: 'blue',
    alive: true,
    unreadable: 'refused',
  })
})

test('the next photo comes from the side towards which the language is read', async ({ app, page, sandbox }) => {
  const finger = await page.context().newCDPSession(page)
  async function swipe(distance: number) {
    const x = 180 - distance / 2
    await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x, y: 200 }] })
    for (const part of [0.3, 0.6, 1])
      await finger.send('Input.dispatchTouchEvent', {
        type: 'touchMove',
        touchPoints: [{ x: x + distance * part, y: 200 }],
      })
    await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  for (const { locale, forwards } of [
    { locale: 'en', forwards: -200 },
    { locale: 'ar', forwards: 200 },
  ] as const) {
    await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, locale })
    await app.open('/pages/travels/travel_product_detail/index?id=1')
    const tour = app.screen('/pages/travels/travel_product_detail/index')
    const slides = tour.locator('.gallery .slide')
    await expect(tour.getByText('1 / 12')).toBeVisible()
    await expect(slides).toHaveCount(2)
    await swipe(forwards)
    await expect(tour.getByText('2 / 12')).toBeVisible()
    await expect(slides.nth(1)).toBeInViewport({ ratio: 0.9 })

    await slides.nth(1).click()
    const viewer = page.getByTestId('image-preview')
    const counter = viewer.getByText('2 / 12')
    await waitUntilStill(counter)
    await expect(counter).toHaveCSS('direction', 'ltr')
    await swipe(forwards)
    await expect(viewer.getByText('3 / 12')).toBeVisible()
    await expect(viewer.locator('img').nth(2)).toBeInViewport({ ratio: 0.9 })
  }
})
