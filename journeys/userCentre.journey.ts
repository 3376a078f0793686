import type { Page } from '@playwright/test'
import { expect, test } from './app'
import { simulatePhone } from './phone'

const INVITE = '/pages/users/user_invite/index'
const ABOUT = '/pages/users/about_us/index'
const FEEDBACK = '/pages/users/feedback/index'
const HELP = '/pages/helpCenter/index'
const SETTINGS = '/pages/user/settings/index'

test('friends are invited with a code, a link and a message, and the reward is that of one tier', async ({
  app,
  page,
  sandbox,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await context.route(/whatsapp/, route => route.fulfill({ body: 'WhatsApp' }))
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record })
  sandbox.when('user/invite', { refuse: 'Busy', times: 1 })
  await app.open(INVITE)
  const screen = app.screen(INVITE)
  await screen.getByRole('button', { name: 'Retry' }).click()
  await expect(screen).toContainText('3,250')
  await expect(screen.locator('[aria-current]')).toHaveText('21+ people50 points')

  await screen.getByRole('button', { name: 'Invite Code' }).click()
  await page.getByTestId('copy').click()
  await expect(app.toast).toHaveText('Invitation code copied')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('AMINA8')

  sandbox.when('link/create', { refuse: 'Too many links', times: 1 })
  for (const link of ['www.tesmira.example/en/share/invite?code=AMINA8', 'www.tesmira.example/s/']) {
    const opened = context.waitForEvent('page')
    await screen.getByRole('button', { name: 'WhatsApp' }).click()
    const whatsapp = await opened
    await whatsapp.waitForURL(/send/)
    const message = new URL(whatsapp.url()).searchParams.get('text')
    expect(message).toMatch(/^Amina Rahman Invite you to join Tesmira[^]*Invitation Code: AMINA8$/)
    expect(message).toContain(link)
    await whatsapp.close()
  }
  await screen.getByRole('button', { name: 'More' }).click()
  await expect(page.getByTestId('share').getByRole('listitem')).toHaveCount(11)
  await page.goBack()

  // WhatsApp does not open over another page
  sandbox.when('link/create', { delay: 2500 })
  const linkCreated = page.waitForResponse('**/link/create')
  await screen.getByRole('button', { name: 'WhatsApp' }).click()
  await page.goBack()
  await linkCreated
  await page.waitForTimeout(300)
  expect(context.pages()).toEqual([page])
})

test("a friend's code counts once the server takes it; a refused one stays to be mended", async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(INVITE)
  const screen = app.screen(INVITE)
  const code = screen.getByLabel('Please enter an invitation code')
  const bind = screen.getByRole('button', { name: 'Bind' })
  await expect(bind).toBeDisabled()
  await code.fill('NOBODY')
  await bind.click()
  await expect(app.toast).toHaveText('This invite code does not exist')
  await expect(code).toHaveValue('NOBODY')
  await code.fill('LIMING ')
  await bind.click()
  await expect(app.toast).toHaveText('Invite code bound successfully!')
  await expect(code).toHaveValue('')
  expect(sandbox.asked('user/invite/bind').at(-1)!.body).toEqual({ inviteCode: 'LIMING' })
  expect(sandbox.world.person(1)!.referrer).toBe(2)
  // the invitations are loaded at first, after the refusal, and after the success
  await expect.poll(() => sandbox.asked('user/invite')).toHaveLength(3)
})

test('the app says that it is up to date only when asked, and offers what is new', async ({ app, page, sandbox }) => {
  await app.open(ABOUT)
  const screen = app.screen(ABOUT)
  const check = screen.getByRole('button', { name: 'Check for Updates' })
  await expect(check).toContainText('Version: 1.6.0')
  await page.waitForLoadState('networkidle')
  expect(await app.toasts()).toEqual([])
  await check.click()
  await expect(app.toast).toHaveText('You are using the latest version')

  sandbox.when('public/version/check', { refuse: 'Busy', times: 1 })
  await check.click()
  await expect(app.toast).toHaveText('Failed to check for updates. Please try again later.')
  sandbox.when('public/version/check', {
    data: { latestVersionCode: 100700, latestVersion: '1.7.0', updateDescription: 'Faster maps' },
  })
  await check.click()
  await expect(page.getByTestId('modal')).toContainText('Faster maps')
  await page.getByTestId('modal-cancel').click()
  await expect(check).toContainText('NewVersion: 1.7.0')
})

test('on a phone, an update that must be is made or the app is left; ratings are written in its store', async ({
  app,
  page,
  sandbox,
}) => {
  const opened: string[] = []
  let left = 0
  await simulatePhone(page, 'android', {
    App: {
      getInfo: () => ({ name: 'Tesmira', id: 'com.tesmira.app', version: '1.5.0', build: '100500' }),
      exitApp: () => void left++,
    },
    AppLauncher: { openUrl: ({ url }) => ({ completed: Boolean(opened.push(url)) }) },
  })
  await app.store({ lastVersionCheck: Date.now() })
  sandbox.when('public/version/check', {
    data: {
      latestVersionCode: 100600,
      latestVersion: '1.6.0',
      officialWebsiteUrl: 'https://www.tesmira.example',
      downloadUrl: 'https://store.example',
      forceUpdate: true,
    },
  })
  await app.open(ABOUT)
  const screen = app.screen(ABOUT)
  await expect(screen).toContainText('Version: 1.5.0 (100500)')
  await expect(page.getByTestId('modal-confirm')).toBeVisible()
  await expect(page.getByTestId('modal-cancel')).toBeHidden()
  await page.getByTestId('modal-confirm').click()
  await expect.poll(() => opened).toEqual(['https://www.tesmira.example/'])
  await screen.getByRole('button', { name: 'Rate Us' }).click()
  await expect.poll(() => opened[1]).toBe('market://details?id=com.tesmira.app')
  expect(left).toBe(0)

  await screen.getByRole('button', { name: 'Check for Updates' }).click()
  await expect(page.getByTestId('modal')).toBeVisible()
  await page.goBack()
  await expect.poll(() => left).toBe(1)
})

