import type { Locator, Page } from '@playwright/test'
import { expect, test } from './app'

const DOT = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
  'base64',
)

async function choosePhotos(page: Page, button: Locator, ...names: string[]) {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button.click()])
  await chooser.setFiles(names.map(name => ({ name, mimeType: 'image/png', buffer: DOT })))
}

test('a new restaurant is made once, though answers are lost, a photo fails and the user taps twice', async ({
  app,
  context,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/restaurants/restaurant_add/index')
  const form = app.screen('/pages/restaurants/restaurant_add/index')
  const submit = form.getByTestId('submit')

  await submit.click()
  await expect(app.toast).toHaveText('Please upload storefront photo')
  await expect(form.getByRole('alert')).toHaveText([
    'Please upload storefront photo',
    'Please enter the restaurant name',
    'Please enter the restaurant address',
  ])

  await form.getByTestId('photo-guide').click()
  await choosePhotos(page, page.getByRole('button', { name: 'Open Album' }), 'front.png', 'door.png')
  await form.getByLabel('Please enter the restaurant name').fill('Salt & Pepper 100% 🌶')
  await form.getByLabel('Please enter the restaurant address').fill('1 Jalan Ampang')
  await form.getByRole('button', { name: 'Add Phone' }).click()
  await form.getByText('Merchant Information').click()
  await submit.click()
  await expect(form.getByRole('alert')).toHaveText('Please fill in the complete phone number')
  await form.getByRole('button', { name: /region code/ }).click()
  await page.getByRole('searchbox').fill('malays')
  await page.getByRole('button', { name: 'Malaysia (+60)' }).click()
  await form.getByLabel('Please enter contact number').fill('٠١٢ 345')
  await form.getByRole('button', { name: 'Add Phone' }).click()
  // phones copy a contact's number with an invisible character in front
  await form.getByLabel('Please enter contact number').last().fill('\u202A+49 (0) 30 / 123 45 67')
  await form.getByRole('button', { name: 'Add Categories' }).click()
  await page.getByText('Middle Eastern').click()
  await page.getByText('Arab', { exact: true }).click()
  await page.getByRole('button', { name: 'Done' }).click()
  await expect(form.getByText('Middle Eastern - Arab')).toBeVisible()

  sandbox.when('restaurant/add/v1', { delay: 300, lose: true, times: 1 })
  sandbox.when('restaurant/upload/images', { refuse: 'Too dark', times: 1 })
  sandbox.when('restaurant/upload/images', { lose: true, times: 2 })
  await submit.dblclick()
  await expect(app.toast).toHaveText('Photo upload failed, please try again')
  await expect(form.getByLabel('Please enter the restaurant name')).toHaveValue('Salt & Pepper 100% 🌶')
  await submit.click()
  await expect(app.toast).toHaveText('Submitted Successfully')

  expect(sandbox.asked('restaurant/add/v1').map(({ body }) => body)).toEqual([
    {
      name: 'Salt & Pepper 100% 🌶',
      restaurantTypes: [22],
      is24Hours: false,
      businessHours: [{ start: '10:00', end: '22:30' }],
      country: { phoneCode: '86', flagUrl: '/static/flags/cn.png', code: 'CN' },
      phoneNumbers: [
        { flagUrl: '/static/flags/my.png', phoneCode: '60', phone: '012 345', remark: '' },
        // typed with its own calling code
        { flagUrl: '/static/flags/de.png', phoneCode: '49', phone: '(0) 30 / 123 45 67', remark: '' },
      ],
      address: '1 Jalan Ampang',
      latitude: 3.139,
      longitude: 101.687,
    },
  ])
  const uploads = sandbox.asked('restaurant/upload/images')
  expect(uploads.map(({ body }) => body.type)).toEqual(Array(3).fill('add_restaurant'))
  expect(new Set(uploads.map(({ body }) => body.rid)).size).toBe(1)
  expect(uploads[2]!.files.files!.name).toBe(uploads[0]!.files.files!.name)

  // ready for the next one, of the same kind
  await expect(form.getByLabel('Please enter the restaurant name')).toHaveValue('')
  await expect(form.getByTestId('photo-guide')).toBeVisible()
  await expect(form.getByText('Middle Eastern - Arab')).toBeVisible()
  await expect(form.getByRole('alert')).toHaveCount(0)

  // but without the position of the last one, also if the phone cannot be located
  const addNext = async (name: string) => {
    await form.getByTestId('photo-guide').click()
    await choosePhotos(page, page.getByRole('button', { name: 'Open Album' }), 'front.png')
    await form.getByLabel('Please enter the restaurant name').fill(name)
    await form.getByLabel('Please enter the restaurant address').fill('2 Jalan Ampang')
    await submit.click()
  }
  const getLatitudes = () => sandbox.asked('restaurant/add/v1').map(({ body }) => body.latitude)
  await context.setGeolocation({ latitude: 3.2, longitude: 101.6 })
  await addNext('Salt & Honey')
  await expect.poll(getLatitudes).toEqual([3.139, 3.2])
  // this one is submitted before the phone is located
  await page.evaluate(() => {
    const geolocation: Partial<Geolocation> = navigator.geolocation
    geolocation.getCurrentPosition = (...request) => {
      delete geolocation.getCurrentPosition
      addEventListener('located', () => navigator.geolocation.getCurrentPosition(...request), { once: true })
    }
  })
  await addNext('Salt & Lemon')
  await expect(form.getByLabel('Please enter the restaurant name')).toHaveValue('')
  await page.evaluate(() => dispatchEvent(new Event('located')))
  await page.waitForTimeout(200)
  await context.clearPermissions()
  await addNext('Salt & Mint')
  await expect.poll(getLatitudes).toEqual([3.139, 3.2, '', ''])
})

test('a calling code that was typed before the countries have loaded gets its own field', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('public/country/list', { drop: true })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/restaurants/restaurant_add/index')
  await page.getByRole('button', { name: 'Add Phone' }).click()
  const phone = page.getByLabel('Please enter contact number')
  await phone.fill('+60 3-2161 8888')
  await phone.blur()
  sandbox.calm('public/country/list')
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(page.getByRole('button', { name: /region code/ })).toHaveText('+60')
  await expect(phone).toHaveValue('3-2161 8888')
})

