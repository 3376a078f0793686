import type { Locator, Page } from '@playwright/test'
import { expect, pickOption, test, type App } from './app'
import { simulatePhone } from './phone'

const TRADE = '/pages/trades/index'
const REQUEST = '/pages/tradeLeads/buyer/publish/index'
const PRODUCT = '/pages/tradeLeads/supplier/publish/index'
const CATEGORIES = '/pages/public/product_cate_list/index'
const LOGIN = '/pages/users/login/index'
const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

const signIn = (app: App) => app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
/** What stands beneath a title. */
const groupOf = (form: Locator, title: string) => form.getByRole('heading', { name: title }).locator('..')

async function choosePhotos(page: Page, group: Locator, ...names: string[]) {
  await group.getByTestId('add-upload').click()
  const chooser = page.waitForEvent('filechooser')
  await page.getByTestId('action-sheet').getByRole('button').nth(1).click()
  await (await chooser).setFiles(names.map(name => ({ name, mimeType: 'image/png', buffer: DOT })))
}

async function chooseUnit(page: Page, form: Locator, unit: string) {
  await form.getByTestId('unit').click()
  await pickOption(page, unit)
  await expect(form.getByTestId('unit')).toContainText(unit)
}

async function describe(page: Page, form: Locator) {
  await form.getByLabel('Product Name').fill('Dates & figs, 100% “soft” 🌴')
  await form.getByLabel('Description').fill('Five kilos a box')
  await form.getByLabel('Quantity').fill('1,5')
  await chooseUnit(page, form, 'Tons')
}

