import { expect, leaveAndReturn, test, type App } from './app'

const SIGN_IN = '/pages/users/user_sgin/index'
const HISTORY = '/pages/users/user_sgin_list/index'
const POINTS = '/pages/users/user_integral/index'

async function open(
  app: App,
  path: typeof SIGN_IN | typeof POINTS = SIGN_IN,
  user: { uid: number } = app.sandbox.world.person(1)!.record,
) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1, USER_INFO: user })
  await app.open(path)
  return app.screen(path)
}

test('a day counts once however often it is tapped, and every screen knows the new points', async ({
  app,
  page,
  sandbox,
}) => {
  const points = await open(app, POINTS)
  await points.getByRole('tab', { name: 'Improve' }).click()
  await points.getByText('Sign in daily').click()
  const screen = app.screen(SIGN_IN)
  const button = screen.getByTestId('sign-in')
  await expect(button).toHaveText(/Sign In Now\s*\+20/)
  await expect(screen.getByTestId('total')).toHaveText(/0\s*0\s*2\s*4/)
  sandbox.when('user/sign/integral', { delay: 300 })
  await button.evaluate((element: HTMLElement) => Array.from({ length: 10 }, () => element.click()))
  await expect(screen.getByTestId('gained')).toContainText('Gained 20 points')
  await expect(screen.getByTestId('gained')).toBeHidden()
  await expect(button).toBeDisabled()
  await expect(screen.getByTestId('points')).toHaveText('1300')
  await expect(screen.getByTestId('total')).toHaveText(/0\s*0\s*2\s*5/)
  await expect(screen.locator('[aria-current]')).toContainText('D4')
  await expect(screen.getByTestId('latest').first()).toContainText('Signed In Today')
  expect(sandbox.asked('user/sign/integral')).toHaveLength(1)

  await page.goBack()
  await expect(points).toContainText('1,300')
  await points.getByRole('tab', { name: 'Details' }).click()
  await expect(points.getByTestId('record').first()).toContainText('Daily sign-in, day 4')
})

test('whoever signs in before their streak is known gets the right points', async ({ app, sandbox }) => {
  sandbox.when('user/sign/user', { refuse: 'Counting your days', times: 1 })
  const screen = await open(app)
  await expect(screen.getByRole('alert')).toContainText('Counting your days')
  await screen.getByTestId('sign-in').click()
  await expect(screen.getByTestId('points')).toHaveText('1300')
  await expect(screen.getByTestId('total')).toHaveText(/0\s*0\s*2\s*5/)
  expect(await app.stored('USER_INFO')).toMatchObject({ integral: 1300 })
})

test('after the last day a new cycle begins', async ({ app, sandbox }) => {
  sandbox.world.signIns[0]!.day = 7
  sandbox.when('user/sign/config', { refuse: 'Looking for the rules', times: 1 })
  // the app does not know the user's points yet
  const screen = await open(app, SIGN_IN, { uid: 1 })
  await screen.getByTestId('retry-summary').click()
  await expect(screen.getByTestId('sign-in')).toContainText('+5')
  // the list still ends with the day before
  sandbox.when('user/sign/list', { refuse: 'Busy', times: 1 })
  await screen.getByTestId('sign-in').click()
  await expect(screen.getByTestId('gained')).toContainText('Gained 5 points')
  await expect(screen.getByTestId('points')).toHaveText('1285')
  await expect(screen.locator('[aria-current]')).toContainText('D1')
  await expect(screen.getByText('Signed In Today')).toHaveCount(0)
})

test('a refusal is said and can be tried again; a sign-in whose answer was lost has counted once', async ({
  app,
  page,
  sandbox,
}) => {
  const screen = await open(app)
  const button = screen.getByTestId('sign-in')
  sandbox.when('user/sign/integral', { refuse: 'Come back in a minute', times: 1 })
  await button.click()
  await expect(app.toast).toHaveText('Come back in a minute')
  await expect(button).toBeEnabled()
  sandbox.when('user/sign/integral', { lose: true, times: 1 })
  sandbox.when('user/sign/list', { delay: 1000, times: 1 })
  const isSearched = page.waitForRequest('**/user/sign/list?page=1&limit=1')
  await button.click()
  await isSearched
  await leaveAndReturn(page)
  await expect(screen.getByTestId('gained')).toBeVisible()
  await expect(button).toHaveText('Signed In')
  await expect(screen.getByTestId('total')).toHaveText(/0\s*0\s*2\s*5/)
  await expect(screen.getByTestId('points')).toHaveText('1300')
  await expect(screen.getByTestId('latest').first()).toContainText(/day 4.*Signed In Today/s)
  expect(sandbox.world.person(1)!.record.integral).toBe(1300)
})

test('the points are shown although the profile does not load', async ({ app, sandbox }) => {
  sandbox.when('user', { refuse: 'Busy' })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(SIGN_IN)
  const screen = app.screen(SIGN_IN)
  await expect(screen.getByTestId('points')).toHaveText('1280')
  await screen.getByTestId('sign-in').click()
  await expect(screen.getByTestId('points')).toHaveText('1300')
})

test('the history goes on month by month', async ({ app }) => {
  const screen = await open(app)
  await screen.getByText('Click to load more').click()
  const history = app.screen(HISTORY)
  await expect(history.getByTestId('record').first()).toContainText('+15')
  await expect(async () => {
    await history.locator('.scroller').evaluate(view => view.scrollTo(0, view.scrollHeight))
    await expect(history).toContainText('No more', { timeout: 300 })
  }).toPass()
  // the oldest day is on the second page
  await expect(history.getByTestId('record').last()).toContainText('day 1')
})
