import { App, expect, test } from './app'
import { simulatePhone, throwPluginError } from './phone'

const CHECKOUT = '/pages/users/order_confirm/index'
const LIST = '/pages/users/user_address_list/index'
const FORM = '/pages/users/user_address/index'
const SAVE = 'address/edit'

const list = (app: App) => app.screen(LIST)
const form = (app: App) => app.screen(FORM)
const rows = (app: App) => list(app).getByTestId('address')
const save = (app: App) => form(app).getByTestId('submit')
const sheet = (app: App) => app.page.getByRole('dialog')

async function fillIn(app: App, name: string) {
  await form(app).getByLabel('Enter Name').focus()
  // the keyboards of Android keep the last word open, also when "Next" is pressed
  const keyboard = await app.page.context().newCDPSession(app.page)
  await keyboard.send('Input.imeSetComposition', { text: name, selectionStart: name.length, selectionEnd: name.length })
  await form(app).getByLabel('Enter Name').press('Enter')
  await expect(form(app).getByLabel('Enter Contact Number')).toBeFocused()
  await form(app).getByRole('textbox', { name: 'Select Country/Region Code' }).fill('60')
  await form(app).getByLabel('Enter Contact Number').fill('012-345 6789')
  await form(app).getByTestId('region').click()
  await sheet(app).getByText('Selangor').click()
  await sheet(app).getByText('Petaling Jaya').click()
  await sheet(app).getByText('Done').click()
  await expect(form(app).getByTestId('region')).toHaveText('Selangor, Petaling Jaya, Damansara')
  await form(app).getByLabel('Enter Detail Address').fill('18-3 Jalan SS 21/37, Damansara Utama')
}

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
})

test('from the checkout a new address is written, and the order goes there: in the one checkout that there is', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open('/pages/goods_details/index?id=1')
  const product = app.screen('/pages/goods_details/index')
  await product.getByTestId('buy').click()
  await product.getByRole('spinbutton').fill('2')
  // sooner it would be a double tap, which does not buy
  await page.waitForTimeout(400)
  await product.getByTestId('buy').click()
  const place = app.screen(CHECKOUT).getByTestId('place')
  await expect(place).toContainText('Amina Rahman')
  await place.click()
  await sheet(app).getByRole('button', { name: 'Add New Address' }).click()
  await list(app).getByTestId('add').click()
  await fillIn(app, 'Mohammed Al-Farouq')
  sandbox.when(SAVE, { delay: 300 })
  await save(app).dblclick()
  await expect(app.toast).toHaveText('Address added')
  await expect(place).toContainText('Mohammed Al-Farouq')
  expect(sandbox.asked(SAVE).map(({ body }) => body)).toEqual([
    {
      id: 0,
      realName: 'Mohammed Al-Farouq',
      phone: '+60123456789',
      address: { province: 'Selangor', city: 'Petaling Jaya', district: 'Damansara', cityId: 201 },
      detail: '18-3 Jalan SS 21/37, Damansara Utama',
      isDefault: false,
    },
  ])

  // one that is there already
  await place.click()
  await sheet(app).getByRole('button', { name: 'Add New Address' }).click()
  await rows(app).filter({ hasText: 'مريم' }).click()
  await expect(place).toContainText('مريم')
  await expect(page.locator(`[data-page="${CHECKOUT}"]`)).toHaveCount(1)
  await page.goBack()
  await expect(product).toBeVisible()
})

test('the form names what is wrong, keeps what was typed, and a refused address can be sent again', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(LIST)
  await list(app).getByTestId('add').click()
  await save(app).click()
  await expect(form(app).getByRole('alert')).toHaveText([
    'Enter Name',
    'Enter Contact Number',
    'Please select the region',
    'Enter Detail Address',
  ])
  await fillIn(app, 'Aisha')
  await form(app).getByLabel('Enter Contact Number').fill('12')
  await expect(form(app).getByRole('alert')).toHaveText(['Please enter a valid phone number'])
  await form(app).getByLabel('Enter Contact Number').fill('123456789')
  sandbox.when(SAVE, { refuse: 'We are taking a rest', times: 1 })
  await save(app).click()
  await expect(app.toast).toHaveText('We are taking a rest')
  // it can be finished at a checkout, and in the list
  await page.evaluate(address => void (location.hash = address), `${FORM}?preOrderNo=7`)
  await expect(form(app).getByLabel('Enter Name')).toHaveValue('Aisha')
  await page.evaluate(address => void (location.hash = address), LIST)
  await list(app).getByTestId('add').click()
  await expect(form(app).getByLabel('Enter Name')).toHaveValue('Aisha')
  // kept, though its answer is lost: a second attempt would keep it twice
  sandbox.when(SAVE, { lose: true, times: 1 })
  await save(app).click()
  await expect(app.toast).toHaveText('Address added')
  await expect(rows(app).filter({ hasText: 'Aisha' })).toHaveCount(1)
})

