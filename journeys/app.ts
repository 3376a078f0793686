import { test as base, expect, type BrowserContext, type Locator, type Page } from '@playwright/test'
import type { StoredValues } from '../src/config/stored'
import { SAMPLE_ACCOUNT } from '../sandbox/people'
import { Sandbox } from '../sandbox/sandbox'
import { addPhoneFont } from './phoneFont'

/** The query string of a start through an external link: see `follow`. */
const LINK_QUERY = '?link'

/**
 * Prepares a browser context: sets the font of phones, records all toasts, and lets URLs pass any parameter to a
 * screen.
 */
export async function prepareContext(context: BrowserContext) {
  await addPhoneFont(context)
  await context.addInitScript(linkQuery => {
    if (location.search !== linkQuery) addEventListener('app-address', event => event.preventDefault())
    const toasts: string[] = []
    let previousText: string | null | undefined
    new MutationObserver(() => {
      const text = document.querySelector('[data-test=toast]')?.textContent
      if (text && text !== previousText) toasts.push(text)
      previousText = text
    }).observe(document, { childList: true, subtree: true })
    Object.assign(window, { toasts })
  }, LINK_QUERY)
}

/** The running app in a journey, with its own sandbox and storage. */
export class App {
  constructor(
    readonly page: Page,
    readonly sandbox: Sandbox,
  ) {}

  /** Writes values to the app's storage before the app starts. */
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

  /** Returns a value from the app's storage. */
  stored<K extends keyof StoredValues>(key: K) {
    return this.page.evaluate(
      storedKey =>
        new Promise<unknown>((resolve, reject) => {
          const request = indexedDB.open('tesmira', 1)
          request.onerror = () => reject(request.error)
          request.onsuccess = () => {
            const valueRequest = request.result.transaction('storage').objectStore('storage').get(storedKey)
            valueRequest.onsuccess = () => {
              request.result.close()
              resolve(valueRequest.result)
            }
          }
        }),
      key,
    ) as Promise<StoredValues[K] | undefined>
  }

  /** Starts the app, optionally at the given screen. */
  async open(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${address && `#${address}`}`)
  }

  /**
   * Starts the app through an external link. Only the parameters that the page table allows for links reach the screen.
   */
  async follow(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${LINK_QUERY}${address && `#${address}`}`)
  }

  /** Returns the topmost screen of a route. */
  screen(path: string) {
    return this.page.locator(`[data-page="${path}"]:visible`).last()
  }

  /** Signs in on the open sign-in screen, by default as the sample user. */
  async signIn(account = SAMPLE_ACCOUNT.email, callingCode?: string) {
    const login = this.screen('/pages/users/login/index')
    await login.getByRole('button', { name: 'Account Login' }).click()
    await login.getByLabel('Email/Phone').fill(account)
    if (callingCode) await login.getByLabel('Select Country/Region Code').fill(callingCode)
    await login.getByRole('button', { name: 'Continue' }).click()
    await this.page.getByTestId('modal-confirm').click()
    await login.getByLabel('Please enter your password').fill(SAMPLE_ACCOUNT.password)
    await login.getByRole('button', { name: 'Sign In', exact: true }).click()
  }

  get toast() {
    return this.page.getByTestId('toast')
  }

  /** Returns the texts of all toasts since the app was opened, including hidden ones. */
  toasts() {
    return this.page.evaluate(() => (window as unknown as { toasts: string[] }).toasts)
  }
}

/**
 * Waits until an element has stopped moving and can be tapped, because pages and sheets slide in. Playwright's own
 * clicks wait in the same way. Needed before measuring positions or sending touch events.
 */
export const waitUntilStill = (element: Locator) => element.click({ trial: true })

/** Scrolls until `row` is rendered: a virtual list only renders the `rows` near the viewport. */
export async function scrollTo(row: Locator, rows: Locator, toEnd = true) {
  const next = toEnd ? rows.last() : rows.first()
  // the row may be rendered anew in this moment
  while (!(await row.isVisible())) await next.scrollIntoViewIfNeeded().catch(() => {})
}

/**
 * Scrolls the only wheel of the open picker to an option and confirms it. Options far from the centre cannot be tapped.
 */
export async function pickOption(page: Page, option: string) {
  const wheel = page.getByTestId('picker').getByRole('group')
  const selected = wheel.getByRole('button', { pressed: true })
  await expect(selected).toBeVisible()
  const options = await wheel.getByRole('button').allTextContents()
  const steps = options.indexOf(option) - options.indexOf((await selected.textContent())!)
  await selected.focus()
  for (let step = 0; step < Math.abs(steps); step++) await page.keyboard.press(steps > 0 ? 'ArrowDown' : 'ArrowUp')
  await expect(selected).toHaveText(option)
  await page.getByTestId('picker').getByText('Done').click()
}

/** Puts the app into the background and returns to it. */
export async function leaveAndReturn(page: Page, meanwhile = async () => {}) {
  for (const state of ['hidden', 'visible']) {
    await page.evaluate(value => {
      Object.defineProperty(document, 'visibilityState', { value, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, state)
    if (state === 'hidden') await meanwhile()
  }
}

/** Waits until the browser's history matches the open pages. Going back earlier would leave the app. */
export const waitForHistory = (page: Page) =>
  expect
    .poll(() => page.evaluate(() => new Promise(resolve => setTimeout(() => resolve(history.state), 100))))
    .toBe('ahead')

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
