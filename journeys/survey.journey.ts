import type { Page } from '@playwright/test'
import type { StoredValues } from '../src/config/stored'
import { expect, test, type App } from './app'

const SURVEY = '/pages/survey/index'
const HOME = '/pages/index/index'

const next = (page: Page) => page.getByTestId('next')
const tick = async (page: Page, ...names: string[]) => {
  for (const name of names)
    await page
      .getByRole('checkbox', { name, exact: true })
      .or(page.getByRole('radio', { name, exact: true }))
      .click()
}
const faults = (page: Page) => page.locator('.field-error')
const progress = (page: Page) => page.getByTestId('progress')

async function openSurvey(app: App, draft?: object, values: Partial<StoredValues> = {}) {
  const { sandbox } = app
  if (draft) sandbox.when('survey/draft', { data: { answers: draft } })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2, ...values })
  await app.open(SURVEY)
}

async function fillInBasics(page: Page) {
  await page.getByTestId('fromCountry').click()
  await page.getByRole('searchbox').fill('Türk')
  await page.getByRole('button', { name: 'Türkiye' }).click()
  await page.getByTestId('livingCountry').click()
  await page.getByRole('searchbox').fill('Malaysia')
  await page.getByRole('button', { name: 'Malaysia' }).click()
  await page.getByTestId('ageRange').click()
  await page.getByRole('button', { name: 'Done' }).click()
}

test('a new user tells what kind of traveller they are, and is asked no more', async ({ app, page, sandbox }) => {
  await app.open('/pages/users/login/index')
  await app.signIn('13800138000', '86')
  await expect(progress(page)).toHaveText('1/3')
  await next(page).click()
  await expect(faults(page)).toHaveText('Please select one option')
  await tick(page, 'Tourist')
  await next(page).click()
  await expect(progress(page)).toHaveText('2/4')

  await tick(page, 'Halal food', 'Sightseeing', 'Other', 'Budget group tour', 'Shopping', 'Meeting new people')
  await expect(app.toast).toHaveText('You can select up to 5 option(s)')
  await tick(page, 'Sightseeing')
  await page.getByLabel('Please specify').fill('Calligraphy')
  await next(page).click()
  await expect(progress(page)).toHaveText('3/6')
  await tick(page, 'Halal travel kits')
  await next(page).click()

  await next(page).click()
  await expect(faults(page)).toHaveCount(5)
  await page.getByLabel('Which city would you like to visit?').fill('Xi’an: the old town')
  await tick(page, 'Luxury', 'Family', 'Mosques', 'Museums', 'Halal food')
  await next(page).click()
  await fillInBasics(page)
  await next(page).click()
  await expect(faults(page)).toHaveText('Please select how you heard about us')
  await tick(page, 'Google', 'Recommended by a friend')
  await next(page).click()

  // what was answered stands there whole
  await page.getByRole('button', { name: 'Previous' }).click()
  await expect(page.getByTestId('fromCountry')).toHaveText('Türkiye')
  await next(page).click()
  await page.getByRole('textbox').fill('Thank you')
  await next(page).click()
  await expect(app.toast).toContainText('Thank you!')
  await expect(app.screen(HOME)).toBeVisible()

  const sent = sandbox.asked('survey/partial').map(({ body }) => [body.stepKey, body.answer])
  const basics = ['basicInfo', ['fromCountry:TR', 'livingCountry:MY', 'ageRange:25-34', 'channels:google,friend_share']]
  expect(sent).toEqual([
    ['identity', ['tourist']],
    ['tourist_interest', ['food', 'other', 'budget_group_tour', 'shop', 'Calligraphy']],
    ['consumer_focus', ['halal_travel_kits']],
    [
      'travelDetail',
      [
        'city:Xi’an: the old town',
        'budget:luxury',
        'companion:family',
        'activities:mosque,museum',
        'priority:halal_food',
      ],
    ],
    basics,
    basics,
    ['open', ['Thank you']],
  ])
  expect(sandbox.asked('survey/final')[0]!.body).toMatchObject({
    userId: 2,
    complete: true,
    stepKey: 'final',
    answer: 'Thank you',
  })
  await expect.poll(() => sandbox.asked('survey/completed').length).toBeGreaterThan(0)
  await page.waitForTimeout(500)
  await expect(page.getByTestId('survey-reminder')).toBeHidden()
})

