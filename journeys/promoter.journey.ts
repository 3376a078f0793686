import { expect, test, type App } from './app'

const CENTRE = '/pages/users/user_spread_user/index'
const RECORDS = '/pages/users/user_spread_money/index'
const CARD = '/pages/users/user_spread_code/index'
const PEOPLE = '/pages/users/promoter-list/index'
const ORDERS = '/pages/users/promoter-order/index'
const RANKING = '/pages/users/promoter_rank/index'
const COMMISSIONS = '/pages/users/commission_rank/index'

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record })
})

const readToTheEnd = (app: App, path: typeof RECORDS | typeof ORDERS) =>
  expect(async () => {
    await app
      .screen(path)
      .locator('.scroller')
      .evaluate(view => view.scrollTo(0, view.scrollHeight))
    await expect(app.screen(path)).toContainText('No more', { timeout: 300 })
  }).toPass()

test('a promoter sees what they hold, and every commission although a page has few months', async ({
  app,
  page,
  sandbox,
}) => {
  const { ledger } = sandbox.world
  for (const old of ledger.filter(({ holding }) => holding === 'brokeragePrice').slice(25))
    ledger.splice(ledger.indexOf(old), 1)
  sandbox.when('promoter/summary', { refuse: 'Adding up', times: 1 })
  await app.open(CENTRE)
  const centre = app.screen(CENTRE)
  await centre.getByTestId('retry-head').click()
  await expect(centre.getByTestId('commission')).toHaveText('$90.12')
  await centre.getByRole('button', { name: 'Withdrawal Record' }).click()
  const records = app.screen(RECORDS)
  await expect(records.getByTestId('amount')).toHaveText('$300.00')
  await expect(records.getByTestId('record').first()).toContainText(/Under Review.*-\$100\.00/s)
  await expect(records.getByTestId('record').nth(1)).toContainText(/Withdrawn.*\+\$100\.00/s)
  await page.goBack()

  await centre.getByRole('button', { name: 'Commission Details' }).click()
  await readToTheEnd(app, RECORDS)
  // rows in pages of ten, and the empty page that ends them
  expect(sandbox.asked('promoter/commissions').map(({ query }) => query.page)).toEqual(['1', '2', '3', '4'])
})

test('a total that a link brings is in the currency of its records; records opened before the sums are known show none', async ({
  app,
  sandbox,
}) => {
  sandbox.world.book(1, 'brokeragePrice', -20, 'Withdrawal')
  await app.open(`${RECORDS}?type=2&commissionCount=90.12`)
  await expect(app.screen(RECORDS).getByTestId('amount')).toHaveText('$90.12')
  await expect(app.screen(RECORDS).getByTestId('record').first()).toContainText('-$20.00')
  sandbox.when('promoter/summary', { delay: 3000 })
  await app.open(CENTRE)
  await app.screen(CENTRE).getByRole('button', { name: 'Commission Details' }).click()
  await expect(app.screen(RECORDS).getByTestId('record').first()).toBeVisible()
  await expect(app.screen(RECORDS).getByTestId('amount')).toHaveCount(0)
})

test('records of no known kind lead back', async ({ app, sandbox }) => {
  await app.open(`${RECORDS}?type=3`)
  await expect(app.toast).toHaveText('Parameter Error')
  await expect(app.screen('/pages/index/index')).toBeVisible()
  expect(sandbox.asked('promoter/commissions')).toEqual([])
})

test('the people brought are searched and sorted by level; the newest question wins', async ({ app, sandbox }) => {
  await app.open(PEOPLE)
  const screen = app.screen(PEOPLE)
  const rows = screen.getByTestId('record')
  await expect(screen.getByTestId('count')).toHaveText('60 people')
  await expect(screen.getByRole('tab')).toHaveText(['Level One (24)', 'Level Two (36)'])
  const byAmount = screen.getByRole('button', { name: 'Amount Sort' })
  for (const [way, first] of [
    ['desc', '$284.30'],
    ['asc', '$0.00'],
  ] as const) {
    await byAmount.click()
    await expect(byAmount).toHaveAttribute('data-way', way)
    await expect(rows.first()).toContainText(first)
  }
  await byAmount.click()
  await expect(byAmount).not.toHaveAttribute('data-way')
  expect(sandbox.asked('promoter/people').at(-1)!.query).toMatchObject({ sortKey: 'numberCount', page: '1' })

  sandbox.when('promoter/people', { delay: 600, times: 1 })
  await byAmount.click()
  await screen.getByRole('searchbox').fill('omar')
  await screen.getByRole('searchbox').press('Enter')
  await expect(rows).toHaveCount(1)
  await app.page.waitForTimeout(700)
  await expect(rows).toHaveText(/Omar Haddad/)

  sandbox.when('promoter/people', { refuse: 'Too many questions', times: 1 })
  await screen.getByRole('tab', { name: 'Level Two' }).click()
  await screen.getByTestId('retry').click()
  await expect(screen.getByRole('searchbox')).toHaveValue('')
  await expect(rows.first()).toBeVisible()
  expect(sandbox.asked('promoter/people').at(-1)!.query).toMatchObject({ grade: '1', keyword: '' })
  await screen.getByRole('searchbox').fill('nobody of this name')
  await screen.getByRole('button', { name: 'Search' }).click()
  await expect(screen).toContainText('No promotion people available~')
})

