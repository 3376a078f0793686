import type { Certification } from '../src/api/merchant'
import { expect, test, type App } from './app'

const CENTRE = '/pages/tradeLeads/verify/cert-guide'
const STATUS = '/pages/tradeLeads/verify/cert-status'
const BUYER = '/pages/tradeLeads/buyer/companyCreate/index'
const SUPPLIER = '/pages/tradeLeads/supplier/companyCreate/index'
const PERSON = '/pages/tradeLeads/personal/cert/index'
const CHAT = '/pages/message/chat'

const COMPANY: Certification = {
  status: 'APPROVED',
  roleName: 'BUYER',
  companyName: 'Meadow Halal Foods Sdn Bhd',
  brn: '202401018842',
  submitTime: '2027-03-04T09:41:00',
}

async function open(app: App, address: string) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(address)
  return app.screen(address.split('?')[0]!)
}

test('the centre calls nobody "not submitted" before it knows, and asks again when it comes back to view', async ({
  app,
  page,
  sandbox,
}) => {
  const { certifications } = sandbox.world
  certifications.set(1, COMPANY)
  sandbox.when('merchant/certification/status', { delay: 800, refuse: 'The register is closed', times: 1 })
  const centre = await open(app, CENTRE)
  const own = centre.getByTestId('own')
  await expect(own.getByRole('button')).toBeDisabled()
  await expect(own).not.toContainText('Not Submitted')
  await expect(own).toContainText('The register is closed')
  await own.getByRole('button', { name: 'Retry' }).click()
  await expect(own).toContainText('Approved')

  await own.getByRole('button').click()
  await expect(app.screen(STATUS).getByRole('heading', { name: 'Approved' })).toBeVisible()
  certifications.set(1, { ...COMPANY, status: 'REJECTED', rejectReason: 'Blurred photo' })
  await page.goBack()
  await expect(own).toContainText('Rejected')
  await expect(own).toContainText('(Blurred photo)')

  await centre.getByRole('button', { name: 'Supplier Certification' }).click()
  await expect(app.screen(SUPPLIER)).toBeVisible()
  await page.goBack()
  // who never asked begins as a buyer; whose application was begun sees where it stands
  certifications.delete(1)
  await page.goto('about:blank')
  await app.open(CENTRE)
  await own.getByRole('button', { name: 'Not Submitted' }).click()
  await expect(app.screen(BUYER)).toBeVisible()
  certifications.set(1, { status: 'UN_SUBMITTED' })
  await page.goBack()
  await expect(own.getByRole('button')).toContainText('Not Submitted')
  await own.getByRole('button').click()
  await expect(app.screen(STATUS)).toBeVisible()
})

const ways: { record: Certification; shows: string[]; button?: string; leads?: string }[] = [
  {
    record: { ...COMPANY, status: 'REJECTED', rejectReason: 'Blurred photo' },
    shows: [
      'Rejected',
      'Registration Number:202401018842',
      'Verification Type:BUYER',
      'Submitted At:2027-03-04 09:41',
      'Rejection Reason:Blurred photo',
    ],
    button: 'Edit & Resubmit',
    leads: BUYER,
  },
  {
    record: { ...COMPANY, roleName: 'SUPPLIER', status: 'REJECTED' },
    shows: ['Verification rejected: —'],
    button: 'Edit & Resubmit',
    leads: SUPPLIER,
  },
  {
    record: { status: 'REJECTED', roleName: 'INDIVIDUAL', name: 'علی رضا' },
    shows: ['Name:علی رضا', 'Verification Type:Individual', 'Submitted At:—'],
    button: 'Edit & Resubmit',
    leads: PERSON,
  },
  {
    record: { status: 'REJECTED', roleName: 'RESTAURANT', name: 'Noor Grill' },
    shows: ['Verification Type:Halal Restaurant'],
    button: 'Edit & Resubmit',
    leads: CHAT,
  },
  { record: { status: 'UN_SUBMITTED' }, shows: ['Not Submitted'], button: 'Contact Support', leads: CHAT },
  {
    record: { ...COMPANY, status: 'REVIEWING' },
    shows: ['Under Review'],
    button: 'Back to Home',
    leads: '/pages/index/index',
  },
  { record: { ...COMPANY, status: 'SUSPENDED' }, shows: ['Your account has been suspended.'] },
  { record: { ...COMPANY, status: 'FROZEN' }, shows: ['Unknown Status'] },
]