test('without a connection a question can wait to be saved, a phone number cannot', async ({ app, page, sandbox }) => {
  await openSurvey(app)
  sandbox.when('survey/partial', { drop: true })
  await tick(page, 'Trader or buyer')
  await next(page).click()
  await tick(page, 'Beverages')
  await next(page).click()
  await next(page).click()
  await expect(faults(page)).toHaveText('Please provide at least one contact method')
  await page.getByTestId('skip').click()
  await expect(app.toast).toHaveText('Submission failed, please try again.')
  await expect(progress(page)).toHaveText('3/5')

  sandbox.calm('survey/partial')
  const before = sandbox.asked('survey/partial').length
  await page.getByTestId('skip').click()
  await expect(progress(page)).toHaveText('4/5')
  // what is entered after all takes the place of the skip
  await page.getByRole('button', { name: 'Previous' }).click()
  await page.getByLabel('Enter your WhatsApp number').fill('123 456 789')
  await next(page).click()
  await expect(progress(page)).toHaveText('4/5')
  expect(
    sandbox
      .asked('survey/partial')
      .slice(before)
      .map(({ body }) => [body.stepKey, body.answer]),
  ).toEqual([
    ['identity', ['trader']],
    ['trader_focus', ['beverages']],
    ['contact_info', ['skipped:true']],
    ['contact_info', ['whatsapp:60,123456789']],
  ])
})

test('on a silent network the way back and the skip stay open, and one run sends all that waits', async ({
  app,
  page,
  sandbox,
}) => {
  await openSurvey(app)
  sandbox.when('survey/partial', { delay: 60_000 })
  await tick(page, 'Trader or buyer')
  await next(page).click()
  await expect(progress(page)).toHaveText('2/5')
  await tick(page, 'Beverages')
  await next(page).click()
  await expect(progress(page)).toHaveText('3/5')
  const phone = page.getByLabel('Enter your phone number')
  await phone.fill('123456789')
  await next(page).click()
  await page.getByRole('button', { name: 'Previous' }).click()
  await expect(progress(page)).toHaveText('2/5')
  await next(page).click()
  await expect(progress(page)).toHaveText('3/5')
  await expect(phone).toHaveValue('123456789')
  await next(page).click()
  sandbox.calm('survey/partial')
  await page.getByTestId('skip').click()
  await expect(progress(page)).toHaveText('4/5')
  expect(sandbox.asked('survey/partial').at(-1)!.body).toMatchObject({
    stepKey: 'contact_info',
    answer: ['skipped:true'],
  })
})

test('a number typed before the calling codes are there gets its own', async ({ app, page, sandbox }) => {
  sandbox.when('public/country/list', { drop: true })
  await openSurvey(app, { identity: ['trader'], trader_focus: ['beverages'] })
  const phone = page.getByLabel('Enter your phone number')
  await phone.fill('12345678')
  await next(page).click()
  await expect(faults(page)).toHaveText('Please choose the calling code')
  sandbox.calm('public/country/list')
  await phone.fill('123456789')
  await expect(faults(page)).toHaveCount(0)
  await next(page).click()
  await expect(progress(page)).toHaveText('4/5')
  expect(sandbox.asked('survey/partial')[0]!.body.answer).toEqual(['phone:60,123456789'])
})

test('what an older version stored is there again, each in its field; a refused end leads Home too', async ({
  app,
  page,
  sandbox,
}) => {
  const travel = { city: 'Xi’an', budget: 'comfort', companion: 'solo', activities: ['mosque'], priority: 'prayer' }
  const basicInfo = ['fromCountry:MY', 'livingCountry:SA', 'ageRange:55+', 'channels:google']
  await openSurvey(
    app,
    {
      identity: ['tourist'],
      tourist_interest: ['car_with_guide', 'other', 'Falconry'],
      travelDetail: travel,
      basicInfo,
    },
    { locale: 'ar' },
  )
  await expect(progress(page)).toHaveText('5/5')
  const back = page.getByRole('button', { name: 'السابق' })
  await back.click()
  await expect(page.getByTestId('fromCountry')).toHaveText('ماليزيا')
  await back.click()
  await back.click()
  await expect(page.getByRole('textbox')).toHaveValue('Falconry')
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(2)
  // the second tap of two passes over no question
  for (const number of ['3/5', '4/5', '5/5']) {
    await next(page).dblclick()
    await expect(progress(page)).toHaveText(number)
  }
  sandbox.when('survey/final', { refuse: 'Closed' })
  await next(page).click()
  await expect(app.toast).toBeVisible()
  await expect(app.screen(HOME)).toBeVisible()
  expect(sandbox.asked('survey/partial').map(({ body }) => body.answer)).toEqual([
    ['car_with_guide', 'other', 'Falconry'],
    ['city:Xi’an', 'budget:comfort', 'companion:solo', 'activities:mosque', 'priority:prayer'],
    basicInfo,
    [''],
  ])
})

test('a draft that comes late moves nobody who has begun, and fills only what is open', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('survey/draft', { delay: 1500, data: { answers: { identity: ['student'], open: ['Salam'] } } })
  await openSurvey(app)
  await tick(page, 'Other')
  await page.getByLabel('Please specify').fill('Imam')
  await expect.poll(() => sandbox.asked('survey/draft').length).toBe(1)
  await page.waitForTimeout(1800)
  await expect(page.getByLabel('Please specify')).toHaveValue('Imam')
  await next(page).click()
  await expect(progress(page)).toHaveText('2/3')
  expect(sandbox.asked('survey/partial')[0]!.body.answer).toEqual(['other', 'Imam'])
})

