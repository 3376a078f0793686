import { expect, leaveAndReturn, scrollTo, test, type App } from './app'

const REQUEST = '/pages/tradeLeads/buyer/purchaseDetail/index'
const PRODUCT = '/pages/tradeLeads/supplier/productDetail/index'
const BUYER = '/pages/tradeLeads/buyer/companyHome/index'
const SUPPLIER = '/pages/tradeLeads/supplier/companyHome/index'
const TALENTS = '/pages/square/kols/kol_list/index'
const APPLICATION = '/pages/square/kols/kol_add/index'
const CERTIFICATION = '/pages/tradeLeads/verify/cert-guide'
const CHAT = '/pages/message/chat'

async function open(app: App, address: string) {
  await app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
  await app.open(address)
  return app.screen(address.split('?')[0]!)
}

test('a request leads to its buyer: the company, its other orders, and the chat', async ({ app, page, sandbox }) => {
  const request = await open(app, `${REQUEST}?id=5001`)
  await expect(request.getByRole('heading', { name: 'Extra-long basmati rice, for our own brand' })).toBeVisible()
  await expect(request.getByRole('heading', { name: 'Purchase 24 Tons' })).toBeVisible()
  await expect(request.getByText('Purchasing')).toBeVisible()
  await expect(request.getByTestId('contact')).toContainText('Phone: +971 4 555 0142')
  await request.locator('.photos img').first().click()
  await expect(page.getByTestId('image-preview')).toContainText('1 / ')
  await page.goBack()

  const follow = request.getByRole('button', { name: 'Follow' })
  sandbox.when('user/action', { refuse: 'You follow 500 companies already', times: 1 })
  await follow.click()
  await expect(app.toast).toHaveText('You follow 500 companies already')
  await expect(follow).toHaveText('Follow')
  sandbox.when('user/action', { delay: 300, times: 1 })
  await follow.dblclick()
  await expect(app.toast).toHaveText('Followed successfully')
  await expect(follow).toHaveText('Following')
  const mark = { actionType: 'FOLLOW', targetType: 'BUYER', targetId: 301 }
  expect(sandbox.asked('user/action').map(({ body }) => body)).toEqual([mark, mark])

  await request.getByTestId('other-order').filter({ hasText: 'Tomato paste' }).click()
  await expect(request.getByRole('heading', { name: 'Purchase 900 Cartons' })).toBeVisible()
  await page.goBack()
  await request.getByRole('button', { name: 'Homepage' }).click()
  const purchases = app.screen(BUYER).getByTestId('purchase')
  const closed = purchases.filter({ hasText: 'Brown sugar' })
  while (!(await closed.isVisible())) await purchases.last().scrollIntoViewIfNeeded()
  await expect(closed).toContainText('Closed')
  await closed.getByRole('button', { name: 'View Detail' }).click()
  await expect(request.getByText('Closed')).toBeVisible()
  await expect(request.getByText('Purchasing')).toBeHidden()

  await request.getByRole('button', { name: 'Contact Buyer' }).click()
  const chat = app.screen(CHAT)
  await expect(chat.getByRole('heading', { name: 'Omar Haddad' })).toBeVisible()
  await chat.getByRole('textbox').fill('Steamed or raw?')
  await chat.getByRole('button', { name: 'Send', exact: true }).click()
  await expect.poll(() => sandbox.asked('message/send').map(({ body }) => body.source)).toEqual(['TRADE'])
})

