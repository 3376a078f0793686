import { test as base, expect, type BrowserContext, type Locator, type Page } from '@playwright/test'
import type { StoredValues } from '../src/config/stored'
import { SAMPLE } from '../sandbox/people'
import { Sandbox } from '../sandbox/sandbox'
import { usePhoneFont } from './phoneFont'

const AS_LINK = '?link'

/** Prepares a browser context: mobile rendering, and all URL parameters are passed to the screen. */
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

  /** Starts the app, optionally at the given screen. */
  async open(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${address && `#${address}`}`)
  }

  /** Starts the app through an external link. Only the parameters that the page table allows for links reach the screen. */
  async follow(address = '') {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.sandbox.url}/${AS_LINK}${address && `#${address}`}`)
  }

  /** Returns the topmost screen of a route. */
  screen(path: string) {
    return this.page.locator(`[data-page="${path}"]:visible`).last()
  }

  /** Signs in on the open sign-in screen, by default as the sample user. */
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

  /** Returns the texts of all toasts since the app was opened, including hidden ones. */
  toasts() {
    return this.page.evaluate(() => (window as unknown as { toasts: string[] }).toasts)
  }
}

/**
 * Waits until an element has stopped moving and can be tapped, because pages and sheets slide in. Playwright's own clicks do this already; it is needed
 * before measuring positions or sending touch events.
 */
export const settled = (element: Locator) => element.click({ trial: true })

/** Scrolls until the row is rendered: a virtual list only renders rows near the viewport. */
export async function scrollTo(row: Locator, rows: Locator, toEnd = true) {
  while (!(await row.isVisible())) await (toEnd ? rows.last() : rows.first()).scrollIntoViewIfNeeded()
}

/** Scrolls the only wheel of the open picker to an option and confirms it. Options far from the centre cannot be tapped. */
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

/** Waits until the browser's history matches the open pages. Going back earlier would leave the app. */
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