test('a request is published with its photos, of which one had to go up twice, and stands in the list', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.open(TRADE)
  const trade = app.screen(TRADE)
  await trade.getByRole('tab', { name: 'Buy Leads' }).click()
  await trade.getByRole('button', { name: 'What would you like to post?' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Post Purchase Request' }).dblclick()
  const form = app.screen(REQUEST)
  const submit = form.getByTestId('submit')

  await submit.click()
  await expect(app.toast).toHaveText('Please enter product name')
  await expect(form.getByRole('alert')).toHaveText([
    'Please enter product name',
    'Please enter procurement request details',
    'Please enter estimated purchase quantity',
    'Select Unit',
    /Please agree/,
  ])

  await describe(page, form)
  await form.getByLabel('Quantity').fill('1,500')
  await expect(form.getByRole('alert').first()).toHaveText('“1,500” can be read in two ways. Please write 1500 or 1.5')
  await form.getByLabel('Quantity').fill('١٫٥')
  await form.getByLabel('Certification Type').fill('ISO, Halal')
  for (const chip of ['OEM', 'ODM', 'Utility Patent', 'Design Patent'])
    await form.getByText(chip, { exact: true }).click()
  await form.getByRole('checkbox', { name: /agree/ }).click()

  sandbox.when('file/upload/image', { delay: 800, times: 1 })
  await choosePhotos(page, form, 'box.png')
  await submit.click()
  await expect(app.toast).toHaveText('Your photos are still uploading. Please wait a moment.')
  const photos = form.getByTestId('upload')
  await expect(photos).toHaveAttribute('data-state', 'sent')
  // one of three is refused, one answered without an address
  for (const event of [{}, { refuse: 'The photo is damaged' }, { data: {} }])
    sandbox.when('file/upload/image', { ...event, times: 1 })
  await choosePhotos(page, form, 'a.png', 'b.png', 'c.png')
  const failed = form.locator('[data-state=failed]')
  await expect(failed).toHaveCount(2)
  // submitting tries both again
  sandbox.when('file/upload/image', { refuse: 'The photo is damaged', times: 2 })
  await submit.click()
  await expect(app.toast).toHaveText('Some photos did not arrive. Please retry or remove them.')
  expect(sandbox.asked('trade-leads/publish')).toEqual([])
  // a tap sends that one again, and no other
  for (const left of [1, 0]) {
    await failed.first().getByRole('button', { name: 'Retry' }).click()
    await expect(failed).toHaveCount(left)
  }
  await photos.last().getByTestId('remove-upload').click()
  await expect(photos).toHaveCount(3)

  sandbox.when('trade-leads/publish', { refuse: 'You can have ten requests at a time', times: 1 })
  await submit.click()
  await expect(app.toast).toHaveText('You can have ten requests at a time')
  await submit.dblclick()
  await expect(app.toast).toHaveText('Submitted Successfully 🎉')
  const [, sent, ...more] = sandbox.asked('trade-leads/publish').map(({ body }) => body)
  expect(more).toEqual([])
  expect(sent).toMatchObject({
    ...{
      type: 'DEMAND',
      productName: 'Dates & figs, 100% “soft” 🌴',
      description: 'Five kilos a box',
      quantity: 1.5,
      unit: 'ton',
    },
    ...{
      certTypes: ['ISO', 'Halal'],
      customization: 'ODM',
      patentTypes: ['utility', 'design'],
      region: 'MY',
      aggred: true,
    },
  })
  expect(new Set(sent!.images).size).toBe(3)
  expect(sandbox.asked('file/upload/image')[0]!.body).toEqual({ module: 'PURCHASE_DEMAND', pid: '8' })

  // what the company still lacks; the form is ready for the next request
  await page.getByRole('button', { name: 'Go to Certification' }).click()
  await expect(app.screen('/pages/tradeLeads/buyer/companyCreate/index')).toBeVisible()
  await page.goBack()
  await expect(form.getByLabel('Product Name')).toHaveValue('')
  await expect(form.getByLabel('Product Name')).toBeInViewport()
  await expect(photos).toHaveCount(0)
  await expect(form.getByRole('alert')).toHaveCount(0)
  await page.goBack()
  const newest = trade.getByTestId('lead').first()
  await expect(newest.getByRole('heading')).toHaveText('Purchase 1.5 Tons Dates & figs, 100% “soft” 🌴')
  await expect(newest).toContainText('Rahman Halal Foods')

  // nobody writes to themselves
  await newest.getByRole('button', { name: 'View Details' }).click()
  const published = app.screen('/pages/tradeLeads/buyer/purchaseDetail/index')
  await expect(published.getByRole('button', { name: 'Save Inquiry' })).toBeVisible()
  await expect(published.getByRole('button', { name: 'Contact Buyer' })).toHaveCount(0)
})

test('without a word about the company the form goes back; who closed the app in the middle finds all of it again', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.open(REQUEST)
  const form = app.screen(REQUEST)
  await describe(page, form)
  sandbox.when('file/upload/image', { delay: 60_000 })
  await choosePhotos(page, form, 'box.png')
  const photo = form.getByTestId('upload')
  await expect(photo).toHaveAttribute('data-state', 'sending')
  await page.waitForTimeout(300)

  sandbox.calm('file/upload/image')
  await app.open(REQUEST)
  await expect(form.getByLabel('Product Name')).toHaveValue('Dates & figs, 100% “soft” 🌴')
  await expect(form.getByTestId('unit')).toContainText('Tons')
  await expect(photo).toHaveAttribute('data-state', 'sent')

  await form.getByRole('checkbox', { name: /agree/ }).click()
  sandbox.when('trade-leads/publish', { data: null })
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Submitted Successfully 🎉')
  await expect(form).toBeHidden()
  await app.open(REQUEST)
  await expect(form.getByTestId('deadline')).toContainText(/\d{4}-/)
  await expect(form.getByLabel('Product Name')).toHaveValue('')
  await expect(photo).toHaveCount(0)
})