test('each state is told with its facts, and leads where it can be mended', async ({ app, sandbox }) => {
  sandbox.when('merchant/certification/status', { refuse: 'The register is closed', times: 1 })
  const status = await open(app, STATUS)
  await expect(status.getByRole('alert')).toContainText('The register is closed')
  await expect(status).not.toContainText('Not Submitted')
  for (const { record, shows, button, leads } of ways) {
    sandbox.world.certifications.set(1, record)
    await app.open(STATUS)
    for (const text of shows) await expect(status, record.status).toContainText(text)
    if (!button) {
      await expect(status.locator('footer')).toHaveCount(0)
      continue
    }
    await status.getByRole('button', { name: button }).click()
    await expect(app.screen(leads!)).toBeVisible()
  }
})

test('a refused company goes on from what it sent, until it is approved', async ({ app, sandbox }) => {
  sandbox.world.certifications.set(1, { ...COMPANY, status: 'REJECTED', rejectReason: 'Blurred photo' })
  await app.store({
    sentBuyerCert_1: {
      brn: '202401018842',
      companyName: 'Meadow Halal Foods',
      countryCode: 'MY',
      companyAddress: 'Ampang',
      companyEmail: 'a@b.example',
      targetMarkets: ['europe'],
      mainCategories: ['others'],
      contactUserName: 'Aisha',
      contactUserPhone: '123456789',
    },
  })
  const form = app.screen(BUYER)
  const name = form.getByLabel('Company Name')
  // another company was sent from another phone, and refused
  const ownCompany = sandbox.world.certifications.get(1)!
  sandbox.world.certifications.set(1, { ...ownCompany, companyName: 'Cedar Sweets', brn: '202601000001' })
  const status = await open(app, STATUS)
  await status.getByRole('button', { name: 'Edit & Resubmit' }).click()
  await expect(name).toHaveValue('')
  sandbox.when('merchant/certification/status', { delay: 1000, times: 1 })
  await app.open(CENTRE)
  await app.screen(CENTRE).getByRole('button', { name: 'Buyer Certification' }).click()
  await expect(name).toHaveValue('')

  sandbox.world.certifications.set(1, ownCompany)
  sandbox.when('merchant/certification/status', { delay: 1000, times: 1 })
  await app.open(CENTRE)
  await app.screen(CENTRE).getByRole('button', { name: 'Buyer Certification' }).click()
  await expect(name).toHaveValue('Meadow Halal Foods')
  await app.open(STATUS)
  await status.getByRole('button', { name: 'Edit & Resubmit' }).click()
  await expect(name).toHaveValue('Meadow Halal Foods')
  for (const step of ['Qualification', 'Contact', 'Review']) {
    await form.getByTestId('next').click()
    await expect(form.locator('[aria-current=step]')).toContainText(step)
  }
  await form.getByRole('checkbox').click()
  sandbox.when('merchant/certification/status', { refuse: 'The register is closed' })
  await form.getByTestId('next').click()
  await form.getByRole('button', { name: 'Finish' }).click()
  // the state that it came from is the one that it leads to, and nobody is called refused any more
  await expect(status.getByRole('alert')).toContainText('The register is closed')
  await expect(status).not.toContainText('Rejected')
  sandbox.calm('merchant/certification/status')
  await status.getByTestId('retry').click()
  await expect(status.getByRole('heading', { name: 'Pending Review' })).toBeVisible()
  await status.getByTestId('back').click()
  await expect(status).toBeHidden()
  sandbox.world.certifications.set(1, COMPANY)
  await app.open(STATUS)
  await expect(status.getByRole('heading', { name: 'Approved' })).toBeVisible()
  await expect.poll(() => app.stored('sentBuyerCert_1')).toBeUndefined()
})