test('a comment that does not go out ends nothing: the survey is offered again, and holds it', async ({
  app,
  page,
  sandbox,
}) => {
  await openSurvey(app, {
    identity: ['other'],
    basicInfo: ['fromCountry:MY', 'livingCountry:SA', 'ageRange:55+', 'channels:google'],
  })
  await expect(progress(page)).toHaveText('3/3')
  await page.getByRole('textbox').fill('More prayer rooms, please')
  sandbox.when('survey/partial', { drop: true })
  await next(page).click()
  await expect(app.toast).toHaveText('Submission failed, please try again.')
  await page.getByTestId('survey-reminder').getByRole('button', { name: 'Fill Now' }).click()
  // until the survey that was left has slid away there are two
  await expect(next(page)).toHaveCount(1)
  await expect(page.getByRole('textbox')).toHaveValue('More prayer rooms, please')
  expect(sandbox.asked('survey/final')).toEqual([])
  sandbox.calm('survey/partial')
  await next(page).click()
  await expect.poll(() => sandbox.asked('survey/final').length).toBe(1)
})

test('a needed answer that the server refuses is asked for once more, and then keeps nobody in the survey', async ({
  app,
  page,
  sandbox,
}) => {
  await openSurvey(app, { identity: ['other'] })
  await fillInBasics(page)
  await tick(page, 'Google')
  sandbox.when('survey/partial', { refuse: 'Busy' })
  await next(page).click()
  await expect(progress(page)).toHaveText('3/3')
  await next(page).click()
  await expect(app.toast).toHaveText('Please complete this step: A Little About You')
  await expect(progress(page)).toHaveText('2/3')
  expect(sandbox.asked('survey/final')).toEqual([])

  await next(page).click()
  await expect(progress(page)).toHaveText('3/3')
  await next(page).click()
  await expect(app.screen(HOME)).toBeVisible()
  expect(sandbox.asked('survey/final')).toHaveLength(1)
})

test('a changed answer that was not saved when the survey was left is asked again, as it was given', async ({
  app,
  page,
  sandbox,
}) => {
  await openSurvey(app)
  await tick(page, 'Tourist')
  await next(page).click()
  const changes = [
    ['Student', { drop: true }, `${SURVEY}?`],
    ['Supplier', { delay: 5000 }, SURVEY],
  ] as const
  for (const [answer, event, address] of changes) {
    await expect(progress(page)).toHaveText(/^2/)
    await page.getByRole('button', { name: 'Previous' }).click()
    await tick(page, answer)
    sandbox.when('survey/partial', event)
    await next(page).click()
    await app.screen(SURVEY).getByTestId('back').click()
    await expect(next(page)).toHaveCount(0)
    sandbox.calm('survey/partial')
    await page.evaluate(to => (location.hash = to), address)
    await expect(page.getByRole('radio', { name: answer, checked: true })).toBeVisible()
    await next(page).click()
  }
  await expect(page.getByRole('checkbox', { name: 'Halal restaurant' })).toBeVisible()
  expect(sandbox.asked('survey/partial').at(-1)!.body.answer).toEqual(['supplier'])
})

test('an answer that was saved after the survey was left is not asked again', async ({ app, page, sandbox }) => {
  await openSurvey(app)
  await tick(page, 'Other')
  // keyboards add a space after a suggested word
  await page.getByLabel('Please specify').fill('Calligrapher ')
  sandbox.when('survey/partial', { delay: 1500 })
  const saved = page.waitForResponse('**/survey/partial')
  await next(page).click()
  await app.screen(SURVEY).getByTestId('back').click()
  await saved
  await page.evaluate(to => (location.hash = to), `${SURVEY}?`)
  await expect(progress(page)).toHaveText('2/3')
})

test('a slow server holds nobody up; a sign-in that ends on the way loses nothing', async ({ app, page, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(SURVEY)
  sandbox.when('survey/partial', { delay: 7000, times: 1 })
  await tick(page, 'Consumer')
  await next(page).click()
  await expect(progress(page)).toHaveText('2/4', { timeout: 6000 })
  await tick(page, 'Prayer essentials')
  sandbox.world.tokens.clear()
  await next(page).click()
  await app.signIn()
  await expect(progress(page)).toHaveText('3/4')
  await fillInBasics(page)
  await tick(page, 'Google')
  await next(page).click()
  await expect(progress(page)).toHaveText('4/4')
  expect(
    sandbox
      .asked('survey/partial')
      .slice(-2)
      .map(({ body }) => body.stepKey),
  ).toEqual(['consumer_focus', 'basicInfo'])
})