test('an address is changed, made the default one, and deleted only after a question', async ({ app, sandbox }) => {
  sandbox.when('address/detail/3', { refuse: 'Not now', times: 1 })
  await app.open(LIST)
  const card = (name: string) => list(app).getByRole('article').filter({ hasText: name })
  await card('李明').getByRole('button', { name: 'Edit' }).click()
  await save(app).click()
  await form(app).getByTestId('retry').click()
  await expect(form(app).getByLabel('Enter Contact Number')).toHaveValue('13800138000')
  const name = form(app).getByLabel('Enter Name')
  await name.fill('李明明')
  // opened again while it is being saved
  sandbox.when(SAVE, { delay: 1500, times: 1 })
  await save(app).click()
  await form(app).getByTestId('back').click()
  await expect(form(app)).toBeHidden()
  await card('李明').getByRole('button', { name: 'Edit' }).click()
  await expect(name).toHaveValue('李明明')
  await form(app).getByTestId('back').click()
  await expect(card('李明明')).toBeVisible()
  expect(sandbox.asked(SAVE).map(({ body }) => body)).toMatchObject([
    { id: 3, phone: '13800138000', address: { province: '陕西省', city: '西安市', district: '莲湖区' } },
  ])

  const isDefault = (name: string) => card(name).getByRole('radio')
  sandbox.when('address/default/set', { refuse: 'Try again later', times: 1 })
  await isDefault('李明明').click()
  await expect(app.toast).toHaveText('Try again later')
  await expect(isDefault('Amina')).toBeChecked()
  // the server has the new one although its response is lost
  sandbox.when('address/default/set', { lose: true, times: 1 })
  await isDefault('李明明').click()
  await expect(app.toast).toContainText('Network error')
  await expect(isDefault('李明明')).toBeChecked()
  await expect(isDefault('Amina')).not.toBeChecked()

  const remove = card('Amina').getByRole('button', { name: 'Delete' })
  await remove.click()
  await app.page.getByTestId('modal-cancel').click()
  sandbox.when('address/del', { refuse: 'Still needed', times: 1 })
  for (const [answer, left] of [
    ['Still needed', 1],
    ['Deleted successfully', 0],
  ] as const) {
    await remove.click()
    await app.page.getByTestId('modal-confirm').click()
    await expect(app.toast).toHaveText(answer)
    await expect(card('Amina')).toHaveCount(left)
  }
  // the button that had the focus has gone with its row
  await expect(list(app).getByRole('heading', { level: 1 })).toBeFocused()
  expect(sandbox.asked('address/del')).toHaveLength(2)
})

test('the street can be taken from where the phone is; without regions no picker opens, and nothing empty is kept', async ({
  app,
  context,
  page,
  sandbox,
}) => {
  sandbox.when('public/city/tree', { change: () => [] })
  await app.open(FORM)
  await form(app).getByTestId('region').click()
  await expect(app.toast).toHaveText('Nothing here yet')
  await expect(sheet(app)).toHaveCount(0)
  expect(await app.stored('cityList')).toBeUndefined()
  sandbox.calm('public/city/tree')
  await form(app).getByTestId('region').click()
  await expect(sheet(app).getByText('Selangor')).toBeVisible()
  await sheet(app).getByText('Cancel').click()

  sandbox.when('places/near', { change: () => [{ address: '陕西省西安市莲湖区北院门街 86 号' }] })
  await form(app).getByTestId('near').click()
  await sheet(app).getByRole('button', { name: '北院门街' }).click()
  await expect(form(app).getByLabel('Enter Detail Address')).toHaveValue('北院门街 86 号')

  // the streets are not offered on another page
  sandbox.when('places/near', { delay: 2500, times: 1 })
  const requested = page.waitForRequest(/places\/near/)
  await form(app).getByTestId('near').click()
  const streets = await requested
  await page.goBack()
  await streets.response()
  await page.waitForTimeout(300)
  await expect(sheet(app)).toHaveCount(0)

  await app.open(FORM)
  await context.clearPermissions()
  await form(app).getByTestId('near').click()
  await expect(app.toast).toHaveText('Location failed, please try again')
})

test('a phone takes the street from its own system, and says when that knows none', async ({ app, page, sandbox }) => {
  const place = { thoroughfare: '北院门街', subThoroughfare: '86', subLocality: '莲湖区', locality: '西安市' }
  let known: object[] = [place, place, { locality: '西安市' }]
  await simulatePhone(page, 'android', {
    Geolocation: {
      checkPermissions: () => ({ location: 'granted', coarseLocation: 'granted' }),
      getCurrentPosition: () => ({
        timestamp: Date.now(),
        coords: { latitude: 34.2652, longitude: 108.9376, accuracy: 5 },
      }),
    },
    NativeGeocoder: {
      reverseGeocode: () =>
        known.length ? { addresses: known } : throwPluginError('Geocoder is not present on this device/emulator.'),
    },
  })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open(FORM)
  await form(app).getByTestId('near').click()
  const street = sheet(app).getByRole('button', { name: '北院门街' })
  await expect(street).toHaveText('北院门街 86, 莲湖区, 西安市')
  await street.click()
  await expect(form(app).getByLabel('Enter Detail Address')).toHaveValue('北院门街 86')
  known = []
  await form(app).getByTestId('near').click()
  await expect(app.toast).toHaveText('Nothing here yet')
  expect(sandbox.asked('places/near')).toEqual([])
})
