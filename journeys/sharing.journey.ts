import { expect, test } from './app'
import { simulatePhone, throwPluginError } from './phone'
import { enableWechat, createWechatPlugin } from './wechat'

const PROFILE = '/pages/user/index'

test('a profile is shared by its short link, by the long one when there is none', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await context.route(/whatsapp/, route => route.fulfill({ body: 'WhatsApp' }))
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(PROFILE)
  const sheet = page.getByTestId('share')
  await page.getByTestId('share-profile').click()
  await expect(sheet.getByRole('listitem')).toHaveCount(11)
  expect(sandbox.asked('link/create')[0]!.body).toEqual({
    originalUrl: 'https://www.tesmira.example/en/user/1?source=share&platform=app',
    userId: 1,
    description: 'Amina Rahman, followers: 42, posts: 0',
  })
  const opened = context.waitForEvent('page')
  await sheet.getByRole('button', { name: 'WhatsApp' }).click()
  await expect(app.toast).toHaveText('Shared successfully')
  const whatsapp = await opened
  await whatsapp.waitForURL(/\/send\?text=Share%20My%20Profile.*example%2Fs%2F[\w-]{7}$/)
  await whatsapp.close()
  await expect(sheet).toBeHidden()

  sandbox.when('link/create', { delay: 60_000 })
  await page.getByTestId('share-profile').click()
  await expect(app.toast).toHaveText('Share failed, please try again')
  await sheet.getByRole('button', { name: 'Copy Link' }).click()
  await expect(sheet).toBeHidden()
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(
    /^Share My Profile\nAmina.*\nhttps:\/\/www.tesmira.example\/en\/user\/1/,
  )
})

test.describe('on a Chinese phone', () => {
  test.use({ locale: 'zh-CN' })

  test('WeChat is offered first, and told of when it is missing', async ({ app, page, sandbox }) => {
    await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, locale: 'en' })
    await app.open(PROFILE)
    await page.getByTestId('share-profile').click()
    const sheet = page.getByTestId('share')
    await expect(sheet.getByRole('listitem')).toHaveText(['Copy Link', 'WeChat', 'WeChat Moments', 'More'])
    await sheet.getByRole('button', { name: 'WeChat', exact: true }).click()
    await expect(page.getByTestId('modal')).toContainText('WeChat')
    await page.getByTestId('modal-cancel').click()
    await expect(sheet).toBeVisible()
  })
})

test('WeChat takes a share on a phone that has it', async ({ app, page, sandbox }) => {
  const shares: Record<string, unknown>[] = []
  await simulatePhone(page, 'android', {
    CapacitorWechat: createWechatPlugin({ share: share => void shares.push(share) }),
  })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, locale: 'en' })
  await app.open(PROFILE)
  await page.getByTestId('share-profile').click()
  const wechat = page.getByTestId('share').getByRole('button', { name: 'WeChat' })
  await expect(page.getByTestId('share').getByRole('button', { name: 'More' })).toBeVisible()
  // this build has no ID for it
  await expect(wechat).toHaveCount(0)

  await enableWechat(page)
  await app.open(PROFILE)
  await page.getByTestId('share-profile').click()
  await wechat.click()
  await expect(page.getByTestId('share')).toBeHidden()
  await expect
    .poll(() => shares)
    .toEqual([
      expect.objectContaining({
        scene: 0,
        type: 'link',
        title: 'Share My Profile',
        thumbUrl: expect.stringMatching(/^data:image\/jpeg/),
      }),
    ])
})

test('WeChat that does not answer spoils no later share, and does not open over another page', async ({
  app,
  page,
  sandbox,
}) => {
  let shares = 0
  let replaceShare = () => {}
  await simulatePhone(page, 'android', {
    CapacitorWechat: createWechatPlugin({
      async share() {
        shares++
        replaceShare()
        await new Promise<void>(resolve => (replaceShare = resolve))
        throwPluginError('Request superseded by new request')
      },
    }),
  })
  await enableWechat(page)
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, locale: 'en' })
  await app.open(PROFILE)
  const share = async () => {
    await page.getByTestId('share-profile').click()
    await page.getByTestId('share').getByRole('button', { name: 'WeChat' }).click()
    await expect(page.getByTestId('share')).toBeHidden()
  }
  await share()
  await expect.poll(() => shares).toBe(1)
  await share()
  await expect.poll(() => shares).toBe(2)
  await page.waitForTimeout(300)
  expect(await app.toasts()).toEqual([])

  // a thumbnail that takes its time
  let sendThumbnail = () => {}
  await page.route(/woman-with-headscarf/, async route => {
    await new Promise<void>(resolve => (sendThumbnail = resolve))
    await route.continue()
  })
  await share()
  await expect(page.getByTestId('loading')).toBeVisible()
  await page.locator('[data-tab="/pages/travel/index"]').click()
  sendThumbnail()
  await page.waitForTimeout(500)
  expect(shares).toBe(2)
})