const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function addPictures(page: Page, ...names: string[]) {
  await page.getByTestId('add-upload').click()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByRole('button', { name: /album/i }).click(),
  ])
  await chooser.setFiles(names.map(name => ({ name, mimeType: 'image/png', buffer: DOT })))
}

test('feedback goes out with the addresses of its pictures; a refusal keeps all of it', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(SETTINGS)
  await page.getByRole('button', { name: 'Feedback' }).click()
  const form = app.screen(FEEDBACK)
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Please enter a feedback subject')
  await expect(form.getByRole('alert')).toHaveCount(3)
  const subject = form.getByLabel(/Briefly describe/)
  await subject.fill('Map')
  await form.getByLabel('Please enter your email').fill('amina@')
  await form.getByLabel(/describe your issue or suggestion/).fill('The map stays grey on my phone')
  await expect(form.getByRole('alert')).toHaveText([
    'Subject requires at least 4 characters',
    'Please enter a valid email',
  ])
  await subject.fill('Grey map')
  await form.getByLabel('Please enter your email').fill('amina@tesmira.example')

  await addPictures(page, 'a.png', 'b.png', 'c.png')
  await expect(page.getByTestId('add-upload')).toBeHidden()
  await expect(form.locator('[data-state=sent]')).toHaveCount(3)
  await form.getByTestId('remove-upload').first().click()
  sandbox.when('user/feedback', { refuse: 'Come back later', times: 1 })
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Come back later')
  sandbox.when('user/feedback', { gateway: true, times: 1 })
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Connection timeout, please try again')
  await expect(subject).toHaveValue('Grey map')
  await form.getByTestId('submit').click()
  await expect(page.getByTestId('modal')).toContainText('Thank you for your feedback!')
  expect(sandbox.asked('user/feedback').at(-1)!.body).toEqual({
    title: 'Grey map',
    content: 'The map stays grey on my phone',
    contact: 'amina@tesmira.example',
    images: ['/pictures/sent/1', '/pictures/sent/2'],
  })
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(SETTINGS)).toBeVisible()
  await expect(form).toBeHidden()

  // no dialog interrupts somebody who has gone on
  await page.getByRole('button', { name: 'Feedback' }).click()
  await subject.fill('Grey map')
  await form.getByLabel(/describe your issue or suggestion/).fill('It is still grey on my phone')
  await form.getByLabel('Please enter your email').fill('amina@tesmira.example')
  sandbox.when('user/feedback', { delay: 2500 })
  await form.getByTestId('submit').click()
  await page.goBack()
  await expect(app.toast).toHaveText('Submission Successful')
  await expect(page.getByTestId('modal')).toHaveCount(0)
})

test('who cannot sign in finds answers, a person to ask, and a way to write', async ({ app, page, sandbox }) => {
  await app.open(HELP)
  const help = app.screen(HELP)
  const question = help.getByRole('button', { name: 'How to reset password?' })
  await question.click()
  await help.getByRole('button', { name: 'Not Helpful' }).click()
  await expect(app.toast).toHaveText('Thanks for your feedback!')
  await expect(help.getByRole('button', { name: 'Not Helpful' })).toHaveAttribute('aria-pressed', 'true')
  await help.getByRole('button', { name: 'See All' }).click()
  await expect(help.getByRole('button', { name: 'How to get technical support?' })).toBeVisible()

  await help.getByRole('searchbox').fill('PAYPAL')
  await expect(help.getByRole('status')).toHaveText('Search Results (1)')
  await expect(help.locator('mark')).toHaveText('PayPal')
  await help.getByRole('searchbox').fill('(')
  await help.getByRole('button', { name: 'Contact Support' }).click()
  await expect(app.screen('/pages/users/kefu/index')).toBeVisible()
  await page.goBack()
  await help.getByRole('button', { name: 'Clear' }).click()

  await help.getByRole('button', { name: 'Feedback & Suggestions' }).click()
  const form = app.screen(FEEDBACK)
  await form.getByLabel(/Briefly describe/).fill('No code arrives')
  await expect(form.getByText('Relevant Screenshots')).toBeHidden()
  await form.getByLabel('Please enter your email').fill('amina@tesmira.example')
  await form.getByLabel(/describe your issue or suggestion/).fill('I wait for the code since this morning')
  await form.getByTestId('submit').click()
  await page.getByTestId('modal-confirm').click()
  await expect(help).toBeVisible()
  expect(sandbox.asked('user/feedback')[0]!.body.images).toEqual([])
})

test('who is signed in reaches the support in a chat', async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(HELP)
  await app.screen(HELP).getByRole('button', { name: 'Contact Customer Service' }).click()
  await expect(app.screen('/pages/message/chat')).toBeVisible()
})
