import type { Locator } from '@playwright/test'
import { expect, test, type App } from './app'

const POINTS = '/pages/users/user_integral/index'
const HOME = '/pages/index/index'
const SURVEY = '/pages/survey/index'

const signedIn = ({ sandbox }: App, uid = 1) => ({
  LOGIN_STATUS_TOKEN: sandbox.world.signIn(uid),
  UID: uid,
  USER_INFO: sandbox.world.person(uid)!.record,
})

/** Scrolls to the end until something is there. */
const readOn = (screen: Locator, until: Locator) =>
  expect(async () => {
    await screen.locator('.scroller').evaluate(view => view.scrollTo(0, view.scrollHeight))
    await expect(until).toBeVisible({ timeout: 300 })
  }).toPass()

test('points are listed page by page, with every failure said and another try', async ({ app, sandbox }) => {
  sandbox.when('integral/user', { refuse: 'Counting', times: 1 })
  sandbox.when('integral/list', { refuse: 'Sorting', times: 1 })
  await app.store(signedIn(app))
  await app.open(POINTS)
  const screen = app.screen(POINTS)
  await expect(screen.getByRole('alert')).toHaveText([/Counting/, /Sorting/])
  await screen.getByTestId('retry-summary').click()
  await expect(screen).toContainText('1,720')
  await screen.getByTestId('retry').click()
  const rows = screen.getByTestId('record')
  await expect(rows.first()).toContainText('+86')
  await expect(rows.filter({ hasText: '-240' }).first()).toBeVisible()

  // the second page comes before anybody has to wait for it
  await expect.poll(() => sandbox.asked('integral/list')).toHaveLength(3)
  sandbox.when('integral/list', { refuse: 'A moment', times: 1 })
  await readOn(screen, screen.getByTestId('retry'))
  await screen.getByTestId('retry').click()
  await readOn(screen, screen.getByText('No more'))
  expect(sandbox.asked('integral/list').map(({ query }) => query.page)).toEqual(['1', '1', '2', '3', '3', '4'])
})

test('the ways to earn points lead on; the survey is offered until it is done', async ({ app, page, sandbox }) => {
  await app.store(signedIn(app))
  await app.open(POINTS)
  const screen = app.screen(POINTS)
  await screen.getByRole('tab', { name: 'Improve' }).click()
  await screen.getByText('Fill survey').click()
  await expect(app.toast).toHaveText('Survey completed')
  sandbox.when('survey/completed', { refuse: 'No idea', times: 1 })
  await screen.getByText('Fill survey').click()
  await expect(app.screen(SURVEY)).toBeVisible()
  await page.goBack()
  // an answer that comes after the user has gone on opens nothing
  sandbox.when('survey/completed', { refuse: 'No idea', delay: 2500, times: 1 })
  const requested = page.waitForRequest('**/survey/completed')
  await screen.getByText('Fill survey').click()
  await screen.getByText('Shop to earn').click()
  await expect(app.screen(HOME)).toBeVisible()
  await (await requested).response()
  await page.waitForTimeout(300)
  await expect(app.screen(SURVEY)).toHaveCount(0)
})

test('readers of Chinese are not asked to fill the survey', async ({ app }) => {
  await app.store({ ...signedIn(app), locale: 'zh-Hant' })
  await app.open(POINTS)
  const screen = app.screen(POINTS)
  await screen.getByRole('tab').last().click()
  await expect(screen.locator('.van-cell')).toHaveCount(3)
})