test('a photo that Android closed the app behind is in its form, and the user back there', async ({
  app,
  page,
  sandbox,
}) => {
  let isTaking = false
  const photo = { webPath: `${sandbox.url}/static/logo.png`, format: 'jpeg' }
  const deletedFiles: unknown[] = []
  const tellPhone = await simulatePhone(page, 'android', {
    Camera: {
      pickImages: () => ({ photos: [photo] }),
      getPhoto: () => {
        isTaking = true
        return new Promise(() => {})
      },
    },
    Filesystem: {
      // the form does not wait for this
      deleteFile(file: object) {
        deletedFiles.push(file)
        return new Promise(() => {})
      },
    },
  })
  await signIn(app)
  await app.open(REQUEST)
  const form = app.screen(REQUEST)
  const photos = form.getByTestId('upload')
  const addPhoto = async (source: 'Camera' | 'Album') => {
    await form.getByTestId('add-upload').click()
    await page.getByTestId('action-sheet').getByRole('button', { name: source }).click()
  }
  await form.getByLabel('Product Name').fill('Saffron')
  await addPhoto('Album')
  await expect(photos).toHaveAttribute('data-state', 'sent')
  await form.getByRole('button', { name: 'Save Draft' }).click()
  await expect(app.toast).toHaveText('Draft saved')
  await addPhoto('Camera')
  await expect.poll(() => isTaking).toBe(true)

  await app.open()
  // a call that nobody waits for any more ends in the same way
  await tellPhone('App.appRestoredResult', { pluginId: 'SplashScreen', methodName: 'hide', success: true })
  await tellPhone('App.appRestoredResult', {
    pluginId: 'Camera',
    methodName: 'getPhoto',
    success: true,
    data: { ...photo, path: 'file:///storage/emulated/0/Android/data/com.tesmira.app/files/Pictures/1.jpg' },
  })
  await expect(form.getByLabel('Product Name')).toHaveValue('Saffron')
  // with those of the draft
  await expect(photos).toHaveCount(2)
  await expect(photos.last()).toHaveAttribute('data-state', 'sent')
  // Android would keep the camera's file
  await expect.poll(() => deletedFiles).toEqual([{ path: 'Pictures/1.jpg', directory: 'EXTERNAL' }])
  // the draft has the path of its photo on the server
  const server = 'https://server.tesmira.example'
  await page.route(`${server}/**`, route => route.fulfill({ path: 'public/static/logo.png' }))
  await photos.first().getByRole('button', { name: 'Preview' }).click()
  await expect(page.getByTestId('image-preview').locator(`img[src^="${server}/"]`).first()).toBeVisible()
})

test('a draft waits for its user alone, and a deadline that has come since makes room for the next', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.open(REQUEST)
  const form = app.screen(REQUEST)
  await describe(page, form)
  await form.getByTestId('deadline').click()
  await page.getByTestId('date-picker').getByText('Done').click()
  await form.getByRole('button', { name: 'Save Draft' }).click()
  await expect(app.toast).toHaveText('Draft saved')
  await form.getByLabel('Certification Type').fill('ISO')

  sandbox.clockAhead = 40 * 86_400_000
  await page.clock.setFixedTime(Date.now() + sandbox.clockAhead)
  await app.open(REQUEST)
  await expect(form.getByLabel('Product Name')).toHaveValue('Dates & figs, 100% “soft” 🌴')
  await expect(form.getByTestId('deadline')).toContainText(
    await page.evaluate(() => {
      const now = new Date()
      return new Date(Date.UTC(now.getFullYear(), now.getMonth() + 1, now.getDate())).toISOString().slice(0, 10)
    }),
  )

  // the sign-in ends at the last step
  await form.getByRole('checkbox', { name: /agree/ }).click()
  await form.getByLabel('Description').fill('Six kilos a box')
  sandbox.world.tokens.clear()
  await form.getByTestId('submit').click()
  await expect(app.screen(LOGIN)).toBeVisible()
  await app.signIn()
  await expect(form.getByLabel('Description')).toHaveValue('Six kilos a box')
  await expect(form.getByLabel('Product Name')).toHaveValue('Dates & figs, 100% “soft” 🌴')

  sandbox.world.tokens.clear()
  await form.getByTestId('submit').click()
  await app.signIn('13800138000', '86')
  await expect(app.screen(LOGIN)).toBeHidden()
  await app.open(REQUEST)
  await expect(form.getByTestId('unit')).toContainText('Select Unit')
  await expect(form.getByLabel('Product Name')).toHaveValue('')
})

