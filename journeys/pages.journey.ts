import { fileURLToPath } from 'node:url'
import { test as base, expect, type Page } from '@playwright/test'
import { build } from 'vite'
import type { PagePath } from '../src/config/pages'
import { waitForHistory, waitUntilStill } from './app'
import type { Steering } from './stack/main'

const here = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const built = here('../.cache/stack')

declare const steer: Steering

/** The page stack with plain screens, steered by the app's own functions. */
class Stack {
  constructor(readonly page: Page) {}

  async start(address = '') {
    await this.page.route('http://stack.test/**', route =>
      route.fulfill({ path: built + new URL(route.request().url()).pathname }),
    )
    await this.page.goto(`http://stack.test/journeys/stack/index.html${address && `#${address}`}`)
    await expect(this.top).toBeVisible()
  }

  open(path: PagePath, query?: object) {
    return this.page.evaluate(([path, query]) => steer.openPage(path as '/pages/common/agreement', query), [
      path,
      query,
    ] as const)
  }

  get top() {
    return this.page.locator('[data-page]:visible').last()
  }

  /** The open pages, from the lowest. */
  paths() {
    return this.page.evaluate(() => steer.openPages.value.map(({ path }) => path.replace(/^\/pages\/|\/index$/g, '')))
  }

  /** A finger's way across the screen. */
  swipe(from: number, to: number) {
    return this.page.evaluate(
      ([from, to]) => {
        const target = document.querySelector('.app')!
        const touch = (clientX: number) => new Touch({ identifier: 1, target, clientX, clientY: 400 })
        target.dispatchEvent(new TouchEvent('touchstart', { touches: [touch(from)], changedTouches: [touch(from)] }))
        target.dispatchEvent(new TouchEvent('touchend', { touches: [], changedTouches: [touch(to)] }))
      },
      [from, to] as const,
    )
  }
}

const test = base.extend<{ stack: Stack }>({ stack: ({ page }, use) => use(new Stack(page)) })

// one worker, so that the screens are built once
test.describe.configure({ mode: 'default' })
test.beforeAll(() =>
  build({
    logLevel: 'error',
    build: { outDir: built, emptyOutDir: true, minify: false, rolldownOptions: { input: here('stack/index.html') } },
  }),
)

const NOTE = '/pages/common/agreement'

test('the same route stands twice, each with its own state, and covered pages hear events', async ({ stack, page }) => {
  await stack.start()
  await stack.open(NOTE, { type: '50% & more' })
  await expect(stack.top).toContainText('{ "type": "50% & more" }')
  await stack.top.getByLabel('note').fill('first')
  await stack.top.locator('.scroller').evaluate(element => (element.scrollTop = 300))
  await waitUntilStill(stack.top.getByTestId('further'))
  // a double tap opens one page
  await stack.top.getByTestId('further').evaluate(async button => {
    const { x, y } = button.getBoundingClientRect()
    for (const _ of [1, 2]) {
      ;(document.elementFromPoint(x + 2, y + 2) as HTMLElement).click()
      await new Promise(requestAnimationFrame)
    }
  })
  await expect(stack.top).toContainText('after first')
  expect(await stack.paths()).toEqual(['index', 'common/agreement', 'common/agreement'])
  await expect(stack.top.getByLabel('note')).toHaveValue('')

  await page.evaluate(() => steer.emitEvent('pageShow'))
  await page.evaluate(() => steer.goBack())
  await expect(stack.top.getByLabel('note')).toHaveValue('first')
  await expect(stack.top.getByRole('status')).toHaveText('shown hidden heard shown')
  expect(await stack.top.locator('.scroller').evaluate(element => element.scrollTop)).toBeGreaterThan(0)

  await page.evaluate(() => steer.goBack(9))
  expect(await stack.paths()).toEqual(['index'])
})

test('the browser’s back button closes what is on top, one thing at a time', async ({ stack, page }) => {
  await stack.start()
  await stack.open('/pages/city_list/index')
  await stack.open(NOTE)
  await page.evaluate(() => void steer.showModal({ content: 'Sure?' }))
  await expect(page.getByRole('dialog')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()
  await page.evaluate(() => void steer.previewImages(['data:,1', 'data:,2', 'data:,3'], 1))
  await expect(page.getByTestId('image-preview')).toHaveText('2 / 3')
  await page.goBack()
  await expect(page.getByTestId('image-preview')).toBeHidden()
  expect(await stack.paths()).toEqual(['index', 'city_list', 'common/agreement'])
  await page.goBack()
  await expect.poll(() => stack.paths()).toEqual(['index', 'city_list'])

  // opened and closed faster than the browser's history follows
  await page.evaluate(async () => {
    for (let round = 0; round < 5; round++) {
      steer.goBack()
      await new Promise(resolve => setTimeout(resolve))
      steer.openPage('/pages/city_list/index')
      await new Promise(resolve => setTimeout(resolve, round))
    }
  })
  await waitForHistory(page)
  await page.goBack()
  await expect.poll(() => stack.paths()).toEqual(['index'])
  // forward leads nowhere, and does not confuse what comes after
  await page.goForward()
  await stack.open('/pages/city_list/index')
  await waitForHistory(page)
  await page.goBack()
  await expect.poll(() => stack.paths()).toEqual(['index'])
})

test('a page that is opened by its address leads Home; an unknown address opens nothing', async ({ stack, page }) => {
  const logged: string[] = []
  page.on('console', message => logged.push(message.text()))
  await stack.start('/pages/users/terms_use/index')
  expect(await page.evaluate(() => steer.openPageUrl('/pages/unknown/index?id=1'))).toBe(false)
  expect(logged.join()).toContain('/pages/unknown/index?id=1')
  expect(await stack.paths()).toEqual(['users/terms_use'])
  await page.goBack()
  await expect.poll(() => stack.paths()).toEqual(['index'])
})

test('a swipe from the edge at which lines begin goes back', async ({ stack, page }) => {
  await stack.start()
  await stack.open(NOTE)
  await stack.open(NOTE)
  for (const [from, to, left] of [
    [200, 350, 3],
    [10, 60, 3],
    [370, 150, 3],
    [10, 200, 2],
  ] as const) {
    await stack.swipe(from, to)
    expect(await stack.paths()).toHaveLength(left)
  }
  await page.evaluate(() => (steer.globalData.direction = 'rtl'))
  await stack.swipe(10, 200)
  expect(await stack.paths()).toHaveLength(2)
  await stack.swipe(370, 150)
  expect(await stack.paths()).toEqual(['index'])
})

test('several calls that are refused at once open one sign-in screen, and lead back to it', async ({ stack, page }) => {
  await stack.start()
  await page.evaluate(() => [1, 2, 3].forEach(() => steer.toLogin()))
  expect(await stack.paths()).toEqual(['index', 'users/login'])
  await stack.open('/pages/users/register/index')
  await stack.open(NOTE)
  await page.evaluate(() => steer.toLogin())
  expect(await stack.paths()).toEqual(['index', 'users/login', 'users/register'])
})

test('a fault in one screen stays there', async ({ stack, page }) => {
  const logged: string[] = []
  page.on('console', message => message.type() === 'error' && logged.push(message.text()))
  await stack.start()
  const failed = stack.top.getByTestId('failed')
  for (const fault of ['setup', 'drawing']) {
    await stack.open('/pages/webview/index', { type: fault })
    if (fault === 'drawing') {
      await stack.top.getByRole('button', { name: 'tap' }).click()
      await expect(stack.top).toContainText('sound')
      await stack.top.getByRole('button', { name: 'draw' }).click()
    }
    await expect(failed).toBeVisible()
    await stack.top.getByTestId('back').click()
    await expect.poll(() => stack.paths()).toEqual(['index'])
  }

  // one that cannot be shown holds up no other
  await page.evaluate(() => {
    void steer.showModal({
      get content(): string {
        throw new Error('Fault in a dialog')
      },
    })
    void steer.showModal({ content: 'The next' })
  })
  await expect(page.getByRole('dialog')).toContainText('The next')
  for (const fault of ['setup', 'a tap', 'drawing', 'closing', 'a dialog'])
    expect(logged.join()).toContain(`Fault in ${fault}`)
})

test('a long list fills the view wherever it is scrolled to, and keeps its place while covered', async ({
  stack,
  page,
}) => {
  await stack.start('/pages/news_list/index')
  const scroller = stack.top.locator('.scroller')
  const scroll = (top: number) => scroller.evaluate((element, top) => (element.scrollTop = top), top)
  /** What stands in the middle of the screen. */
  const middle = () => page.evaluate(() => document.elementFromPoint(180, 400)?.textContent)
  await expect.poll(middle).toMatch(/^Row /)
  await expect(stack.top.getByRole('status')).toHaveText('1')

  // something above it comes late
  await page.getByRole('button', { name: 'banner' }).click()
  await scroll(1200)
  await expect.poll(middle).toMatch(/^Row /)
  await scroll(99_999)
  await expect.poll(middle).toMatch(/^Row /)
  await page.waitForTimeout(300)
  expect(Number(await stack.top.getByRole('status').textContent())).toBeLessThan(4)

  const before = await middle()
  await stack.open(NOTE)
  await expect(stack.top).toContainText(NOTE)
  await page.evaluate(() => steer.goBack())
  await expect.poll(middle).toBe(before)
})