test('a hidden contact is nowhere on the page, and there once the user is certified', async ({
  app,
  page,
  sandbox,
}) => {
  const secrets = {
    contactName: 'Elif Yılmaz',
    phone: '+90 232 555 0164',
    email: 'elif@crescent.example',
    wechat: 'elif_trade',
  }
  // the server sends more than may be seen, and no company that could stand in for the person
  sandbox.when('trade-leads/detail', { change: data => ({ ...(data as object), ...secrets, companyName: '' }) })
  const request = await open(app, `${REQUEST}?id=5003`)
  const contact = request.getByTestId('contact')
  await expect(contact).toContainText('Buyer Hidden')
  await expect(request.getByRole('heading', { name: 'Individual Buyer' })).toBeVisible()
  await expect(request.getByText('Owner', { exact: true })).toBeVisible()
  const markup = await page.content()
  for (const secret of Object.values(secrets)) expect(markup).not.toContain(secret)
  sandbox.when('user/basic', { refuse: 'Not now' })
  await request.getByRole('button', { name: 'Contact Buyer' }).click()
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('Chat')
  await page.goBack()

  await contact.getByRole('button', { name: 'Go to Certification Account' }).click()
  await expect(app.screen(CERTIFICATION)).toBeVisible()
  sandbox.world.certifications.set(1, { roleName: 'SUPPLIER', status: 'APPROVED' })
  await page.goBack()
  await expect(contact).toContainText(`Email: ${secrets.email}`)
  await expect(contact).toContainText(secrets.contactName)
  sandbox.when('trade-leads/detail', { refuse: 'This request has been taken down' })
  // a busy server refuses a change and the reload after it: the user can try again
  sandbox.when('user/action', { refuse: 'Busy', times: 1 })
  const isReloaded = page.waitForResponse('**/trade-leads/detail**')
  await request.getByRole('button', { name: 'Save Inquiry' }).click()
  await isReloaded
  await request.getByRole('button', { name: 'Save Inquiry' }).click()
  await expect(request.getByRole('button', { name: 'Inquiry Saved' })).toBeVisible()
  await leaveAndReturn(page)
  await expect(request.getByRole('alert')).toContainText('This request has been taken down')
  await expect(contact).toHaveCount(0)
})

test('a guest reads the request, keeps it by signing in, and sees then whom to call', async ({
  app,
  page,
  sandbox,
}) => {
  const star = app.screen(REQUEST).getByRole('button', { name: 'Save Inquiry' })
  const door = app.screen('/pages/users/login/index')
  await app.open(`${REQUEST}?id=5002`)
  await star.click()
  await expect(door).toBeVisible()
  await page.goBack()
  await expect(door).toBeHidden()
  await star.click()
  await app.signIn()
  await expect(app.toast).toHaveText('Inquiry has been saved')
  await expect(app.screen(REQUEST).getByRole('button', { name: 'Inquiry Saved' })).toBeVisible()
  expect(sandbox.asked('user/action')).toHaveLength(1)

  const heart = app.screen(PRODUCT).getByRole('button', { name: 'Favorites' })
  await app.store({ LOGIN_STATUS_TOKEN: '' })
  await app.open(`${PRODUCT}?id=8001`)
  await heart.click()
  await app.signIn()
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  expect(sandbox.asked('user/action')).toHaveLength(2)

  await app.store({ LOGIN_STATUS_TOKEN: '' })
  await app.open(`${REQUEST}?id=5001`)
  const contact = app.screen(REQUEST).getByTestId('contact')
  await expect(contact).toContainText('Please log in to view contact information')
  await expect(contact).not.toContainText('Phone')
  await contact.getByRole('button', { name: 'Log In / Register' }).click()
  await app.signIn()
  await expect(contact).toContainText('Phone: +971 4 555 0142')

  // the server ends the sign-in while another screen is on view: a guest is back
  await app.screen(REQUEST).getByTestId('other-order').filter({ hasText: 'Tomato paste' }).click()
  await expect(app.screen(REQUEST).getByRole('heading', { name: 'Tomato paste' }).first()).toBeVisible()
  sandbox.world.tokens.clear()
  await page.goBack()
  await expect(contact).toContainText('Please log in to view contact information')
  await expect(contact).not.toContainText('Phone')
})

