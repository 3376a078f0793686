import type { Locator, Page } from '@playwright/test'
import { expect, leaveAndReturn, waitUntilStill, test, type App } from './app'

const BUYER = '/pages/tradeLeads/buyer/companyCreate/index'
const SUPPLIER = '/pages/tradeLeads/supplier/companyCreate/index'
const STATUS = '/pages/tradeLeads/verify/cert-status'
const CENTRE = '/pages/tradeLeads/verify/cert-guide'
const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const next = (page: Page) => page.getByTestId('next').click()
const faults = (page: Page) => page.locator('.field-error')
const now = (page: Page) => page.locator('[aria-current=step]')

async function open(app: App, path: string) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(CENTRE)
  await app.page.evaluate(address => (location.hash = address), path)
}

async function fill(page: Page, values: Record<string, string>) {
  for (const [name, value] of Object.entries(values)) await page.getByLabel(name, { exact: true }).fill(value)
}

async function choose(page: Page, tile: Locator, name: string, mimeType = 'image/png') {
  await tile.getByTestId('add-upload').or(tile.locator('.preview')).click()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByTestId('action-sheet').getByRole('button').nth(1).click(),
  ])
  await chooser.setFiles({ name, mimeType, buffer: DOT })
}

async function pickCountry(page: Page, name: string) {
  await page.getByTestId('country').click()
  await page.getByRole('searchbox').fill(name)
  await page.getByRole('button', { name }).click()
}

test('a buyer’s company asks to be certified; nothing typed is lost on the way', async ({ app, page, sandbox }) => {
  await open(app, BUYER)
  await next(page)
  await expect(app.toast).toHaveText('Please enter the company name')
  await expect(faults(page)).toHaveCount(5)
  await fill(page, {
    'Company Name': 'میڈو حلال فوڈز',
    'Business Registration Number': '٢٠٢٤',
    'Company Email': 'office@meadow.example',
    'Company Phone': '03-2141 1234 / 1235',
    'Operational Address': '12 Jalan Ampang',
  })
  await pickCountry(page, 'Malaysia')
  await expect(page.getByTestId('country')).toContainText('Malaysia')
  await expect(faults(page)).toHaveText([/Use 5-20 characters/, 'Enter a valid phone number'])
  await fill(page, { 'Company Phone': '03-2141 1234' })
  await next(page)

  await next(page)
  await expect(app.toast).toHaveText('Please select at least 1 target market')
  for (const name of ['Middle East', 'Southeast Asia', 'Europe', 'South Asia'])
    await page.getByRole('checkbox', { name, exact: true }).click()
  await expect(app.toast).toHaveText('Up to 3 target markets')
  await page.getByRole('checkbox', { name: 'Meat & Seafood' }).click()

  const license = page.getByTestId('license')
  await choose(page, license, 'license.pdf', 'application/pdf')
  await expect(license.getByRole('alert')).toHaveText(/Please choose a picture/)
  sandbox.when('file/upload/image', { refuse: 'Too dark', times: 1 })
  await choose(page, license, 'license.png')
  await expect(app.toast).toHaveText('Too dark')
  await license.getByRole('button', { name: 'Retry' }).click()
  await expect(license.getByTestId('upload')).toHaveAttribute('data-state', 'sent')
  await next(page)

  // the contact can wait until all is sent
  await next(page)
  await next(page)
  await expect(app.toast).toHaveText(/Please read and agree/)
  await page.getByRole('checkbox').click()
  await next(page)
  await expect(app.toast).toHaveText('Please enter contact name')
  await expect(now(page)).toHaveText(/Contact/)
  await expect(faults(page)).toHaveCount(2)
  // its code would change the company's number, too
  const phone = page.getByLabel('Phone', { exact: true })
  await fill(page, { Name: 'Aisha' })
  await phone.pressSequentially('00971 50 123')
  // to look the number up in another app
  await leaveAndReturn(page, () => phone.dispatchEvent('blur'))
  await phone.pressSequentially(' 4567')
  await expect(phone).toHaveValue('00971 50 123 4567')
  await phone.press('Enter')
  await page.getByRole('button', { name: '+60' }).click()
  await expect(phone).toHaveValue('')
  await phone.fill('٠١٢-345 6789')
  await next(page)
  await expect(page.getByText('+60 123456789')).toBeVisible()

  sandbox.when('merchant/buyer/certification', { refuse: 'This company is registered already', times: 1 })
  sandbox.when('merchant/buyer/certification', { gateway: true, times: 1 })
  await next(page)
  await expect(app.screen(BUYER).getByRole('status')).toContainText('This company is registered already')
  await page.getByRole('button', { name: 'Back to Edit' }).click()
  await waitUntilStill(page.getByTestId('next'))
  await next(page)
  await expect(app.screen(BUYER).getByRole('status')).toContainText('Submitted Successfully')
  const [, sent, ...more] = sandbox.asked('merchant/buyer/certification')
  expect(more).toEqual([])
  expect(sent!.body).toEqual({
    role: 'BUYER',
    brn: '2024',
    companyLogo: '',
    companyName: 'میڈو حلال فوڈز',
    countryCode: 'MY',
    companyAddress: '12 Jalan Ampang',
    establishedYear: '',
    buyerType: '',
    mainCategory: '',
    mainBusiness: '',
    companyLicense: '/pictures/sent/0',
    industryCert: '',
    contactUserName: 'Aisha',
    companyPhone: '321411234',
    companyEmail: 'office@meadow.example',
    phoneCode: '60',
    contactUserPhone: '123456789',
    contactUserEmail: '',
    mainCategories: ['meat_and_seafood'],
    targetMarkets: ['middle_east', 'southeast_asia', 'europe'],
  })
  expect(sandbox.asked('file/upload/image').at(-1)!.body).toEqual({ module: 'BUSINESS_LICENSE', countryCode: 'MY' })
  await page.getByRole('button', { name: 'Finish' }).click()
  await expect(app.screen(STATUS)).toBeVisible()

  // a new one begins empty, one that was refused with what was sent
  const name = page.getByLabel('Company Name', { exact: true })
  await app.open(BUYER)
  await expect(name).toHaveValue('')
  await expect(page.getByTestId('country')).toContainText('Malaysia')
  await app.open(`${BUYER}?again=1`)
  await expect(name).toHaveValue('میڈو حلال فوڈز')
  await next(page)
  await expect(page.getByTestId('license').locator('img')).toHaveAttribute('src', /sent\/0/)

  // whoever leaves while it is on its way hears that it has arrived
  await next(page)
  await next(page)
  await page.getByRole('checkbox').click()
  sandbox.when('merchant/buyer/certification', { delay: 1500, gateway: true, times: 1 })
  await next(page)
  await app.screen(BUYER).getByTestId('back').click()
  await expect(app.screen(BUYER)).toBeHidden()
  await expect(app.toast).toHaveText(/^We have received your information/)
})

