import type { Locator } from '@playwright/test'
import { expect, test, type App } from './app'
import { simulateClosingCamera } from './phone'

// Phones with little memory close the app whenever it opens the camera.

/** Takes a photo with a button of this screen while Android closes the app. Returns the screen after the restart. */
async function takePhoto(app: App, address: string, openCamera: (screen: Locator) => Promise<void>) {
  const phone = await simulateClosingCamera(app)
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(address)
  const screen = app.screen(address.split('?')[0]!)
  await openCamera(screen)
  await phone.restart()
  await phone.deliverPhoto()
  return screen
}

const chooseCamera = ({ page }: App) => page.getByTestId('action-sheet').getByRole('button', { name: 'Camera' }).click()

test('the photo of a menu is in its tool again', async ({ app }) => {
  const tools = await takePhoto(app, '/pages/foods/scanner/index', async screen => {
    await screen.getByRole('tab', { name: 'Menu' }).click()
    await screen.locator('.choose-photo').click()
    await chooseCamera(app)
  })
  await tools.getByRole('button', { name: 'Start Translation' }).click()
  await expect(tools.getByRole('button', { name: /Kung pao chicken/ })).toBeVisible()
})

test('a new avatar is saved', async ({ app }) => {
  await takePhoto(app, '/pages/users/user_info/index', async screen => {
    await screen.getByTestId('avatar').click()
    await chooseCamera(app)
  })
  await expect(app.toast).toHaveText('Avatar updated successfully')
})

test('a new restaurant keeps its photo and what was typed', async ({ app, page }) => {
  const form = await takePhoto(app, '/pages/restaurants/restaurant_add/index', async screen => {
    await screen.getByLabel('Please enter the restaurant name').fill('Salt & Pepper')
    await screen.getByTestId('photo-guide').click()
    await page.getByRole('button', { name: 'Take Photo Now' }).click()
  })
  await expect(form.getByTestId('upload').locator('img')).toBeVisible()
  await expect(form.getByLabel('Please enter the restaurant name')).toHaveValue('Salt & Pepper')
})

test('what was typed for a new restaurant stays if the camera was closed without a photo', async ({ app, page }) => {
  const phone = await simulateClosingCamera(app)
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  const path = '/pages/restaurants/restaurant_add/index'
  await app.open(path)
  const name = app.screen(path).getByLabel('Please enter the restaurant name')
  await name.fill('Salt & Pepper')
  await app.screen(path).getByTestId('photo-guide').click()
  await page.getByRole('button', { name: 'Take Photo Now' }).click()
  await phone.restart()
  await page.evaluate(address => void (location.hash = address), path)
  await expect(name).toHaveValue('Salt & Pepper')
})

test('a photo for a restaurant without pictures waits there', async ({ app, page }) => {
  const restaurant = await takePhoto(app, '/pages/restaurants/restaurant_detail/index?rid=223', async screen => {
    await screen.getByTestId('photo-guide').click()
    await page.getByRole('button', { name: 'Take Photo Now' }).click()
  })
  await expect(restaurant.getByTestId('upload').locator('img')).toBeVisible()
})

test('a review has its photo and text again, also if the phone has no room to store photos', async ({ app, page }) => {
  await page.addInitScript(() => {
    const put = IDBObjectStore.prototype.put
    IDBObjectStore.prototype.put = function (record, key) {
      const hasPhoto = Array.isArray(record?.value) && record.value.some(({ file }: { file?: File }) => file)
      if (hasPhoto) throw new DOMException('The storage is full', 'QuotaExceededError')
      return put.call(this, record, key)
    }
  })
  const review = await takePhoto(app, '/pages/restaurants/comment_add/index?rid=223', async screen => {
    await screen.getByRole('textbox').last().fill('Very good soup')
    await screen.getByTestId('add-upload').click()
    await chooseCamera(app)
  })
  await expect(review.getByTestId('upload').locator('img')).toBeVisible()
  await expect(review.getByRole('textbox').last()).toHaveValue('Very good soup')
})

test('a photo that has come back stays if the app is closed again before it is prepared', async ({ app, page }) => {
  await page.addInitScript(() => {
    // prepares no photo in this time
    window.Worker = class {
      postMessage() {}
      terminate() {}
    } as unknown as typeof Worker
  })
  const address = '/pages/restaurants/comment_add/index?rid=223'
  const review = await takePhoto(app, address, async screen => {
    await screen.getByTestId('add-upload').click()
    await chooseCamera(app)
  })
  await expect(review.getByTestId('upload')).toHaveCount(1)
  await app.open(address)
  await expect(review.getByTestId('upload')).toHaveCount(1)
})
