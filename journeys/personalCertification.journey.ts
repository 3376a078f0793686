import type { Locator, Page } from '@playwright/test'
import { expect, test } from './app'

const PERSON = '/pages/tradeLeads/personal/cert/index'
const STATUS = '/pages/tradeLeads/verify/cert-status'
const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function choose(page: Page, tile: Locator, name: string, mimeType = 'image/png') {
  await tile.getByTestId('add-upload').click()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByTestId('action-sheet').getByRole('button').nth(1).click(),
  ])
  await chooser.setFiles({ name, mimeType, buffer: DOT })
}

test('a person is certified: the cards go up first, and no face counts as checked that was not', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(PERSON)
  const form = app.screen(PERSON)
  const next = form.getByTestId('next')
  await next.click()
  await expect(form.getByRole('alert')).toHaveText([
    'Please enter your name as on your ID card',
    'Please enter your ID card number',
    'Please enter your phone number',
  ])
  await form.getByRole('textbox', { name: 'Full Name' }).fill('محمد علی')
  await form.getByRole('textbox', { name: 'ID Card Number' }).fill('۳۵۲۰۲-1234567-1')
  await form.getByRole('textbox', { name: 'Phone' }).fill('call me')
  await form.getByRole('textbox', { name: 'Email' }).fill('ali@home')
  await expect(form.getByRole('alert')).toHaveText(['Enter a valid phone number', 'Please enter a valid email address'])
  await form.getByRole('textbox', { name: 'Phone' }).fill('(٠٣٠٠) 123-4567')
  await form.getByRole('textbox', { name: 'Email' }).fill('')
  await next.click()

  await choose(page, form.getByTestId('front'), 'licence.pdf', 'application/pdf')
  await expect(form.getByTestId('upload')).toHaveCount(0)
  await choose(page, form.getByTestId('front'), 'front.png')
  await expect(form.getByTestId('upload')).toHaveCount(1)
  await next.click()
  await expect(form.getByRole('alert')).toHaveText('Please upload both sides of your ID card')
  await choose(page, form.getByTestId('back-side'), 'back.png')
  await expect(form.getByTestId('upload')).toHaveCount(2)
  await next.click()

  await form.getByTestId('face').click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.toast).toContainText('The face check is not available yet')
  await next.click()
  await expect(form).toContainText('Face Check:Not verified')
  await expect(next).toBeDisabled()
  expect(sandbox.asked('file/upload/image')).toHaveLength(0)

  // the sign-in ends at the last step: all of it is there again
  sandbox.world.tokens.clear()
  await form.getByRole('checkbox').click()
  await next.click()
  await form.getByRole('button', { name: 'Sign In' }).click()
  await app.signIn()
  await expect(form).toContainText('محمد علی')
  sandbox.when('merchant/personal/certification', { refuse: 'This card has expired', times: 1 })
  await next.click()
  await expect(app.toast).toHaveText('This card has expired')
  sandbox.when('merchant/personal/certification', { lose: true, times: 1 })
  const sent = sandbox.asked('file/upload/image').length
  await next.click()
  await expect(form.getByRole('status')).toContainText('Basic verification')
  // what has gone up does not go up again
  expect(sandbox.asked('file/upload/image')).toHaveLength(sent)
  expect(sandbox.asked('merchant/personal/certification').at(-1)!.body).toEqual({
    realName: 'محمد علی',
    idCard: '35202-1234567-1',
    country: '中国',
    phone: '03001234567',
    email: '',
    purpose: '',
    faceVerified: false,
    idCardFront: expect.stringMatching(/^\/pictures\/sent\//),
    idCardBack: expect.stringMatching(/^\/pictures\/sent\//),
    idCardHandheld: '',
  })

  await page.evaluate(address => void (location.hash = address), STATUS)
  await expect(app.screen(STATUS)).toContainText('Pending Review')
  sandbox.world.hear('reject The back is blurred')
  await app.screen(STATUS).getByRole('button', { name: 'Back to Home' }).click()
  await page.evaluate(address => void (location.hash = address), `${STATUS}?id=1`)
  await expect(app.screen(STATUS)).toContainText('The back is blurred')
  await app.screen(STATUS).getByRole('button', { name: 'Edit & Resubmit' }).click()
  await expect(form.getByRole('textbox', { name: 'Full Name' })).toHaveValue('')
})

test('nothing of who a person is outlives the app', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(PERSON)
  const name = app.screen(PERSON).getByRole('textbox', { name: 'Full Name' })
  await name.fill('Amina')
  await page.evaluate(() => void (location.hash = '/pages/index/index'))
  await page.evaluate(address => void (location.hash = address), PERSON)
  await expect(name).toHaveValue('Amina')
  await app.open(PERSON)
  await expect(name).toHaveValue('')
})