test('who leaves a buyer’s form is asked about what is not saved, and finds it again whatever they answer', async ({
  app,
  page,
  sandbox,
}) => {
  await open(app, BUYER)
  const name = page.getByLabel('Company Name', { exact: true })
  const form = app.screen(BUYER)
  let times = 0
  const leave = async (answer?: 'Save' | 'Cancel') => {
    await form.getByTestId('back').click()
    if (answer) await page.getByTestId('modal').getByRole('button', { name: answer }).click()
    await expect(form).toBeHidden()
    await page.evaluate(address => (location.hash = address), `${BUYER}?id=${++times}`)
  }
  await name.waitFor()
  await leave()

  await name.fill('Meadow')
  await form.getByTestId('save-draft').click()
  await expect(app.toast).toHaveText('Draft Saved')
  await leave()
  await expect(name).toHaveValue('Meadow')
  // "Cancel" may be a mistake as well
  await name.fill('Meadow Foods')
  await leave('Cancel')
  await expect(name).toHaveValue('Meadow Foods')

  // the app ends in the background, in the middle of a number with another calling code
  const phone = page.getByLabel('Company Phone', { exact: true })
  await name.fill('Meadow Hal')
  await phone.pressSequentially('+971 4 555 0142')
  await leaveAndReturn(page)
  await page.waitForTimeout(200)
  await app.open(BUYER)
  await expect(name).toHaveValue('Meadow Hal')
  await expect(phone).toHaveValue('45550142')
  // a picture that was on its way goes up when the form is open again
  const logo = form.getByTestId('upload')
  sandbox.when('file/upload/image', { delay: 60_000, times: 1 })
  await choose(page, form, 'logo.png')
  await expect(logo).toHaveAttribute('data-state', 'sending')
  await leave('Save')
  await expect(name).toHaveValue('Meadow Hal')
  await expect(logo).toHaveAttribute('data-state', 'sent')

  // it goes only after a question
  await form.getByTestId('remove-upload').click()
  await page.getByTestId('modal-cancel').click()
  await expect(logo).toHaveCount(1)
  await form.getByTestId('remove-upload').click()
  await page.getByTestId('modal-confirm').click()
  await expect(logo).toHaveCount(0)
  await leave()
  await expect(name).toHaveValue('Meadow Hal')
  await expect(logo).toHaveCount(0)
})

