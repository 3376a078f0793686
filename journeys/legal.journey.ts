import { expect, test } from './app'

const AGREEMENT = '/pages/common/agreement'

test('an agreement is read and signed once, and nothing in its text runs', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.when('agreement', {
    data: {
      title: 'Supplier terms',
      version: '3',
      publishTime: '2026-05-04',
      content:
        '<map><area href="https://www.tesmira.example/map" alt="Map"></map><p>Fair trade<script>window.ran = 1</script><img src="x" onerror="window.ran = 1"></p><a href="javascript:window.ran=1">more</a> <a href="">nowhere</a>' +
        `<a href="/pages/webview/index?url=${encodeURIComponent(`${sandbox.url}/static/logo.svg`)}&title=Tesmira%20Sign%20In">account</a>`,
    },
  })
  await app.open(`${AGREEMENT}?type=supplierCert&appVersion=%20`)
  await expect(page.getByText('Fair trade')).toBeVisible()
  await expect(page.getByText('Published 2026-05-04')).toBeVisible()
  await page.getByText('more', { exact: true }).click()
  await page.evaluate(() => Object.assign(window, { isSameStart: true }))
  await page.getByText('nowhere').click()
  // part of a picture leads where a link does: out of the app, which stays as it is
  const outside = page.waitForEvent('popup')
  await page.locator('area').dispatchEvent('click')
  await (await outside).close()
  await expect(page.getByText('Fair trade')).toBeVisible()
  expect(await page.evaluate(() => ['ran' in window, 'isSameStart' in window])).toEqual([false, true])
  // a page that the text links to cannot pretend to be one of the app
  await page.getByText('account', { exact: true }).click()
  await expect(app.screen('/pages/webview/index').getByRole('heading')).toHaveText('127.0.0.1')
  await page.goBack()
  expect(sandbox.asked('agreement')[0]?.query).toEqual({ type: 'supplierCert', lang: 'en', appVersion: '1.6.0' })

  sandbox.when('agreement/sign', { refuse: 'Not now', times: 1 })
  const sign = page.getByRole('button', { name: 'Sign Agreement' })
  await sign.click()
  await expect(app.toast).toHaveText('Sign failed')
  sandbox.when('agreement/sign', { delay: 100 })
  await sign.dblclick()
  await expect(page.getByTestId('signed-day')).toHaveText(/^\d{4}-\d\d-\d\d$/)
  expect(sandbox.asked('agreement/sign')).toHaveLength(2)
  expect(sandbox.asked('agreement/sign')[1]?.body).toMatchObject({
    userId: 1,
    type: 'supplierCert',
    lang: 'en',
    signature: '',
  })
})

test('a text that does not come is asked for four times, with a word each time; a missing sign-in is not', async ({
  app,
  page,
  sandbox,
}) => {
  await page.clock.install()
  sandbox.when('public/agreement', { refuse: 'Busy' })
  await app.open(`${AGREEMENT}?type=privacyPolicy`)
  for (const count of [1, 2, 3]) {
    await expect(app.toast).toHaveText(`Retrying (${count}/3)`)
    await page.clock.runFor(2000)
  }
  await expect(page.getByText('Failed to Load')).toBeVisible()
  expect(sandbox.asked('public/agreement')).toHaveLength(4)

  sandbox.calm('public/agreement')
  await page.getByTestId('retry').click()
  await expect(page.getByText('What we collect')).toBeVisible()
  expect(sandbox.asked('public/agreement')).toHaveLength(5)
  await expect(page.getByRole('button', { name: 'Sign Agreement' })).toHaveCount(0)

  await app.open(`${AGREEMENT}?type=buyerCert`)
  await page.clock.runFor(10_000)
  await expect(app.screen('/pages/users/login/index')).toBeVisible()
  await page.getByTestId('back').last().click()
  await page.clock.runFor(10_000)
  await expect(page.getByText('Failed to Load')).toBeVisible()
  await expect(app.screen(AGREEMENT)).toBeVisible()
})

test('without a network, an agreement is not asked for again', async ({ app, page, sandbox }) => {
  sandbox.when('public/agreement', { refuse: 'Busy' })
  await app.open(`${AGREEMENT}?type=privacyPolicy`)
  await expect(app.toast).toHaveText('Retrying (1/3)')
  await page.context().setOffline(true)
  await expect(page.getByText('Failed to Load')).toBeVisible()
  expect(await app.toasts()).toEqual(['Retrying (1/3)'])
})

test('nobody can agree to a text that is not there', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await page.addInitScript(() => {
    const later = setTimeout
    window.setTimeout = ((run: () => void, delay = 0) => later(run, delay / 20)) as typeof setTimeout
  })
  sandbox.when('agreement', { data: { title: 'Supplier terms', content: ' ' } })
  sandbox.when('public/privacy-policy', { data: '' })
  for (const address of [`${AGREEMENT}?type=supplierCert`, '/pages/users/privacy/index']) {
    await app.open(address)
    await expect(page.getByTestId('failed')).toBeVisible()
    await expect(page.getByRole('button', { name: /agree/i })).toHaveCount(0)
  }
})

test('terms that do not come say why, and can be asked for again', async ({ app, page, sandbox }) => {
  sandbox.when('public/terms-use', { refuse: 'The terms are being revised', times: 1 })
  await app.open('/pages/users/terms_use/index')
  await expect(page.getByTestId('failed')).toContainText('The terms are being revised')
  await page.getByTestId('retry').click()
  await expect(page.getByText('What Tesmira offers')).toBeVisible()
  expect(sandbox.asked('public/terms-use').map(({ query }) => query)).toEqual([
    { version: '1.0.0' },
    { version: '1.0.0' },
  ])
})

test('the privacy policy is agreed to after ticking the box', async ({ app, page }) => {
  await app.open('/pages/users/privacy/index')
  const agree = page.getByRole('button', { name: 'Agree' })
  await expect(agree).toBeDisabled()
  await page.getByRole('checkbox').click()
  await agree.click()
  await expect(app.toast).toHaveText('Privacy policy accepted')
  await expect(app.screen('/pages/index/index')).toBeVisible()
  expect(await app.stored('isPrivacyPolicyAgreed')).toBe(true)
})

test('a web page that a link opened shows under its site’s name; what is no web address never gets into a frame', async ({
  app,
  page,
  sandbox,
}) => {
  const VIEWER = '/pages/webview/index'
  await app.follow(`${VIEWER}?url=${encodeURIComponent(`${sandbox.url}/static/logo.svg`)}&title=Tesmira%20Sign%20In`)
  await expect(page.getByRole('heading', { name: '127.0.0.1' })).toBeVisible()
  await expect(page.frameLocator('iframe').locator('svg')).toBeVisible()

  // a server that refuses the short question, as Android's network code reports it
  await page.route('**/static/logo.svg?plain', route =>
    route.request().method() === 'HEAD' ? route.abort() : route.continue(),
  )
  const askedAgain = page.waitForResponse(
    reply => reply.url().endsWith('?plain') && reply.request().resourceType() === 'fetch',
  )
  await app.open(`${VIEWER}?url=${encodeURIComponent(`${sandbox.url}/static/logo.svg?plain`)}`)
  await askedAgain
  await expect(page.frameLocator('iframe').locator('svg')).toBeVisible()

  for (const address of ['javascript:alert(1)', 'http://127.0.0.1:1/']) {
    await app.open(`/pages/users/web_page/index?webUel=${encodeURIComponent(address)}`)
    await expect(page.getByText('Tap to retry')).toBeVisible()
    await expect(page.locator('iframe')).toHaveCount(0)
  }
  await page.getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})