test('nothing can be done with what did not load; a record without company and people has no button for them', async ({
  app,
  sandbox,
}) => {
  sandbox.when('trade-leads/detail', { refuse: 'The market is closed for an hour', times: 1 })
  const data = {
    id: 7,
    quantity: 1e21,
    unit: 'crate',
    productName: 'Salt & pepper, 100%',
    images: [null, ''],
    destinationCountry: 'XQ',
    certLevel: 'GOLD',
    validUntil: 'soon',
    otherOrders: [{ id: 8 }],
  }
  sandbox.when('trade-leads/detail', { data, times: 9 })
  const request = await open(app, `${REQUEST}?id=7`)
  await expect(request.getByRole('alert')).toContainText('The market is closed for an hour')
  await expect(request.getByRole('button', { name: /Contact|Save|Follow/ })).toHaveCount(0)
  await request.getByRole('button', { name: 'Retry' }).click()
  await expect(request.getByRole('heading', { name: 'Purchase 1e+21 crate' })).toBeVisible()
  await expect(request.getByRole('button', { name: 'Save Inquiry' })).toBeVisible()
  await expect(request.getByRole('button', { name: /Contact|Follow|Homepage/ })).toHaveCount(0)
  expect(await request.innerText()).not.toMatch(/undefined|null|NaN|Invalid/)

  sandbox.when('trade/product/detail', { refuse: 'This product is sold out', times: 1 })
  sandbox.when('trade/product/detail', {
    data: { id: 9, name: 'Cups', priceType: 'STEPS', minPrice: 0.06, minOrder: 0 },
    times: 9,
  })
  const product = await open(app, `${PRODUCT}?id=9`)
  await expect(product.getByRole('alert')).toContainText('This product is sold out')
  await expect(product.getByTestId('back')).toBeVisible()
  await product.getByRole('button', { name: 'Retry' }).click()
  await expect(product.getByText('Price: 0.06')).toBeVisible()
  await expect(product.getByRole('button', { name: /Contact|Follow|Homepage/ })).toHaveCount(0)
  await product.getByTestId('back').click()
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('a product is kept and its supplier followed; its pictures open where they were tapped', async ({
  app,
  page,
  sandbox,
}) => {
  const product = await open(app, `${PRODUCT}?id=8001`)
  await expect(product.getByText('Price: USD$ 4.2 - 5')).toBeVisible()
  await expect(product.getByText('Minimum Order 240 Pieces')).toBeVisible()
  const heart = product.getByRole('button', { name: 'Favorites' })
  await heart.click()
  await expect(app.toast).toHaveText('Collection Success')
  await expect(heart).toHaveAttribute('aria-pressed', 'true')
  await product.getByRole('button', { name: 'Follow' }).click()
  await expect(product.getByRole('button', { name: 'Following' })).toBeVisible()
  expect(sandbox.asked('user/action').map(({ body }) => body)).toEqual([
    { actionType: 'FAVORITE', targetType: 'PRODUCT', targetId: 8001 },
    { actionType: 'FOLLOW', targetType: 'SUPPLIER', targetId: 304 },
  ])
  await product.getByTestId('detail-picture').nth(2).click()
  await expect(page.getByTestId('image-preview')).toContainText('3 / 4')
  await page.goBack()

  await product.getByRole('button', { name: 'Homepage' }).click()
  const company = app.screen(SUPPLIER)
  const purchases = company.getByTestId('purchase')
  const boxes = purchases.filter({ hasText: 'Gift boxes for dates' })
  await scrollTo(boxes, purchases)
  await boxes.click()
  await expect(app.screen(REQUEST).getByRole('heading', { name: 'Purchase 30000 Pieces' })).toBeVisible()
})

test('a company tells of itself what it knows; what it looks for can be asked for again', async ({ app, sandbox }) => {
  sandbox.when('company/304/purchases', { refuse: 'Not now', times: 1 })
  sandbox.when('merchant/304', {
    data: {
      nameTrans: 'Salt & Co',
      orgType: 'PERSONAL',
      certLevel: 'COMPANY_UNVERIFIED',
      mainCategory: ['food_and_beverage', 'moon_dust'],
      wechat: 'salt_co',
    },
  })
  const company = await open(app, `${SUPPLIER}?id=304`)
  await expect(company.getByRole('heading', { name: 'Salt & Co' })).toBeVisible()
  await expect(company.getByRole('alert')).toContainText('Not now')
  await company.getByRole('button', { name: 'Retry' }).click()
  await expect(company.getByTestId('purchase').first()).toBeVisible()
  await company.getByRole('tab', { name: 'Company Info' }).click()
  await expect(company.getByText('Food & Beverage')).toBeVisible()
  await expect(company.getByRole('listitem')).toHaveText(['Phone: -', 'Email: -', 'WeChat: salt_co'])
  await company.getByRole('button', { name: 'Verify Now' }).click()
  await expect(app.screen(CERTIFICATION)).toBeVisible()

  // what it looks for does not wait for who it is
  sandbox.calm('merchant/304')
  sandbox.when('merchant/304', { refuse: 'Under review', times: 1 })
  await app.open(`${SUPPLIER}?id=304`)
  await expect(company.getByRole('alert')).toContainText('Under review')
  await expect(company.getByTestId('purchase').first()).toBeVisible()
  sandbox.when('merchant/304', { data: null })
  await company.getByRole('button', { name: 'Retry' }).click()
  await expect(company.getByRole('heading', { name: 'Supplier' })).toBeVisible()

  await expect((await open(app, BUYER)).getByRole('alert')).toContainText('Merchant ID missing')
})

test('an application takes along the account that was typed and not added, and then waits among the talents', async ({
  app,
  page,
  sandbox,
}) => {
  const form = await open(app, APPLICATION)
  const account = form.getByLabel('Enter account ID')
  const send = form.getByTestId('submit')
  const choose = async (platform: string) => {
    await form.getByRole('button', { name: 'Select Platform' }).click()
    await page.getByTestId('action-sheet').getByRole('button', { name: platform }).click()
  }
  await form.getByRole('radio', { name: 'Supplier' }).click()
  await form.getByLabel('Enter your email or phone number').fill('amina@tesmira.example')
  await choose('Video Account')
  await account.fill('amina.cooks')
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(form.getByRole('listitem')).toHaveText('Video Account: amina.cooks')
  await account.fill('amina.eats')
  await send.click()
  await expect(form.getByRole('alert')).toHaveText('Select Platform')
  await choose('Video Account')
  await form.getByRole('button', { name: 'Add', exact: true }).click()
  await expect(app.toast).toHaveText('This platform account has already been added')
  await form.getByRole('button', { name: 'Select Platform: Video Account' }).click()
  await page.getByTestId('action-sheet').getByRole('button', { name: 'TikTok' }).click()
  // "Done" closes the keyboard
  const introduction = form.getByLabel('Briefly introduce yourself')
  await introduction.fill('I cook for ten')
  await introduction.press('Enter')
  await expect(introduction).not.toBeFocused()

  sandbox.when('kol/apply', { refuse: 'E_KOL_17', times: 1 })
  await send.click()
  await expect(app.toast).toHaveText('Submission failed, please try again later')
  sandbox.when('kol/apply', { lose: true, times: 1 })
  await send.click()
  await expect(app.toast).toHaveText('Application submitted successfully')
  expect(sandbox.asked('kol/apply')).toHaveLength(2)
  expect(sandbox.asked('kol/apply').at(-1)!.body).toEqual({
    contact: 'amina@tesmira.example',
    introduction: 'I cook for ten',
    type: 'TRADE_SUPPLY',
    platforms: [
      { platform: 'videoaccount', account: 'amina.cooks' },
      { platform: 'tiktok', account: 'amina.eats' },
    ],
  })
  await expect(form.getByRole('listitem')).toHaveCount(2)

  const list = await open(app, TALENTS)
  await expect(list.getByTestId('talent').first()).toContainText('Pending Review')
  await list.getByRole('tab', { name: 'Supply Talent' }).click()
  const talents = list.getByTestId('talent').filter({ hasText: '#' })
  await expect(talents).toHaveText([/#1.*Fatima/, /#2.*Yusuf/])
  await talents.last().getByRole('button', { name: 'Contact' }).click()
  await expect(app.screen(CHAT).getByRole('heading', { name: 'Yusuf Mansoor' })).toBeVisible()
  // nobody writes to themselves
  sandbox.when('kol/list', {
    change: data =>
      (data as { name: string }[]).map(talent => ({ ...talent, userId: talent.name === 'Yusuf Mansoor' ? 1 : 2 })),
  })
  await page.goBack()
  await list.getByRole('tab', { name: 'Food Talent' }).click()
  await list.getByRole('tab', { name: 'Supply Talent' }).click()
  await expect(talents.getByRole('button', { name: 'Contact' })).toHaveCount(1)
})