test('a sign-in that ends with the last step costs nothing that was typed', async ({ app, page, sandbox }) => {
  const sent = {
    brn: '20240101',
    companyName: 'Meadow',
    countryCode: 'TR',
    companyAddress: 'Izmir',
    companyEmail: 'a@b.example',
    targetMarkets: ['europe'],
    mainCategories: ['others'],
    contactUserName: 'Aisha',
    contactUserPhone: '5321234567',
  }
  const [malaysia, phone] = [
    { countryName: 'Malaysia', code: 'MY', flagUrl: '' },
    { countryName: 'Malaysia', countryCode: 'MY', phoneCode: '60', flagUrl: '' },
  ]
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    UID: 1,
    sentBuyerCert_1: sent,
    buyerCompanyCountry: JSON.stringify(malaysia),
    buyerCertPhoneCode: JSON.stringify(phone),
  })
  await app.open(`${BUYER}?again=1`)
  // what the form holds is what is shown, and sent; only its gaps take what was picked last
  await expect(page.getByTestId('country')).toContainText('Türkiye')
  for (let step = 0; step < 3; step++) {
    await next(page)
    await expect(now(page)).toHaveText(new RegExp(['Qualification', 'Contact', 'Review'][step]!))
  }
  await page.getByRole('checkbox').click()
  sandbox.world.tokens.clear()
  await next(page)
  await app.signIn()
  await expect(now(page)).toHaveText(/Review/)
  await expect(page.getByRole('checkbox')).toBeChecked()
  await next(page)
  await expect(app.screen(BUYER).getByRole('status')).toContainText('Submitted Successfully')
  expect(sandbox.asked('merchant/buyer/certification').at(-1)!.body).toMatchObject({ ...sent, phoneCode: '60' })
  await app.screen(BUYER).getByTestId('back').click()
  await expect(app.screen(BUYER)).toBeHidden()
})

test('a supplier’s company asks to be certified: its documents wait on the phone until all is sent', async ({
  app,
  page,
  sandbox,
}) => {
  await open(app, `${SUPPLIER}?id=77`)
  const contact = page.getByLabel('Contact Phone', { exact: true })
  await next(page)
  await expect(faults(page)).toHaveText([
    'Company name cannot be empty',
    'Please select supplier type',
    'Company address cannot be empty',
    'Main products cannot be empty',
  ])
  await fill(page, { 'Company Name': 'Kaya Hazelnuts', 'Company Address': 'Giresun', 'Main Products': 'Hazelnuts' })
  await page.getByTestId('type').click()
  await page.getByRole('button', { name: 'Done' }).click()
  await next(page)
  await fill(page, { Employees: '50-100' })
  await next(page)
  await expect(faults(page)).toHaveText('Enter number of employees')
  await fill(page, { Employees: '٤٠ people' })
  for (const name of ['Halal Certification', 'EU CE']) await page.getByRole('checkbox', { name }).click()
  await next(page)
  await next(page)
  await expect(app.toast).toHaveText('Please upload business license')
  for (const name of ['businessLicense', 'productionLicense', 'qualityReport'])
    await choose(page, page.getByTestId(name), `${name}.png`)
  await expect(page.getByTestId('upload')).toHaveCount(3)
  await next(page)

  // the app ends; the form begins again at its first step, with all that was in it
  await fill(page, { 'Contact Name': 'Mehmet' })
  await page.waitForTimeout(200)
  await app.open(`${SUPPLIER}?id=77`)
  await expect(page.getByLabel('Company Name', { exact: true })).toHaveValue('Kaya Hazelnuts')
  for (const title of ['Production', 'Upload', 'Contact']) {
    await next(page)
    await expect(now(page)).toHaveText(new RegExp(title))
  }
  await expect(page.getByLabel('Contact Name', { exact: true })).toHaveValue('Mehmet')
  expect(sandbox.asked('file/upload/image')).toEqual([])

  await page.getByLabel('Select Country/Region Code').or(page.getByLabel('Area Code')).last().fill('86')
  await contact.fill('0532 123 45 67')
  await next(page)
  await expect(faults(page)).toHaveText('Enter a valid phone number')
  await page.getByTestId('calling-code').click()
  await page.getByRole('searchbox').fill('90')
  await page.getByRole('button', { name: 'Türkiye' }).click()
  await next(page)

  await expect(page.getByTestId('next')).toBeDisabled()
  await page.getByRole('checkbox').click()
  // what nobody was held up for is asked for now
  await next(page)
  await expect(app.toast).toHaveText('Please enter the business registration number')
  await fill(page, { 'Business Registration Number': 'TR-28/4411' })
  await pickCountry(page, 'Türkiye')
  for (let step = 0; step < 4; step++) {
    await next(page)
    await expect(now(page)).toHaveText(new RegExp(['Production', 'Upload', 'Contact', 'Preview'][step]!))
  }
  sandbox.world.tokens.clear()
  await next(page)
  await expect(app.toast).toHaveText(/^Your sign-in has ended/)
  await app.screen(SUPPLIER).getByRole('button', { name: 'Sign In' }).click()
  await app.signIn()
  let photos = 0
  await page.route('**/file/upload/image', route =>
    ++photos === 2 ? route.fulfill({ json: { code: 500, message: 'Too dark', data: null } }) : route.fallback(),
  )
  await next(page)
  await expect(app.toast).toHaveText(/: Too dark$/)
  sandbox.when('merchant/supplier/certification', { lose: true, times: 1 })
  await next(page)
  await expect(app.screen(SUPPLIER).getByRole('status')).toContainText('Submission Successful')
  expect(photos).toBe(4)
  // three more were refused with the sign-in
  expect(
    sandbox
      .asked('file/upload/image')
      .slice(3)
      .map(({ body }) => body.module)
      .sort(),
  ).toEqual(['BUSINESS_LICENSE', 'CERTIFICATE', 'CERTIFICATE'])
  expect(sandbox.asked('merchant/supplier/certification').map(({ body }) => body)).toMatchObject([
    {
      role: 'SUPPLIER',
      merchantId: '77',
      supplierType: 'MANUFACTURER',
      countryCode: 'TR',
      phoneCode: '90',
      contactPhone: '5321234567',
      employeeCount: '40',
      certifications: ['halal', 'ce'],
      businessLicense: expect.stringContaining('/sent/'),
    },
  ])
  // each file was chosen in the field that it is named after
  const { body: certification } = sandbox.asked('merchant/supplier/certification')[0]!
  for (const name of ['businessLicense', 'productionLicense', 'qualityReport'])
    expect(sandbox.world.files[certification[name].split('/sent/')[1]]!.name).toBe(`${name}.jpg`)
  await page.getByRole('button', { name: 'Finish' }).click()
  await expect(app.screen(SUPPLIER)).toBeHidden()
})

