import type { Page } from '@playwright/test'
import { expect, test } from './app'

const COMPLETE = '/pages/survey/complete'
const HOME = '/pages/index/index'

const next = (page: Page) => page.getByTestId('next')
const choose = async (page: Page, ...names: string[]) => {
  for (const name of names)
    await page
      .getByRole('radio', { name, exact: true })
      .or(page.getByRole('checkbox', { name, exact: true }))
      .first()
      .click()
}

test('a buyer without an account answers, leaves, comes back and sends it all', async ({ app, page, sandbox }) => {
  await app.open('/pages/survey/trader/index')
  await next(page).click()
  await expect(page.locator('.field-error')).toHaveCount(4)
  await page.getByLabel('Company name').fill('Meadow Foods')
  await choose(page, 'Importer', 'Malaysia', '3–5 years')
  await next(page).click()

  await choose(
    page,
    'Halal meat',
    'Beef',
    'Dairy products',
    'Frozen food',
    'Spices and sauces',
    'Personal care',
    'Muslim fashion',
  )
  await expect(app.toast).toHaveText('You can select up to 5 option(s)')
  await next(page).click()
  await expect(page.getByRole('heading', { name: 'Details', level: 1 })).toBeVisible()

  // the app ends, and is opened again
  await page.reload()
  await app.open('/pages/survey/trader/index')
  await expect(page.getByLabel('Company name')).toHaveValue('Meadow Foods')
  await next(page).click()
  await expect(page.getByRole('checkbox', { name: 'Beef' })).toBeChecked()
  await next(page).click()
  await choose(page, 'Monthly', '2–4 weeks')
  await page.getByRole('radio', { name: /500K/ }).first().click()
  await expect(page.getByTestId('summary')).toContainText('Monthly')
  await next(page).click()
  await page.getByLabel('Contact person').fill('Aisha')
  await page.getByLabel('Email').fill('aisha@meadow')
  await page.getByLabel('Phone Number').fill('123456789')
  await next(page).click()
  await expect(page.locator('.field-error')).toHaveText('Please enter a valid email address')
  await page.getByLabel('Email').fill('aisha@meadow.example')
  await next(page).click()
  await next(page).click()

  await expect(next(page)).toBeDisabled()
  await page.getByRole('checkbox').click()
  sandbox.when('survey/questionnaire', { refuse: 'Too many visitors', times: 1 })
  await next(page).click()
  await expect(app.toast).toHaveText('Too many visitors')
  await next(page).dblclick()
  await expect(app.screen(COMPLETE)).toContainText('Survey submitted!')
  expect(sandbox.asked('survey/questionnaire')).toHaveLength(2)
  expect(sandbox.asked('survey/questionnaire')[1]!.body).toMatchObject({
    questionnaireType: 'trader',
    totalSteps: 6,
    company_name: 'Meadow Foods',
    country: 'malaysia',
    phone: '60,123456789',
    categories: [{ id: 'halal_meat', subCategories: [{ id: 'beef' }] }, {}, {}, {}, {}],
  })
  expect(await app.stored('survey_progress_trader')).toBeUndefined()

  await page.getByRole('button', { name: 'Contact support' }).click()
  await expect(app.screen('/pages/users/kefu/index')).toBeVisible()
  await page.goBack()
  await page.getByRole('button', { name: 'Back to Home' }).click()
  await expect(app.screen(HOME)).toBeVisible()
})

test('what a guest has answered goes to the account that they sign in to from there, and to none after a sign-in elsewhere', async ({
  app,
  page,
  sandbox,
}) => {
  const TRADER = '/pages/survey/trader/index'
  const ACCOUNT = '/pages/users/user_info/index'
  const company = app.screen(TRADER).getByLabel('Company name')
  const answers = {
    company_name: 'Meadow Foods',
    company_type: 'importer',
    country: 'malaysia',
    years_in_business: '3-5_years',
    categories: [{ id: 'halal_meat', name: 'Halal meat', subCategories: [] }],
    purchase_frequency: 'monthly',
    annual_purchase_volume: '500k-1m',
    lead_time_requirement: '2-4_weeks',
    contact_person: 'Aisha',
    phone: '60,123456789',
    email: 'aisha@meadow.example',
  }
  await app.store({ survey_progress_trader: answers })
  await app.open(TRADER)
  await expect(company).toHaveValue('Meadow Foods')
  await company.fill('Meadow Halal Foods')
  for (let step = 0; step < 5; step++) await next(page).click()
  await page.getByRole('checkbox').click()
  sandbox.when('survey/questionnaire', { refuse: 'Please sign in', code: 410000, times: 1 })
  await next(page).click()
  await app.signIn()
  await expect(app.screen(TRADER)).toBeVisible()
  await app.open(TRADER)
  await expect(company).toHaveValue('Meadow Halal Foods')

  await app.open(ACCOUNT)
  await app.screen(ACCOUNT).getByRole('button', { name: 'Log Out' }).click()
  await page.getByTestId('modal-confirm').click()
  await expect(app.screen(HOME)).toBeVisible()
  await app.open(TRADER)
  await company.fill('Guest Foods')
  await page.waitForTimeout(200)
  await app.open(TRADER)
  await expect(company).toHaveValue('Guest Foods')
  await app.open(ACCOUNT)
  await app.signIn('13800138000', '86')
  await expect(app.screen(ACCOUNT)).toBeVisible()
  await app.open(TRADER)
  await company.waitFor()
  await page.waitForTimeout(500)
  await expect(company).toHaveValue('')
})

test('a supplier is rated by what they answered', async ({ app, page, sandbox }) => {
  await app.open('/pages/survey/supplier/index')
  await choose(page, 'Manufacturer', 'Europe', '>10 years')
  await page.getByRole('radio', { name: 'Industrial' }).click()
  await next(page).click()
  await choose(page, 'Beverages')
  await next(page).click()
  await expect(page.getByText('Buyers abroad will find you')).toBeVisible()
  await next(page).click()
  // more than there can be
  const capacity = page.getByRole('textbox', { name: 'Monthly capacity' })
  await capacity.pressSequentially('12.5')
  await capacity.blur()
  await expect(capacity).toHaveValue('12.5')
  // the slider leaves the number as typed, also when it appears again
  await page.getByTestId('prev').click()
  await page.getByTestId('next').click()
  await expect(capacity).toHaveValue('12.5')
  await capacity.fill('90000000')
  await page.getByRole('textbox', { name: 'Minimum order' }).fill('٥٠-١٠٠ kg')
  await expect(page.getByTestId('summary')).toContainText('1,000,000 kg')
  await choose(page, '1 week', 'Halal', 'HACCP', 'Worldwide', 'Yes, free', 'Open account')
  await next(page).click()
  await page.getByLabel('Contact person').fill('Omar')
  await page.getByLabel('Company name').fill('Oasis')
  await page.getByLabel('Factory location').fill('Sharjah')
  await page.getByLabel('Email').first().fill('omar@oasis.example')
  await page.getByLabel('Phone Number').first().fill('501234567')
  await choose(page, 'On request', 'Video call')
  await next(page).click()
  await page.getByRole('checkbox').click()
  await next(page).click()
  await expect(app.screen(COMPLETE)).toBeVisible()
  expect(sandbox.asked('survey/visit')).toHaveLength(1)
  expect(sandbox.asked('survey/questionnaire')[0]!.body).toMatchObject({
    qualificationScore: 100,
    monthly_capacity: 1_000_000,
    min_order_quantity: 50,
    data: {
      basic_info: { production_capacity: 'industrial' },
      transaction_capability: { certifications: ['halal', 'haccp'] },
    },
  })
})
