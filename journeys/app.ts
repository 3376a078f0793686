import { test as base, expect, type BrowserContext, type Locator, type Page } from '@playwright/test'
import type { StoredValues } from '../src/config/stored'
import { SAMPLE } from '../sandbox/people'
import { Sandbox } from '../sandbox/sandbox'
import { usePhoneFont } from './phoneFont'

const AS_LINK = '?link'

/** Makes a browser ready for the app: it draws as phones do, and addresses hand all of their values to the screen. */
export async function prepareContext(context: BrowserContext) {
  await usePhoneFont(context)
  await context.addInitScript(asLink => {
    if (location.search !== asLink) addEventListener('app-address', event => event.preventDefault())
    const toasts: string[] = []
    let shown: string | null | undefined
    new MutationObserver(() => {
      const text = document.querySelector('[data-test=toast]')?.textContent
      if (text && text !== shown) toasts.push(text)
      shown = text
    }).observe(document, { childList: true, subtree: true })
    Object.assign(window, { toasts })
  }, AS_LINK)
}

/** The running app as a journey sees it: one sandbox of its own, and the phone's storage. */
export class App {
  constructor(
    readonly page: Page,
    readonly sandbox: Sandbox,
  ) {}

  /** Puts values into the phone's storage before the app starts. */
  async store(values: Partial<StoredValues>) {
    await this.page.goto(`${this.sandbox.url}/static/logo.svg`)
    await this.page.evaluate(
      entries =>
        new Promise<void>((resolve, reject) => {
          const request = indexedDB.open('tesmira', 1)
          request.onupgradeneeded = () => request.result.createObjectStore('storage')
          request.onerror = () => reject(request.error)
          request.onsuccess = () => {
            const transaction = request.result.transaction('storage', 'readwrite')
            for (const [key, value] of entries) transaction.objectStore('storage').put(value, key)
            transaction.oncomplete = () => {
              request.result.close()
              resolve()
            }
          }
        }),
      Object.entries(values),
    )
  }

  /** What the phone's storage holds under a key. */
  stored<K extends keyof StoredValues>(key: K) {
    return this.page.evaluate(
      wanted =>
        new Promise<unknown>((resolve, reject) => {
          const request = indexedDB.open('tesmira', 1)
          request.onerror = () => reject(request.error)
          request.onsuccess = () => {
            const read = request.result.transaction('storage').objectStore('storage').get(wanted)
            read.onsuccess = () => {
              request.result.close()
              resolve(read.result)
            }
          }
        }),
      key,
    ) as Promise<StoredValues[K] | undefined>
  }

  /** Starts the app, at one screen when an address is given. */
  async open(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${address && `#${address}`}`)
  }

  /** Starts the app through a link, as anybody may write one: only the values that the page table opens to links reach the screen. */
  async follow(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${AS_LINK}${address && `#${address}`}`)
  }

  /** The topmost screen of a route. */
  screen(path: string) {
    return this.page.locator(`[data-page="${path}"]:visible`).last()
  }

  /** On the sign-in screen, which is open: as the sample user unless told otherwise. */
  async signIn(account = SAMPLE.email, callingCode?: string) {
    const login = this.screen('/pages/users/login/index')
    await login.getByRole('button', { name: 'Account Login' }).click()
    await login.getByLabel('Email/Phone').fill(account)
    if (callingCode) await login.getByLabel('Select Country/Region Code').fill(callingCode)
    await login.getByRole('button', { name: 'Continue' }).click()
    await this.page.getByTestId('modal-confirm').click()
    await login.getByLabel('Please enter your password').fill(SAMPLE.password)
    await login.getByRole('button', { name: 'Sign In', exact: true }).click()
  }

  get toast() {
    return this.page.getByTestId('toast')
  }

  /** The texts of all toasts since the app was opened, those that have gone included. */
  toasts() {
    return this.page.evaluate(() => (window as unknown as { toasts: string[] }).toasts)
  }
}

/**
 * Until an element stands still and a touch would reach it: pages and sheets slide in. Playwright's own clicks wait
 * for that; what asks for a place on the screen, or touches by itself, waits with this.
 */
export const settled = (element: Locator) => element.click({ trial: true })

/** Scrolls to one of these rows: a list draws only those near the view. */
export async function scrollTo(row: Locator, rows: Locator, toEnd = true) {
  while (!(await row.isVisible())) await (toEnd ? rows.last() : rows.first()).scrollIntoViewIfNeeded()
}

/** Turns the only wheel of the open picker to an option and takes it. Options far off the band cannot be tapped. */
export async function pick(page: Page, option: string) {
  const wheel = page.getByTestId('picker').getByRole('group')
  const chosen = wheel.getByRole('button', { pressed: true })
  await expect(chosen).toBeVisible()
  const options = await wheel.getByRole('button').allTextContents()
  const steps = options.indexOf(option) - options.indexOf((await chosen.textContent())!)
  await chosen.focus()
  for (let step = 0; step < Math.abs(steps); step++) await page.keyboard.press(steps > 0 ? 'ArrowDown' : 'ArrowUp')
  await expect(chosen).toHaveText(option)
  await page.getByTestId('picker').getByText('Done').click()
}

/** Until the browser's history has come to where the pages are: a step back before that would leave the app. */
export const historyFollowed = (page: Page) => expect.poll(() => page.evaluate(() => new Promise(resolve => setTimeout(() => resolve(history.state), 100)))).toBe('ahead')

export const test = base.extend<{ sandbox: Sandbox; app: App }>({
  context: async ({ context }, use) => {
    await prepareContext(context)
    await use(context)
  },
  sandbox: async ({}, use) => {
    const sandbox = await new Sandbox().start()
    await use(sandbox)
    await sandbox.stop()
  },
  app: async ({ page, sandbox }, use) => {
    await use(new App(page, sandbox))
  },
})

export { expect }
