import { expect, scrollTo, waitUntilStill, test, type App } from './app'

const TRADE = '/pages/trades/index'
const SQUARE = '/pages/square/index'
const REQUEST = '/pages/tradeLeads/buyer/purchaseDetail/index'
const PRODUCT = '/pages/tradeLeads/supplier/productDetail/index'

async function open(app: App, path: string, tab: string) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(path)
  const screen = app.screen(path)
  await screen.getByRole('tab', { name: tab }).click()
  return screen
}

test('whoever compares requests keeps their place, and finds there what has changed meanwhile', async ({
  app,
  page,
  sandbox,
}) => {
  const screen = await open(app, TRADE, 'Buy Leads')
  const leads = screen.getByTestId('lead')
  await expect(leads.first()).toContainText('Al Noor Foods Trading')
  await expect(leads.first().getByRole('heading')).toHaveText('Purchase 24 Tons Extra-long basmati rice')
  const questions = () => sandbox.asked('trade-leads/list').map(({ query }) => query.page)
  expect(sandbox.asked('trade-leads/list')[0]!.query).toEqual({ type: 'DEMAND', page: '1', limit: '10', status: '1' })

  const far = leads.filter({ hasText: 'Gift boxes for dates' })
  await scrollTo(far, leads)
  await waitUntilStill(far.getByRole('button', { name: 'View Details' }))
  const place = (await far.boundingBox())!.y
  // a click of Playwright's may scroll once more
  await far.getByRole('button', { name: 'View Details' }).dispatchEvent('click')
  await app.screen(REQUEST).getByRole('button', { name: 'Save Inquiry' }).click()
  await expect(app.toast).toHaveText('Inquiry has been saved')
  const before = questions().length
  // a certification was withdrawn
  sandbox.when('trade-leads/list', {
    change: data => ({ list: (data as { list: object[] }).list.map(lead => ({ ...lead, certLevel: 'NONE' })) }),
  })
  await page.goBack()
  await expect(far).toBeInViewport()
  // the first page, and the one that is on view
  await expect.poll(() => questions().slice(before)).toEqual(['1', '2'])
  await expect(far).toContainText('Inquiry Saved')
  expect((await far.boundingBox())!.y).toBe(place)
  const near = leads.filter({ hasText: 'Coffee pouches with a valve' })
  await scrollTo(near, leads, false)
  await expect(near).toContainText('Verify Now')

  // a tap on the title starts anew, also on the one that is chosen
  await screen.getByRole('tab', { name: 'Buy Leads' }).click()
  await expect(leads.first()).toBeInViewport()
  await expect(leads.first()).toContainText('Al Noor Foods Trading')
})

test('a request is kept once the server agrees, and two taps send one call', async ({ app, sandbox }) => {
  const screen = await open(app, TRADE, 'Buy Leads')
  const lead = screen.getByTestId('lead').nth(1)
  const star = lead.getByRole('button', { name: /Inquiry/ })
  const sent = (path: string) => sandbox.asked(path).map(({ body }) => body)

  sandbox.when('user/action', { refuse: 'You can keep 500 requests', times: 1 })
  await star.click()
  await expect(app.toast).toHaveText('You can keep 500 requests')
  await expect(star).toHaveText('Save Inquiry')
  sandbox.when('user/action', { delay: 400, times: 1 })
  await star.dblclick()
  await expect(star).toHaveText('Save Inquiry')
  await expect(app.toast).toHaveText('Inquiry has been saved')
  await expect(star).toHaveText('Inquiry Saved')
  await star.click()
  await expect(app.toast).toHaveText('Inquiry has been removed from saved list')
  await expect(star).toHaveText('Save Inquiry')
  const mark = { actionType: 'FAVORITE', targetType: 'PURCHASE_ORDER', targetId: 5002 }
  expect([sent('user/action'), sent('user/action/cancel')]).toEqual([[mark, mark], [mark]])
})

