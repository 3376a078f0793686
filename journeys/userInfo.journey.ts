import type { Page } from '@playwright/test'
import { expect, test } from './app'

const INFO = '/pages/users/user_info/index'
const ADDRESSES = '/pages/users/user_address_list/index'
const PICTURE = {
  name: 'me.png',
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
}

/** Whatever the phone holds, as one text. */
const everythingStored = (page: Page) =>
  page.evaluate(async () => {
    const answer = <T>(request: IDBRequest<T>) =>
      new Promise<T>(resolve => (request.onsuccess = () => resolve(request.result)))
    const found: unknown[] = []
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await answer(indexedDB.open(name))
      for (const store of database.objectStoreNames)
        found.push(await answer(database.transaction(store).objectStore(store).getAll()))
      database.close()
    }
    return JSON.stringify(found)
  })

test.beforeEach(async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record })
  await app.open(INFO)
})

test('a field is saved, and what was typed outlives a refusal', async ({ app, page, sandbox }) => {
  await page.getByRole('button', { name: 'Name: Rahman Halal Foods' }).click()
  const input = page.getByPlaceholder('Please enter company name')
  const confirm = page.getByRole('button', { name: 'Confirm' })
  await input.fill('   ')
  await confirm.click()
  await expect(app.toast).toHaveText('Name cannot be empty')

  sandbox.when('merchant/modify', { refuse: 'This name is taken', times: 1 })
  await input.fill(' Rahman & Daughters ')
  await confirm.click()
  await expect(app.toast).toHaveText('This name is taken')
  await input.press('Enter')
  await expect(page.getByRole('button', { name: 'Name: Rahman & Daughters' })).toBeVisible()
  expect(sandbox.asked('merchant/modify').map(({ body }) => body)).toEqual([
    { companyName: 'Rahman & Daughters' },
    { companyName: 'Rahman & Daughters' },
  ])

  await page.getByRole('button', { name: /^Phone: / }).click()
  await page.getByPlaceholder('Please enter contact phone').fill('٠١٢٣٤٥٦٧٨٩')
  await confirm.click()
  await expect.poll(() => sandbox.asked('merchant/user/modify')[0]?.body).toEqual({ contactPhone: '0123456789' })

  // the sheet can be closed while the server is slow
  sandbox.when('merchant/modify', { delay: 2000, times: 1 })
  const row = page.getByRole('button', { name: /^Name: / })
  await row.click()
  await input.fill('Rahman Family')
  await confirm.click()
  // what is typed now would not be sent
  await expect(page.locator('[inert]').getByPlaceholder('Please enter company name')).toBeVisible()
  await page.getByTestId('close').click()
  await expect(input).toBeHidden()
  await row.click()
  await expect(input).toHaveValue('Rahman Family')
})

test('a new picture is shown when the server has it, and the old one when it does not', async ({
  app,
  page,
  sandbox,
}) => {
  const avatar = page.getByTestId('avatar').locator('img')
  const choose = async () => {
    await page.getByTestId('avatar').click()
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Album' }).click()
    await (await chooser).setFiles(PICTURE)
  }
  const before = await avatar.getAttribute('src')
  sandbox.when('user/edit', { refuse: 'Please choose a photo of yourself', times: 1 })
  await choose()
  await expect(app.toast).toHaveText('Please choose a photo of yourself')
  await expect(avatar).toHaveAttribute('src', before!)

  await choose()
  await expect(app.toast).toHaveText('Avatar updated successfully')
  const address = sandbox.asked('user/edit')[1]!.body.avatar as string
  await expect(avatar).toHaveAttribute('src', address)
  expect(await app.stored('USER_INFO')).toMatchObject({ avatar: address })
  expect(Object.keys(sandbox.asked('upload/image')[0]!.files)).toEqual(['multipart'])

  // another one can be chosen while this is being saved, and the last one wins
  sandbox.when('user/edit', { delay: 2000, times: 1 })
  const firstSaved = page.waitForResponse('**/user/edit')
  await choose()
  await expect.poll(() => sandbox.asked('user/edit').length).toBe(3)
  await choose()
  expect((await firstSaved).request().postDataJSON()).toEqual(sandbox.asked('user/edit')[2]!.body)
  await expect.poll(() => sandbox.asked('user/edit').length).toBe(4)
  await expect(avatar).toHaveAttribute('src', sandbox.asked('user/edit')[3]!.body.avatar as string)
})

