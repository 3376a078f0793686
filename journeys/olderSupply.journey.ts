import { expect, pickOption, test } from './app'

const SUPPLY = '/pages/square/trade_leads/supplyer_publish/index'
const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

test('the older form offers a product with all that it asks for, and keeps it for who closes the app', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(SUPPLY)
  const form = app.screen(SUPPLY)
  const submit = form.getByTestId('submit')
  await submit.click()
  await expect(form.getByRole('alert')).toHaveText([
    /upload at least one image/,
    /enter the product name/,
    /minimum order quantity/,
    /select a unit/,
    /place of origin/,
    /product category/,
  ])

  const choose = async (field: string, text: string) => {
    await form.getByTestId(field).click()
    await pickOption(page, text)
    await expect(form.getByTestId(field)).toContainText(text)
  }
  await form.getByLabel('Product Name').fill('Rose water')
  await form.getByLabel('Minimum Order Quantity').fill('1,5')
  await form.getByLabel('Place of Origin').fill('Kashan')
  await choose('unit', 'Ton')
  await choose('category', 'Drinks')
  for (const chip of ['ISO', 'FDA']) await form.getByText(chip, { exact: true }).click()
  await form.getByText('Range', { exact: true }).click()
  await form.getByTestId('currency').click()
  await page.getByRole('searchbox').fill('usd')
  await page.getByRole('button', { name: '($) USD' }).click()
  await form.getByLabel('Minimum Price').fill('٣٫٥')
  await form.getByLabel('Maximum Price').fill('1,500')
  await expect(form.getByRole('alert').last()).toContainText('1,500')
  await form.getByLabel('Maximum Price').fill('4')

  sandbox.when('file/upload/image', { delay: 1500, times: 1 })
  await form.getByTestId('add-upload').click()
  const [chooser] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByTestId('action-sheet').getByRole('button').nth(1).click(),
  ])
  await chooser.setFiles({ name: 'water.png', mimeType: 'image/png', buffer: DOT })
  await submit.click()
  await expect(app.toast).toContainText('still uploading')
  await expect(form.getByTestId('upload')).toHaveAttribute('data-state', 'sent')
  expect(sandbox.asked('trade-leads/publish')).toEqual([])

  await app.open(SUPPLY)
  await expect(form.getByLabel('Product Name')).toHaveValue('Rose water')
  await expect(form.getByTestId('upload')).toHaveAttribute('data-state', 'sent')
  // no list tells whether it has arrived
  sandbox.when('trade-leads/publish', { lose: true, times: 1 })
  await submit.click()
  await expect(app.toast).toContainText('It may have arrived')
  await submit.click()
  await expect(app.toast).toHaveText('Published successfully')
  const { body } = sandbox.asked('trade-leads/publish')[0]!
  expect(body).toMatchObject({
    type: 'SUPPLY',
    productName: 'Rose water',
    quantity: 1.5,
    unit: 'ton',
    region: 'Kashan',
    category: '饮料',
    price: 3.5,
    priceType: 'range',
    currencyCode: 'USD',
    minPrice: '3.5',
    maxPrice: '4',
    certTypes: ['ISO', 'FDA'],
    patentTypes: [],
  })
  expect(Math.round((Date.parse(body.expiryDate) - Date.now()) / 86_400_000)).toBeGreaterThanOrEqual(29)
  await expect(form).toBeHidden()
})

test('a price goes once it becomes a matter of talk', async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open(SUPPLY)
  const form = app.screen(SUPPLY)
  await form.getByLabel('Unit Price').last().fill('12')
  await form.getByText('Negotiable', { exact: true }).click()
  await form.getByText('Unit Price', { exact: true }).first().click()
  await expect(form.getByLabel('Unit Price').last()).toHaveValue('')
})