test('orders of a month stand together over pages', async ({ app, sandbox }) => {
  const { orders } = sandbox.world.promotion
  orders.splice(24)
  orders.forEach(
    (order, index) => (order.at = Date.parse(index < 23 ? '2026-11-28T12:00' : '2026-10-02T12:00') - index * 3_600_000),
  )
  sandbox.when('promoter/orders', { refuse: 'Counting', times: 1 })
  await app.open(ORDERS)
  const screen = app.screen(ORDERS)
  await expect(screen).toContainText('Counting')
  await expect(screen.getByTestId('count')).toHaveCount(0)
  await screen.getByTestId('retry').click()
  await expect(screen.getByTestId('count')).toHaveText('24 orders')
  await readToTheEnd(app, ORDERS)
  await expect(screen.getByTestId('group')).toHaveText(/2026-10.*1 order$/)
  await screen.locator('.scroller').evaluate(view => view.scrollTo(0, 0))
  await expect(screen.getByTestId('group')).toHaveText(/2026-11.*23 orders/)
  await expect(screen.getByTestId('record').first()).toContainText(/Order ID: TS\d+.*Commission: \$\d/s)
})

test('the ranking goes on beneath its podium, and a period tapped during a load is the one that shows', async ({
  app,
  sandbox,
}) => {
  await app.open(RANKING)
  const screen = app.screen(RANKING)
  const ranked = screen.getByTestId('ranked')
  await expect(screen.getByTestId('podium')).toHaveText([/2.*Abdul Karim/, /1.*Halima Yusuf/, /3.*马美玲/])
  await expect(ranked.first()).toContainText(/^4/)
  await screen.locator('.scroller').evaluate(view => view.scrollTo(0, view.scrollHeight))
  await expect(ranked.filter({ hasText: /^11/ })).toBeVisible()

  sandbox.when('promoter/rank', { delay: 600, times: 1 })
  await screen.getByRole('tab', { name: 'Monthly' }).click()
  await screen.getByRole('tab', { name: 'Weekly' }).click()
  await expect(screen.getByTestId('podium').nth(1)).toContainText('5 people')
  await app.page.waitForTimeout(700)
  await expect(screen.getByTestId('podium').nth(1)).toContainText('5 people')

  sandbox.when('promoter/rank', { change: data => (data as unknown[]).slice(0, 2) })
  await screen.getByRole('tab', { name: 'Monthly' }).click()
  await expect(screen.getByTestId('podium')).toHaveText([/^2/, /^1/, ''])
  await expect(ranked).toHaveCount(0)
  await expect(screen).not.toContainText('Nothing here yet')
})

test('promoters find their own place by commission, or none', async ({ app, sandbox }) => {
  await app.open(COMMISSIONS)
  const screen = app.screen(COMMISSIONS)
  await expect(screen.getByTestId('own')).toHaveText('Your current rank is 1')
  await expect(screen.getByTestId('ranked').nth(3)).toContainText(/^4.*\$19\.20/)
  sandbox.when('promoter/commission/place', { data: 0 })
  sandbox.when('promoter/commission/rank', { data: [] })
  await screen.getByRole('tab', { name: 'Monthly' }).click()
  await expect(screen.getByTestId('own')).toHaveText('You currently have no rank')
  await expect(screen).toContainText('No ranking available~')
})

test('the invitation is drawn as a poster that can be kept', async ({ app, page, sandbox }) => {
  sandbox.when('user/invite', { refuse: 'Not now', times: 1 })
  // a poster does without the picture of the day
  sandbox.when('user/spread/banner', { refuse: 'Nothing today', times: 1 })
  await app.open(CARD)
  const screen = app.screen(CARD)
  await screen.getByTestId('retry').click()
  await expect(screen.getByRole('img', { name: 'Join me on Tesmira' })).toBeVisible()
  const [kept] = await Promise.all([page.waitForEvent('download'), screen.getByTestId('save-poster').click()])
  expect(kept.suggestedFilename()).toBe('tesmira-poster.jpg')
  await expect(app.toast).toBeVisible()
})
