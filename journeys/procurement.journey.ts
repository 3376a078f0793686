import { expect, waitUntilStill, test } from './app'

const PROCUREMENT = '/pages/trades/buyer_support/index'
const TYPE = '/pages/tradeLeads/company/edit/index'
const CHAT = '/pages/message/chat'

test.use({ permissions: ['clipboard-read', 'clipboard-write'] })

test('a question to the purchasing team reaches the support, also from who signs in only then', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(PROCUREMENT)
  const screen = app.screen(PROCUREMENT)
  await screen.getByTestId('way-chat').click()
  const send = page.getByRole('button', { name: 'Send', exact: true })
  await send.click()
  const question = page.getByRole('textbox', { name: 'Please type your question' })
  await question.fill('Do you source dates?')
  await send.click()
  await page.goBack()
  await expect(question).toHaveValue('Do you source dates?')
  await send.click()
  await app.signIn()
  await expect(app.screen(CHAT)).toContainText('Do you source dates?')
  await expect
    .poll(() => sandbox.asked('message/send').map(({ body }) => body.content))
    .toEqual(['Do you source dates?'])
})

test('WhatsApp and mail open outside the app, with their words; the steps unfold', async ({ app, page }) => {
  await page.addInitScript(() => {
    window.open = address => {
      Object.assign(window, { opened: address })
      return {} as Window
    }
  })
  await app.open(PROCUREMENT)
  const screen = app.screen(PROCUREMENT)
  const opened = () => page.evaluate(() => (window as unknown as { opened?: string }).opened)

  await screen.getByTestId('way-whatsapp').click()
  await page.getByTestId('modal-cancel').click()
  expect(await opened()).toBeUndefined()
  await screen.getByTestId('way-whatsapp').click()
  await page.getByTestId('modal-confirm').click()
  await expect
    .poll(opened)
    .toBe(`https://wa.me/12125550142?text=${encodeURIComponent('Hello! I would like to ask about sourcing products.')}`)

  await screen.getByRole('button', { name: 'Write email' }).click()
  await expect
    .poll(async () => decodeURIComponent((await opened()) ?? ''))
    .toMatch(/^mailto:procurement@tesmira\.example\?subject=Sourcing enquiry&body=Dear procurement team,\r\n\r\n/)
  await screen.getByRole('button', { name: 'Copy address' }).click()
  await expect(app.toast).toHaveText('Email address copied')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('procurement@tesmira.example')

  const step = screen.getByRole('button', { name: /Your request/ })
  await expect(step).toHaveAttribute('aria-expanded', 'true')
  await step.click()
  await expect(screen).not.toContainText('We learn exactly what you need')
  await screen.getByRole('button', { name: 'Show all' }).click()
  await expect(screen.locator('[aria-expanded="true"]')).toHaveCount(7)
})

test('the WeChat code opens large, and is saved by holding it', async ({ app, page }) => {
  await app.open(PROCUREMENT)
  await app.screen(PROCUREMENT).getByTestId('way-wechat').click()
  const code = page.getByTestId('image-preview').locator('img')
  await waitUntilStill(code)
  const { x, y, width, height } = (await code.boundingBox())!
  const finger = await page.context().newCDPSession(page)
  const download = page.waitForEvent('download')
  await finger.send('Input.dispatchTouchEvent', {
    type: 'touchStart',
    touchPoints: [{ x: x + width / 2, y: y + height / 2 }],
  })
  await page.waitForTimeout(700)
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  expect((await download).suggestedFilename()).toBe('wechat.gif')
  await expect(app.toast).toHaveText('Saved to your photos')
})

test('a business type reads in the user’s language and is saved by its Chinese name', async ({
  app,
  page,
  sandbox,
}) => {
  const { record } = sandbox.world.person(1)!
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: { ...record, businessType: '' } })
  await app.open(TYPE)
  const screen = app.screen(TYPE)
  const save = screen.getByRole('button', { name: 'Save' })
  await expect(screen.getByRole('radio', { checked: true })).toHaveCount(0)
  await save.click()
  await expect(screen.getByRole('alert')).toHaveText('Please select a business type')
  await screen.getByRole('radio', { name: 'Trading company' }).click()
  sandbox.when('user/company/edit', { status: 502, body: '<h1>Bad Gateway</h1>', times: 1 })
  await save.click()
  await expect(app.toast).toHaveText('Save Failed')
  await save.click()
  await expect(app.toast).toHaveText('Saved successfully')
  await expect(screen).toBeHidden()
  expect(sandbox.asked('user/company/edit').at(-1)!.body).toEqual({ businessType: '贸易公司' })
  await app.open(TYPE)
  await expect(screen.getByRole('radio', { name: 'Trading company' })).toBeChecked()

  // opened again while it is being saved
  const wholesaler = screen.getByRole('radio', { name: 'Wholesaler' })
  await wholesaler.click()
  sandbox.when('user/company/edit', { delay: 1500, times: 1 })
  await save.click()
  await screen.getByTestId('back').click()
  await expect(screen).toBeHidden()
  await page.evaluate(address => (location.hash = address), PROCUREMENT)
  await page.evaluate(address => (location.hash = address), TYPE)
  await expect(wholesaler).toBeChecked()
})

test('the Profile tab leads there in the reader’s language', async ({ app, page, sandbox }) => {
  await app.store({ locale: 'ar', LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open('/pages/user/index')
  const profile = app.screen('/pages/user/index')
  for (const [name, path] of [
    ['خدمة المشتريات', PROCUREMENT],
    ['نوع النشاط', TYPE],
    ['نشر منتج', '/pages/square/trade_leads/supplyer_publish/index'],
  ] as const) {
    await profile.getByRole('button', { name }).click()
    await expect(app.screen(path)).toBeVisible()
    await page.goBack()
  }
})
