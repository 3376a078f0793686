import { expect, test, type App } from './app'

const WALLET = '/pages/users/user_money/index'
const BILLS = '/pages/users/user_bill/index'

const signedIn = ({ sandbox }: App) => ({
  LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
  UID: 1,
  USER_INFO: sandbox.world.person(1)!.record,
})

test('the wallet tells its balance in its own currency and leads to the bills', async ({ app, sandbox }) => {
  sandbox.when('wallet/balance', { refuse: 'Counting', times: 1 })
  await app.store({ ...signedIn(app), locale: 'zh-CN' })
  await app.open(WALLET)
  const wallet = app.screen(WALLET)
  await expect(wallet.getByRole('alert')).toContainText('Counting')
  await wallet.getByTestId('retry-head').click()
  await expect(wallet.getByTestId('balance')).toHaveText('$56.50')
  await expect(wallet.getByTestId('spent')).toContainText('$267.00')
  // bills that name no currency are in that of the wallet
  sandbox.when('wallet/bills', {
    change: data => JSON.parse(JSON.stringify(data).replaceAll('"currency"', '"unread"')),
  })
  await wallet.getByRole('button', { name: '充值记录' }).click()
  const bills = app.screen(BILLS)
  await expect(bills.getByRole('tab', { name: '收入' })).toHaveAttribute('aria-selected', 'true')
  await expect(bills.getByTestId('record').first()).toContainText('+$50.00')
})

test('without recharging, the wallet has no entry for it', async ({ app, sandbox }) => {
  sandbox.world.person(1)!.record.rechargeSwitch = false
  await app.store(signedIn(app))
  await app.open(WALLET)
  await expect(app.screen(WALLET).getByRole('navigation').getByRole('button')).toHaveText([
    'Bill Records',
    'Expenditure Records',
    'Integral Center',
  ])
})

test('a month that the next page goes on with stays one, and the newest choice wins', async ({ app, sandbox }) => {
  sandbox.world.ledger
    .filter(({ holding }) => holding === 'nowMoney')
    .forEach((entry, index) => (entry.at = Date.parse('2026-11-28T12:00') - index * 86_400_000))
  await app.store(signedIn(app))
  await app.open(`${BILLS}?type=all`)
  const screen = app.screen(BILLS)
  await expect(async () => {
    await screen.locator('.scroller').evaluate(view => view.scrollTo(0, view.scrollHeight))
    await expect(screen).toContainText('No more Content', { timeout: 300 })
  }).toPass()
  expect(sandbox.asked('wallet/bills').map(({ query }) => query.page)).toEqual(['1', '2', '3'])
  await screen.locator('.scroller').evaluate(view => view.scrollTo(0, 0))
  await expect(screen.getByTestId('group')).toHaveText(['2026-11'])

  sandbox.when('wallet/bills', { delay: 600, times: 1 })
  await screen.getByRole('tab', { name: 'Expenditure' }).click()
  await screen.getByRole('tab', { name: 'Income' }).click()
  await expect(screen.getByTestId('record').first()).toContainText('+$50.00')
  // the late answer to the first choice
  await app.page.waitForTimeout(700)
  await expect(screen.getByTestId('record').filter({ hasText: '-$' })).toHaveCount(0)
})