test('a product is published with the photos, the price and the place that the form shows', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.store({ USER_CURRENCY: JSON.stringify({ code: 'MYR', symbol: 'RM', flagUrl: '' }) })
  await app.open(TRADE)
  const trade = app.screen(TRADE)
  await trade.getByRole('tab', { name: 'Sell Offers' }).click()
  await trade.getByRole('button', { name: 'What would you like to post?' }).click()
  // the form stands at once, however long its id takes
  sandbox.when('trade/product/reserve-id', { delay: 2500, times: 1 })
  await page.getByRole('dialog').getByRole('button', { name: 'Post Product' }).click()
  const form = app.screen(PRODUCT)
  const submit = form.getByTestId('submit')
  const photos = (title: string) => groupOf(form, title)

  sandbox.when('file/upload/image', { refuse: 'The photo is damaged', times: 1 })
  await choosePhotos(page, photos('Main Image'), 'main.png')
  await form.getByLabel('Product Name').fill('صابون زيت الزيتون')
  await photos('Main Image').getByRole('button', { name: 'Retry' }).waitFor()
  // submitting sends the failed photo again, and complains only about the others, without waiting for it
  sandbox.when('file/upload/image', { delay: 2000, times: 1 })
  await submit.click()
  await expect(photos('Carousel Images').getByRole('alert')).toBeVisible()
  await expect(photos('Main Image').getByTestId('upload')).toHaveAttribute('data-state', 'sending')
  await expect(photos('Main Image').getByTestId('upload')).toHaveAttribute('data-state', 'sent')
  await expect(photos('Main Image').getByRole('alert')).toHaveCount(0)
  await choosePhotos(page, photos('Carousel Images'), 'a.png', 'b.png')
  await choosePhotos(page, photos('Detail Images'), 'c.png', 'd.png', 'e.png')
  await submit.click()
  await expect(app.toast).toHaveText('Please upload at least 3 slider images')
  await expect(form.getByRole('alert').first()).toBeInViewport()
  await choosePhotos(page, photos('Carousel Images'), 'f.png', 'g.png', 'h.png')
  await expect(photos('Carousel Images').getByTestId('add-upload')).toBeHidden()
  await form.getByLabel('Minimum Order Quantity').fill('0')
  await chooseUnit(page, form, 'Box')

  await form.getByText('Range', { exact: true }).click()
  await form.getByLabel('Minimum Price').fill('12,5')
  await form.getByLabel('Maximum Price').fill('9')
  await form.getByTestId('country').click()
  await page.getByRole('searchbox').fill('jordan')
  await page.getByRole('button', { name: 'Jordan' }).click()
  await form.getByTestId('category').click()
  const categories = app.screen(CATEGORIES)
  await categories.getByRole('button', { name: 'Cosmetics & Skincare' }).click()
  await categories.getByRole('button', { name: 'Soap', exact: true }).click()
  await categories.getByRole('button', { name: 'Rose soap' }).click()
  await expect(form.getByTestId('category')).toContainText('Rose soap')
  // nobody is asked in a currency that they have not chosen
  await submit.click()
  await expect(form.getByRole('alert')).toHaveText('Please select a currency')
  await form.getByTestId('currency').click()
  await page.getByRole('searchbox').fill('usd')
  await page.getByRole('button', { name: '($) USD' }).click()
  await expect(form.getByTestId('currency')).toContainText('$ USD')
  await submit.click()
  await expect(form.getByRole('alert')).toHaveText('The maximum price is below the minimum price')
  await form.getByLabel('Maximum Price').fill('15')
  expect(String(await app.stored('USER_CURRENCY'))).toContain('MYR')

  sandbox.when('trade/product/publish', { lose: true, times: 1 })
  await submit.dblclick()
  await expect(app.toast).toHaveText('Published successfully')
  const [sent, ...more] = sandbox.asked('trade/product/publish').map(({ body }) => body)
  expect(more).toEqual([])
  expect(sent).toMatchObject({
    ...{
      type: 'SUPPLY',
      name: 'صابون زيت الزيتون',
      minOrder: 0,
      unit: 'box',
      priceType: 'range',
      minPrice: '12.5',
      maxPrice: '15',
      currencyCode: 'USD',
    },
    ...{ countryCode: 'JO', cateId: 40102, certTypes: [], customization: '', patentTypes: [], productVideo: '' },
  })
  expect([sent!.sliderImages.length, sent!.detailImages.length]).toEqual([5, 3])
  const uploads = sandbox.asked('file/upload/image').map(({ body }) => body)
  expect(uploads).toHaveLength(10)
  expect(new Set(uploads.map(({ module, productId }) => `${module} ${productId}`)).size).toBe(1)
  expect(sandbox.asked('trade/product/reserve-id')).toHaveLength(1)

  const newest = trade.getByTestId('offer').first()
  await expect(newest).toContainText('صابون زيت الزيتون')
  await expect(newest).toContainText('USD$ 12.5 - 15')

  // the next product is priced in the same currency, but may be made elsewhere
  await app.open(PRODUCT)
  await expect(form.getByTestId('currency')).toContainText('$ USD')
  await expect(form.getByTestId('country')).toHaveText('Select country')
  await expect(form.getByLabel('Product Name')).toHaveValue('')
})