test('products name their price in its own currency; the picture leads on, and "＋" to what one can publish', async ({
  app,
  page,
  sandbox,
}) => {
  const screen = await open(app, TRADE, 'Sell Offers')
  const offer = (name: string) => screen.getByTestId('offer').filter({ hasText: name })
  await expect(offer('Raw acacia honey')).toContainText('USD$ 4.2 - 5')
  await expect(offer('Raw acacia honey')).toContainText('Minimum Order 240 Pieces')
  await expect(offer('Rose soap')).toContainText('EUR€ 1.85')
  await expect(offer('Shipping cartons')).toContainText('Negotiable')
  await offer('Raw acacia honey').getByText('240 Pieces').click()
  await expect(screen).toBeVisible()
  await offer('Raw acacia honey').getByRole('button').click()
  await expect(app.screen(PRODUCT)).toBeVisible()
  await page.goBack()

  await screen.getByRole('button', { name: 'What would you like to post?' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Post Product' }).click()
  await expect(app.screen('/pages/tradeLeads/supplier/publish/index')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('dialog')).toBeHidden()

  // all sixty, two by two, without one twice
  for (let last = ''; ;) {
    await screen.getByTestId('offer').last().scrollIntoViewIfNeeded()
    if (await screen.getByText('No more products').isVisible()) break
    const now = await screen.getByTestId('offer').last().innerText()
    if (now === last) await page.waitForTimeout(50)
    last = now
  }
  // nobody says how many there are: a page that is full may have another behind it
  expect(sandbox.asked('trade/product/list').map(({ query }) => query.page)).toEqual([
    '1',
    '1',
    '1',
    '2',
    '3',
    '4',
    '5',
    '6',
    '7',
  ])
})

const ODD = {
  certification: [null, ' HALAL ', 'Halal', 'Non-halal', ''],
  patent: 'design',
  companyName: 'Salt & Pepper 100%',
  destinationCountry: 'XQ',
  certLevel: 'GOLD',
  productName: 'Salt & pepper, 100% pure',
  name: 'Salt & pepper, 100% pure',
  publishTime: 'soon',
  currencyCode: 'AED',
  currencySymbol: 'د.إ',
  minPrice: 12,
  unit: 'crate',
}

test('odd records stand among the others, and nothing reads as missing', async ({ app, sandbox }) => {
  const rows = [1e21, '0', 'some', null, '12'].map((amount, index) => ({
    ...(index < 4 && ODD),
    id: index + 1,
    quantity: amount,
    minOrder: amount,
    priceType: ['SINGLE', 'RANGE', 'STEPS', null][index],
  }))
  sandbox.when('trade-leads/list', { data: { list: rows } })
  sandbox.when('trade/product/list', { data: { list: rows } })
  const screen = await open(app, TRADE, 'Buy Leads')
  const leads = screen.getByTestId('lead')
  await expect(leads).toHaveCount(5)
  await expect(leads.first()).toContainText('Purchase 1e+21 crate Salt & pepper, 100% pure')
  await expect(leads.first().getByText('Halal Certification')).toHaveCount(1)
  await expect(leads.first().getByText('Non-halal')).toBeVisible()
  await expect(leads.nth(1)).not.toContainText('Purchase')
  const words = await leads.allInnerTexts()
  await screen.getByRole('tab', { name: 'Sell Offers' }).click()
  const offers = screen.getByTestId('offer')
  await expect(offers).toHaveCount(5)
  // of a price of another kind, the lowest would promise too much here
  await expect(offers.filter({ hasText: 'AEDد.إ 12' })).toHaveCount(2)
  expect([...words, ...(await offers.allInnerTexts())].join('\n')).not.toMatch(/undefined|null|NaN|\[object/)
})

test('a market that does not answer says so and is asked again; an empty one invites', async ({ app, sandbox }) => {
  sandbox.when('trade-leads/list', { refuse: 'The market is closed for an hour', times: 1 })
  const screen = await open(app, TRADE, 'Buy Leads')
  await expect(screen.getByRole('alert')).toContainText('The market is closed for an hour')
  sandbox.when('trade-leads/list', { data: null, times: 1 })
  await screen.getByRole('button', { name: 'Retry' }).click()
  await expect(screen.getByText('No purchase requests yet')).toBeVisible()
  await screen.getByRole('button', { name: 'Refresh' }).click()
  await expect(screen.getByTestId('lead').first()).toBeVisible()
})

test('signed out, the market asks once, then invites, with the tabs still there', async ({ app, page, sandbox }) => {
  await app.open()
  const tab = (path: string) => page.locator(`[data-tab="${path}"]:visible`)
  await tab(TRADE).click()
  await app.screen('/pages/users/login/index').getByTestId('back').click()
  await expect(tab(TRADE)).toHaveAttribute('aria-current', 'page')
  await tab('/pages/index/index').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  await tab(TRADE).click()
  await expect(app.screen(TRADE).getByTestId('empty')).toBeVisible()
  await expect(tab(TRADE)).toBeVisible()
  expect(sandbox.calls.filter(({ path }) => path.startsWith('trade'))).toEqual([])
})

test('the square page has the same market in short, and can be left', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open('/pages/user/index')
  await app.screen('/pages/user/index').getByRole('button', { name: 'Trade', exact: true }).click()
  const screen = app.screen(SQUARE)
  await screen.getByRole('tab', { name: 'Buy Leads' }).click()
  const lead = screen.getByTestId('lead').first()
  await expect(lead).toContainText('Extra-long basmati rice')
  await expect(lead).not.toContainText('Steamed')
  sandbox.when('trade/product/list', { data: { list: [{ id: 1, name: 'Cups', priceType: 'STEPS', minPrice: 0.06 }] } })
  await screen.getByRole('tab', { name: 'Sell Offers' }).click()
  await expect(screen.getByTestId('offer').first()).toContainText('0.06')
  await screen.getByRole('button', { name: 'What would you like to post?' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Apply as Talent' }).click()
  await expect(app.screen('/pages/square/kols/kol_add/index')).toBeVisible()
  await page.goBack()
  await screen.getByTestId('back').click()
  await expect(app.screen('/pages/user/index')).toBeVisible()
})
