import type { Page } from '@playwright/test'
import { expect, test, type App } from './app'

const CAMERA = '/pages/trades/scanner/camera_scan/index'
const TRADE = '/pages/trades/index'

test.use({
  launchOptions: async ({ launchOptions }, use) =>
    use({
      ...launchOptions,
      args: [...launchOptions.args!, '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'],
    }),
})

async function open(app: App) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1) })
  await app.open(TRADE)
  const trade = app.screen(TRADE)
  await trade.getByRole('tab', { name: 'Sell Offers' }).click()
  await app.page.locator('[data-tab="/pages/user/index"]').click()
  await app.page.getByRole('button', { name: 'Camera', exact: true }).click()
  return { trade, screen: app.screen(CAMERA) }
}

/** The first starts of the camera. */
const fail = (page: Page, starts: number, name: string, message: string) =>
  page.addInitScript(
    ([starts, name, message]) => {
      const { getUserMedia } = MediaDevices.prototype
      let left = starts
      MediaDevices.prototype.getUserMedia = function (wanted) {
        return left-- > 0 ? Promise.reject(new DOMException(message, name)) : getUserMedia.call(this, wanted)
      }
    },
    [starts, name, message] as const,
  )

test('a package photographed with the live camera waits in the list of scans', async ({ app, page }) => {
  // the fake camera has no torch
  await page.addInitScript(() => {
    const { getCapabilities, applyConstraints } = MediaStreamTrack.prototype
    const told: unknown[] = []
    Object.assign(window, { told, tracks: [] })
    MediaStreamTrack.prototype.getCapabilities = function () {
      ;(window as any).tracks.push(this)
      return { ...getCapabilities.call(this), torch: true }
    }
    MediaStreamTrack.prototype.applyConstraints = function (wanted) {
      if (!wanted?.advanced) return applyConstraints.call(this, wanted)
      told.push(wanted.advanced[0])
      return Promise.resolve()
    }
  })
  const { trade, screen } = await open(app)
  await screen.getByRole('button', { name: 'Flash: Off' }).click()
  await expect(app.toast).toHaveText('Flash: On')
  await screen.getByRole('button', { name: 'Switch Camera' }).click()
  await expect(app.toast).toHaveText('Front camera')
  await expect(screen.getByRole('button', { name: 'Flash: Off' })).toBeVisible()
  await screen.getByRole('button', { name: 'Take Photo' }).dblclick()

  const card = trade.getByRole('article').first()
  await expect(card).toHaveAttribute('data-status', 'PENDING')
  await expect(trade.locator('[data-status=PENDING]').filter({ hasText: 'Submit' })).toHaveCount(1)
  await expect(card.getByRole('button', { name: 'Submit' })).toBeFocused()
  await expect.poll(() => card.locator('img').evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(2400)
  // nothing else on the phone could use the camera otherwise
  expect(
    await page.evaluate(() => [
      (window as any).told,
      (window as any).tracks.map((track: MediaStreamTrack) => track.readyState),
    ]),
  ).toEqual([[{ torch: true }], ['ended', 'ended']])
})

test('a refused camera says how to allow it, and the album leads on', async ({ app, page }) => {
  await fail(page, 99, 'NotAllowedError', 'Permission denied')
  const { trade, screen } = await open(app)
  await expect(page.getByTestId('modal')).toContainText('The camera is needed')
  await page.getByRole('button', { name: 'Go to Settings' }).last().click()
  await page.getByRole('button', { name: 'I understand' }).click()
  await expect(screen).toContainText('Camera access needed')
  await screen.getByRole('button', { name: 'Try the Camera Again' }).click()
  // back closes the question alone
  await expect(page.getByTestId('modal')).toBeVisible()
  await page.goBack()
  await expect(page.getByTestId('modal')).toBeHidden()
  const chooser = page.waitForEvent('filechooser')
  await screen.getByRole('button', { name: 'Album' }).click()
  await (await chooser).setFiles('public/static/logo.png')
  await expect(trade.getByRole('article').first()).toHaveAttribute('data-status', 'PENDING')
})

test('a camera that does not start is tried twice, and again when the user says so', async ({ app, page }) => {
  await fail(page, 2, 'NotReadableError', 'Could not start video source')
  const { screen } = await open(app)
  await expect(screen).toContainText('Starting the camera...')
  await expect(screen).toContainText('Please check whether another app is using it')
  await screen.getByRole('button', { name: 'Try the Camera Again' }).click()
  await expect(screen.getByRole('button', { name: 'Take Photo' })).toBeVisible()
})