test('the present phone is verified before it changes; an account without phone and e-mail binds its first', async ({
  app,
  page,
  sandbox,
}) => {
  // nobody is asked to bind what they have, not even while the record is on its way
  await app.store({ USER_INFO: {} })
  sandbox.when('user', { delay: 3000 })
  await app.open(INFO)
  // by now the record would be on view as well
  await expect(page.getByRole('button', { name: 'Name: Rahman Halal Foods' })).toBeVisible()
  expect(await page.getByText(/^Bind/).count()).toBe(0)
  await page.getByRole('button', { name: 'Phone +60 123456789' }).click()
  await expect(app.screen('/pages/common/verify/index')).toBeVisible()

  sandbox.when('user', { data: { uid: 1, nickname: 'Amina' } })
  await app.open(INFO)
  const bindEmail = page.getByRole('button', { name: 'Bind Email' })
  await expect(bindEmail).toBeVisible()
  expect(await page.getByRole('button', { name: 'Password' }).count()).toBe(0)
  await bindEmail.click()
  await app.screen('/pages/common/bind/index').getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('the record of another user is neither shown nor stored, and nobody gets a code through it', async ({
  app,
  page,
  sandbox,
}) => {
  const other = { ...sandbox.world.person(2)!.record, nickname: 'Somebody else' }
  sandbox.when('user', { data: other })
  await app.open(INFO)
  await page.getByRole('button', { name: 'Phone +60 123456789' }).click()
  await expect(app.screen('/pages/common/verify/index').getByRole('alert')).toContainText('Loading failed')
  expect(sandbox.asked('auth/verify/send-code')).toEqual([])
  expect(await app.stored('USER_INFO')).toMatchObject({ uid: 1 })
})

test('logging out needs the server, except when it has ended the sign-in already', async ({ app, page, sandbox }) => {
  const logOut = async () => {
    await page.getByRole('button', { name: 'Log Out' }).click()
    await page.getByTestId('modal-confirm').click()
  }
  sandbox.when('user/logout', { drop: true })
  await logOut()
  await expect(app.toast).toHaveText('Logout Failed')
  expect(await app.stored('LOGIN_STATUS_TOKEN')).toBeTruthy()

  sandbox.when('user/logout', { refuse: 'Your sign-in has ended', code: 410000 })
  await logOut()
  await expect(app.screen('/pages/index/index')).toBeVisible()
  expect(await app.stored('LOGIN_STATUS_TOKEN')).toBeUndefined()
})

test('a guest finds nothing of the user: it waits for them where the sign-in ended, and where they logged out', async ({
  app,
  page,
  sandbox,
}) => {
  const FEEDBACK = '/pages/users/feedback/index'
  const TRADER = '/pages/survey/trader/index'
  const go = (address: string) => page.evaluate(to => (location.hash = to), address)
  const subject = app.screen(FEEDBACK).getByLabel(/Briefly describe/)
  const company = app.screen(TRADER).getByLabel('Company name')
  const see = async (typed: string, name: string) => {
    await go(FEEDBACK)
    await expect(subject).toHaveValue(typed)
    await go(TRADER)
    await expect(company).toHaveValue(name)
  }

  await app.open('/pages/message/list')
  await app.screen('/pages/message/list').getByTestId('conversation').first().click()
  await expect(app.screen('/pages/message/chat')).toBeVisible()
  await go(FEEDBACK)
  await subject.fill('My parcel to Jalan Ampang')
  await page.goBack()
  await go(TRADER)
  await company.fill('Rahman Halal Foods')
  await page.goBack()
  await see('My parcel to Jalan Ampang', 'Rahman Halal Foods')

  await page.goBack()

  // the server ends the sign-in; whoever comes back without one sees none of it, not even on the page that is open
  sandbox.world.tokens.clear()
  await go(ADDRESSES)
  await expect.poll(() => app.stored('LOGIN_STATUS_TOKEN')).toBeUndefined()
  await page.goBack()
  await expect(page.getByText('Sign in to see this page')).toBeVisible()
  await expect(subject).toBeHidden()
  await see('', '')
  await go(FEEDBACK)
  await subject.fill('Nobody’s words')
  await app.screen(FEEDBACK).getByTestId('back').click()
  await go(INFO)
  await app.signIn()
  await expect(app.screen(INFO)).toBeVisible()
  await see('My parcel to Jalan Ampang', 'Rahman Halal Foods')
  await go('/pages/travels/travel_product_album/index?productCode=1')
  await expect.poll(() => everythingStored(page)).toContain('Cappadocia')

  const logOut = async () => {
    await go(INFO)
    await app.screen(INFO).getByRole('button', { name: 'Log Out' }).click()
    await page.getByTestId('modal-confirm').click()
    await expect(app.screen('/pages/index/index')).toBeVisible()
  }
  await logOut()
  await see('', '')
  expect(await everythingStored(page)).not.toMatch(/Jalan Ampang|Amina|Yusuf|123456789|Cappadocia/i)
  await go(ADDRESSES)
  await app.signIn('13800138000', '86')
  await expect(app.screen(ADDRESSES)).toBeVisible()
  await see('', '')
  await logOut()
  await go(ADDRESSES)
  await app.signIn()
  await expect(app.screen(ADDRESSES)).toBeVisible()
  await see('My parcel to Jalan Ampang', 'Rahman Halal Foods')
})