test('a draft of ten photos comes back under what was typed since, and stays after publishing', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.open(PRODUCT)
  const form = app.screen(PRODUCT)
  const photos = form.getByTestId('upload')
  sandbox.when('trade/product/reserve-id', { refuse: 'The numbers are used up' })
  await choosePhotos(page, groupOf(form, 'Detail Images'), ...'abcdefghij'.split('').map(name => `${name}.png`))
  await expect(form.locator('[data-state=failed]')).toHaveCount(10)
  await expect(app.toast).toHaveText('The numbers are used up')
  await form.getByLabel('Product Description').fill('Cold pressed')
  await form.getByRole('button', { name: 'Save Draft' }).click()
  await expect(app.toast).toHaveText('Draft saved')
  await form.getByLabel('Product Description').fill('Cold pressed, 100 g')

  sandbox.calm('trade/product/reserve-id')
  await app.open(PRODUCT)
  await expect(app.toast).toHaveText('Draft Loaded')
  await expect(form.getByLabel('Product Description')).toHaveValue('Cold pressed, 100 g')
  await expect(photos).toHaveCount(10)
  await expect(form.locator('[data-state=sent]')).toHaveCount(10)

  await choosePhotos(page, groupOf(form, 'Main Image'), 'main.png')
  await choosePhotos(page, groupOf(form, 'Carousel Images'), 'x.png', 'y.png', 'z.png')
  await form.getByLabel('Product Name').fill('Olive oil')
  await form.getByLabel('Minimum Order Quantity').fill('12')
  await chooseUnit(page, form, 'Liter')
  await form.getByRole('textbox', { name: 'Unit Price' }).fill('1,500')
  await form.getByTestId('currency').click()
  await page.getByRole('searchbox').fill('jpy')
  await page.getByRole('button', { name: 'JPY' }).click()
  await form.getByTestId('country').click()
  await page.getByRole('button', { name: 'Afghanistan' }).click()
  await form.getByTestId('category').click()
  await page.getByRole('button', { name: 'Dairy & Eggs' }).click()
  await expect(form.locator('[data-state=sent]')).toHaveCount(14)
  sandbox.when('trade/product/publish', { delay: 1500, refuse: 'The price is too high', times: 1 })
  await form.getByTestId('submit').click()
  // left and opened again before the response
  for (const address of [TRADE, PRODUCT]) await page.evaluate(to => (location.hash = to), address)
  await expect(form.getByTestId('submit')).toHaveText('Submit')
  await page.waitForTimeout(300)
  await expect(app.toast).toHaveText('The price is too high', { timeout: 500 })
  expect(sandbox.asked('trade/product/publish')[0]!.body).toMatchObject({
    priceType: 'single',
    minPrice: '1500',
    currencyCode: 'JPY',
  })
  await form.getByText('Negotiable').click()
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Published successfully')
  await expect(form).toBeHidden()
  await app.open(PRODUCT)
  await expect(form.getByLabel('Product Description')).toHaveValue('Cold pressed')
  await expect(photos).toHaveCount(10)
  await expect(form.getByLabel('Product Name')).toHaveValue('')
})