test.describe('a company that was refused once', () => {
  test.use({ viewport: { width: 360, height: 640 } })
  test('goes on from what it sent, whichever card leads there and whatever was begun meanwhile', async ({
    app,
    page,
    sandbox,
  }) => {
    const asked = { companyName: 'بندق كايا', brn: 'TR-28/4411' }
    const sent = {
      ...asked,
      supplierType: 'MANUFACTURER',
      countryCode: 'TR',
      companyAddress: 'غيرسون',
      mainProducts: 'بندق',
      businessLicense: ['/pictures/sent/0'],
      contactName: 'محمد',
      contactPhone: '5321234567',
      phoneCode: '90',
    }
    sandbox.world.certifications.set(1, { ...asked, roleName: 'SUPPLIER', status: 'PENDING' })
    await app.store({ locale: 'ar', LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, sentSupplierCert_1: sent })
    await app.open(CENTRE)
    const own = app.screen(CENTRE).getByTestId('own')
    const enter = async () => {
      await app.screen(CENTRE).getByRole('button', { name: 'توثيق المورّد' }).click()
      await waitUntilStill(page.getByTestId('next'))
    }
    const name = page.getByLabel('اسم الشركة', { exact: true })
    const address = page.getByLabel('عنوان الشركة', { exact: true })

    // while nobody has decided, another company begins with an empty form
    await expect(own).toContainText('قيد المراجعة')
    await enter()
    await expect(name).toHaveValue('')
    await name.fill('كلمة')
    await next(page)
    await expect(faults(page).first()).toBeVisible()
    await name.fill('كلمتان')
    await page.goBack()

    sandbox.world.certifications.set(1, {
      ...asked,
      roleName: 'SUPPLIER',
      status: 'REJECTED',
      rejectReason: 'العنوان ناقص',
    })
    await app.open(CENTRE)
    await expect(own).toContainText('(العنوان ناقص)')
    await enter()
    await expect(name).toHaveValue('بندق كايا')
    await address.fill('غيرسون، شارع الميناء 4')
    await next(page)
    await expect(now(page)).toHaveText(/2/)
    await page.goBack()

    // what was mended meanwhile stands
    await enter()
    await expect(address).toHaveValue('غيرسون، شارع الميناء 4')
    for (let step = 0; step < 4; step++) await next(page)
    await page.getByRole('checkbox').click()
    await next(page)
    await expect(app.screen(SUPPLIER).getByRole('status')).toBeVisible()
    expect(sandbox.asked('merchant/supplier/certification').at(-1)!.body).toMatchObject({
      ...sent,
      companyAddress: 'غيرسون، شارع الميناء 4',
      businessLicense: '/pictures/sent/0',
    })
  })
})