test('a review is sent once with its photos, and what was typed stays when the server refuses', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open('/pages/restaurants/comment_add/index?rid=501')
  const form = app.screen('/pages/restaurants/comment_add/index')
  const submit = form.getByTestId('submit')
  const comment = form.getByLabel('Please write your honest review')

  await expect(form.getByText('Per Person ¥')).toBeVisible()
  await comment.fill('Crisp, fresh & fair')
  for (const [row, stars] of [
    ['Food', 4],
    ['Service', 5],
  ] as const)
    await form
      .getByRole('radiogroup', { name: row })
      .getByRole('radio')
      .nth(stars - 1)
      .click()
  await submit.click()
  await expect(app.toast).toHaveText('Please rate Environment')
  await form.getByRole('radiogroup', { name: 'Environment' }).getByRole('radio').nth(4).click()
  await form.getByLabel('Per Person').fill('5')
  await form.getByLabel('Per Person').blur()
  await expect(app.toast).toHaveText('Corrected to 10')
  await form.getByTestId('add-upload').click()
  await choosePhotos(page, page.getByTestId('action-sheet').getByRole('button').nth(1), 'soup.png')

  sandbox.when('restaurant/review/add', { refuse: 'E-4711', times: 1 })
  await submit.click()
  await expect(app.toast).toHaveText('Submission failed, please try again')
  await expect(comment).toHaveValue('Crisp, fresh & fair')

  // it arrives, though a gateway answers
  sandbox.when('restaurant/review/add', { gateway: true, times: 1 })
  sandbox.when('restaurant/review/upload/images', { refuse: 'Too dark', times: 1 })
  sandbox.when('restaurant/review/upload/images', { lose: true, times: 1 })
  await submit.dblclick()
  await expect(app.toast).toHaveText('Photo upload failed, please try again')
  await submit.dblclick()
  await expect(app.toast).toHaveText('Submitted successfully')
  await expect(form).toBeHidden()
  const [, ...sent] = sandbox.asked('restaurant/review/add')
  expect(sent.map(({ body }) => body)).toEqual([
    {
      rid: '501',
      score: 5,
      foodScore: 4,
      serviceScore: 5,
      environmentScore: 5,
      content: 'Crisp, fresh & fair',
      avgPrice: 10,
      type: 0,
      parentId: null,
      recommend: null,
    },
  ])
  expect(sandbox.asked('restaurant/review/upload/images').map(({ body }) => body.type)).toEqual(['comment', 'comment'])
})

test('a review whose photos failed is restored after a restart, and only the missing photos are sent', async ({
  app,
  page,
  sandbox,
}) => {
  const ADDRESS = '/pages/restaurants/comment_add/index?rid=501'
  const UPLOAD = 'restaurant/review/upload/images'
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) })
  await app.open(ADDRESS)
  const form = app.screen('/pages/restaurants/comment_add/index')
  const photos = form.getByTestId('upload')
  await form.getByTestId('add-upload').click()
  await choosePhotos(page, page.getByTestId('action-sheet').getByRole('button').nth(1), 'front.png', 'door.png')
  await form.getByLabel('Please write your honest review').fill('Salt & Pepper')
  for (const row of ['Food', 'Service', 'Environment'])
    await form.getByRole('radiogroup', { name: row }).getByRole('radio').nth(3).click()
  await expect(photos.locator('img')).toHaveCount(2)
  sandbox.when(UPLOAD, { refuse: 'Too dark', times: 1 })
  await form.getByTestId('submit').click()
  await expect(app.toast).toHaveText('Photo upload failed, please try again')

  // closed again while the missing photo is being sent
  sandbox.when(UPLOAD, { delay: 60_000 })
  await app.open(ADDRESS)
  await form.getByRole('button', { name: 'Upload Images' }).click()
  await expect.poll(() => sandbox.asked(UPLOAD).length).toBe(3)
  sandbox.calm(UPLOAD)

  await app.open(ADDRESS)
  await expect(photos.locator('img')).toHaveCount(2)
  await expect(form.getByLabel('Please write your honest review')).toHaveValue('Salt & Pepper')
  await form.getByRole('button', { name: 'Upload Images' }).click()
  await expect(app.toast).toHaveText('Submitted successfully')
  expect(sandbox.asked('restaurant/review/add')).toHaveLength(1)
  const names = sandbox.asked(UPLOAD).map(({ files }) => files.files!.name)
  expect(names).toHaveLength(4)
  expect(new Set(names)).toEqual(new Set(['front.jpg', 'door.jpg']))
  expect(await app.toasts()).toHaveLength(1)

  await app.open(ADDRESS)
  await expect(form.getByTestId('submit')).toBeVisible()
  await expect(photos).toHaveCount(0)
})
