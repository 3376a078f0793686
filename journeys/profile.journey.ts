import { expect, test } from './app'
import { overrideSettings } from './phone'

const PROFILE = '/pages/user/index'
const LOGIN = '/pages/users/login/index'

test('signed out, the tab shows what there is and leads to the sign-in', async ({ app, page, sandbox }) => {
  await app.open(PROFILE)
  const tab = app.screen(PROFILE)
  await expect(tab.getByRole('button', { name: '0 Points' })).toBeDisabled()
  await expect.poll(() => app.stored('cityList')).toHaveLength(5)
  for (const name of ['Click to login', 'Login Now', 'Feedback']) {
    await tab.getByRole('button', { name }).click()
    await expect(app.screen(LOGIN)).toBeVisible()
    await page.goBack()
    await expect(app.screen(LOGIN)).toBeHidden()
  }
  expect(sandbox.calls.filter(({ path }) => path.startsWith('user'))).toEqual([])
})

test('signed in, the tab asks again for a menu that failed, and the support is reached without a list of agents', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.when('user/menu', { refuse: 'Busy', times: 1 })
  sandbox.when('user/service/list', { delay: 60_000 })
  await overrideSettings(page, { SUPPORT_UID: '' })
  sandbox.when('user', { refuse: 'Busy', times: 2 })
  await app.open(PROFILE)
  const tab = app.screen(PROFILE)
  // what could not be loaded is not called nothing
  await expect(tab.getByRole('button', { name: '– Points' })).toBeVisible()
  sandbox.when('user/menu', { refuse: 'Busy', times: 1 })
  await tab.getByTestId('retry').click()
  await expect(tab.getByRole('heading', { name: 'Amina Rahman' })).toBeVisible()
  await expect(tab.getByRole('button', { name: '1,280 Points' })).toBeVisible()
  await expect(tab.getByTestId('failed')).toContainText('Busy')

  sandbox.when('user/menu', {
    data: {
      routine_my_menus: [
        { name: 'Help', pic: '/pictures/icon/star~20.jpg', url: '/pages/helpCenter/index' },
        { name: 'Support', pic: '/pictures/icon/headset~20.jpg', url: '/pages/service/index' },
      ],
    },
  })
  await tab.getByRole('button', { name: 'Feedback' }).click()
  const chat = app.screen('/pages/message/chat')
  await chat.getByRole('textbox').fill('My booking is missing')
  await chat.getByRole('button', { name: 'Send', exact: true }).click()
  await expect.poll(() => sandbox.asked('message/send')).toHaveLength(1)
  await page.goBack()
  await tab.getByRole('button', { name: 'Help' }).click()
  await expect(app.screen('/pages/helpCenter/index')).toBeVisible()
  await page.goBack()
  await expect(tab.getByRole('button', { name: 'Support' })).toHaveCount(0)
  await expect(tab.getByRole('button', { name: 'Feedback' }).locator('img')).toHaveAttribute('src', /headset/)
})

test('a sign-in that the server has ended leaves the tab as it is signed out, and opens no screen', async ({
  app,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: 'ended', UID: 1, USER_INFO: sandbox.world.person(1)!.record })
  await app.open(PROFILE)
  const tab = app.screen(PROFILE)
  await expect(tab.getByRole('button', { name: 'Click to login' })).toBeVisible()
  await tab.getByTestId('settings').click()
  await app.screen('/pages/user/settings/index').getByTestId('back').click()
  await expect(tab.getByRole('button', { name: '0 Points' })).toBeDisabled()
  await expect(app.screen(LOGIN)).toBeHidden()
  expect(sandbox.asked('user')).toHaveLength(1)
  expect([await app.stored('LOGIN_STATUS_TOKEN'), await app.stored('USER_INFO')]).toEqual([undefined, undefined])
})

test('the people of the support are listed, and a tap begins to write to one', async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  sandbox.when('user/service/list', {
    data: [{ uid: 901, nickname: 'Salma' }, { nickname: 'Nobody' }, { uid: 902, nickname: 'Yusuf' }],
  })
  await app.open('/pages/customer_list/index')
  const agents = app.screen('/pages/customer_list/index').getByTestId('agent')
  await expect(agents).toContainText(['Salma', 'Yusuf'])
  await agents.last().click()
  await expect(app.screen('/pages/message/chat')).toContainText('Yusuf')
})
