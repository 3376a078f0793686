import type { Page } from '@playwright/test'
import { expect, test } from './app'

const REVIEW = '/pages/restaurants/comment_add/index'
const LOGIN = '/pages/users/login/index'
const PHOTO = {
  name: 'soup.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** Another screen in the running app, which forgets no more than it would on a phone. */
const go = (page: Page, address: string) => page.evaluate(address => void (location.hash = address), address)

test('a review that was left is there again for its restaurant, photo included, until it is sent', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(`${REVIEW}?rid=201`)
  const form = app.screen(REVIEW)
  const comment = form.getByLabel('Please write your honest review')
  await comment.fill('Crisp, fresh & fair')
  for (const row of ['Food', 'Service', 'Environment'])
    await form.getByRole('radiogroup', { name: row }).getByRole('radio').nth(3).click()
  await form.getByTestId('add-upload').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByTestId('action-sheet').getByRole('button').nth(1).click()
  await (await chooser).setFiles(PHOTO)
  await expect(form.getByTestId('upload').locator('img')).toBeVisible()

  await go(page, `${REVIEW}?rid=202`)
  await expect(comment).toHaveValue('')
  await expect(form.getByTestId('upload')).toHaveCount(0)
  await go(page, `${REVIEW}?rid=201&priceSymbol=RM`)
  await expect(comment).toHaveValue('Crisp, fresh & fair')
  await expect(form.getByTestId('upload').locator('img')).toBeVisible()

  // left while the server is slow: it goes out once, and nothing of it is left
  sandbox.when('restaurant/review/add', { delay: 1000 })
  await form.getByTestId('submit').click()
  await go(page, '/pages/index/index')
  await go(page, `${REVIEW}?rid=201`)
  await expect(app.toast).toHaveText('Submitted successfully')
  await expect(comment).toHaveValue('')
  expect(sandbox.asked('restaurant/review/add')).toHaveLength(1)
  expect(sandbox.asked('restaurant/review/upload/images').map(({ files }) => files.files!.name)).toEqual(['soup.jpg'])
})

test('"Get code" marks the account alone; the account outlives the screen, the code and the password do not', async ({
  app,
  page,
}) => {
  await app.open(LOGIN)
  const login = app.screen(LOGIN)
  await login.getByTestId('ask-code').click()
  await expect(login.getByRole('alert')).toHaveText(/valid email or phone/)
  await login.getByRole('button', { name: 'Sign In', exact: true }).click()
  await expect(login.getByRole('alert')).toHaveCount(3)

  await login.getByLabel('Email/Phone').fill('1122334455')
  await login.getByLabel('Select Country/Region Code').fill('971')
  await login.getByLabel('Enter verification code').fill('123456')
  await go(page, '/pages/index/index')
  await go(page, LOGIN)
  await expect(login.getByLabel('Email/Phone')).toHaveValue('1122334455')
  await expect(login.getByLabel('Select Country/Region Code')).toHaveValue('971')
  await expect(login.getByLabel('Enter verification code')).toHaveValue('')
  await expect(login.getByRole('alert')).toHaveCount(0)
})