test('a request that is left while the server is slow goes out once, and a refused one comes back as it was', async ({
  app,
  page,
  sandbox,
}) => {
  await signIn(app)
  await app.open(REQUEST)
  const form = app.screen(REQUEST)
  const submit = form.getByTestId('submit')
  const name = form.getByLabel('Product Name')
  const leaveWhileSending = async () => {
    await form.getByRole('checkbox', { name: /agree/ }).click()
    await submit.click()
    await form.getByTestId('back').click()
    await expect(form).toBeHidden()
  }
  await describe(page, form)
  sandbox.when('trade-leads/publish', { delay: 2000, refuse: 'You have ten requests already', times: 1 })
  await leaveWhileSending()
  await page.evaluate(address => (location.hash = address), TRADE)
  await page.evaluate(address => (location.hash = address), REQUEST)
  // until it is known what became of it, no other request can be begun or saved
  await expect(submit).toHaveText('Submitting...')
  await expect(form.locator('[inert]', { has: page.getByLabel('Product Name') })).toBeVisible()
  await expect(form.locator('[inert]', { hasText: 'Save Draft' })).toBeVisible()
  await expect(app.toast).toHaveText('You have ten requests already')
  await expect(submit).toHaveText('Submit for Review')
  await expect(name).toHaveValue('Dates & figs, 100% “soft” 🌴')
  await expect(form.getByLabel('Description')).toHaveValue('Five kilos a box')

  sandbox.when('trade-leads/publish', { delay: 1000, gateway: true })
  await leaveWhileSending()
  await expect(app.toast).toHaveText('Submitted Successfully 🎉')
  await app.open(REQUEST)
  await expect(form.getByTestId('deadline')).toBeVisible()
  await page.waitForTimeout(300)
  await expect(name).toHaveValue('')
  expect(sandbox.asked('trade-leads/publish')).toHaveLength(2)
})

test('categories that fail to come are asked for again; one on the third level is chosen, whatever lies beneath', async ({
  app,
  sandbox,
}) => {
  await signIn(app)
  await app.open(PRODUCT)
  const form = app.screen(PRODUCT)
  const leaf = (id: number, cateName: string, children: object[] = []) => ({ id, cateName, children })
  sandbox.when('trade/cate/tree', { refuse: 'The market is being tidied', times: 1 })
  await form.getByTestId('category').click()
  const categories = app.screen(CATEGORIES)
  await expect(categories.getByRole('alert')).toContainText('The market is being tidied')
  sandbox.when('trade/cate/tree', {
    data: [leaf(1, 'Tools'), leaf(2, 'طعام', [leaf(3, 'Fruit', [leaf(4, 'Dates', [leaf(5, 'Medjool')])])])],
  })
  await categories.getByRole('button', { name: 'Retry' }).click()
  await categories.getByRole('button', { name: 'طعام' }).click()
  await categories.getByRole('button', { name: 'Fruit' }).click()
  await categories.getByRole('button', { name: 'طعام' }).click()
  await expect(categories.getByRole('button', { name: 'Fruit' })).toBeHidden()
  await categories.getByRole('button', { name: 'طعام' }).click()
  await categories.getByRole('button', { name: 'Dates' }).dblclick()
  await expect(form.getByTestId('category')).toContainText('Dates')
  await expect(form).toBeVisible()
})
