import { expect, test } from './app'

const INFO = '/pages/users/user_info/index'
const PICTURE = { name: 'me.png', mimeType: 'image/png', buffer: Buffer.from('iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==', 'base64') }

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
  expect(sandbox.asked('merchant/modify').map(({ body }) => body)).toEqual([{ companyName: 'Rahman & Daughters' }, { companyName: 'Rahman & Daughters' }])
})

test('a new picture is shown when the server has it, and the old one when it does not', async ({ app, page, sandbox }) => {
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
})

test('the present phone is verified before it changes; an account without phone and e-mail binds its first', async ({ app, page, sandbox }) => {
  // nobody is asked to bind what they have, not even while the record is on its way
  await app.store({ USER_INFO: {} })
  sandbox.when('user', { delay: 1000 })
  await app.open(INFO)
  await expect(app.screen(INFO)).toBeVisible()
  await expect(page.getByText(/^Bind/)).toHaveCount(0)
  await page.getByRole('button', { name: 'Phone +60 123456789' }).click()
  await expect(app.screen('/pages/common/verify/index')).toBeVisible()

  sandbox.when('user', { data: { uid: 1, nickname: 'Amina' } })
  await app.open(INFO)
  await expect(page.getByRole('button', { name: 'Password' })).toHaveCount(0)
  await page.getByRole('button', { name: 'Bind Email' }).click()
  await app.screen('/pages/common/bind/index').getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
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
