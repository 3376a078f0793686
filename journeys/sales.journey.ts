import { getTodaySlots } from '../sandbox/flashSales'
import { expect, leaveAndReturn, test, type App } from './app'

const SALES = '/pages/activity/goods_seckill/index'
const SALE = '/pages/activity/goods_seckill_details/index'
const GROUP_BUYS = '/pages/activity/goods_combination/index'
const GROUP_BUY = '/pages/activity/goods_combination_details/index'
const GROUP = '/pages/activity/goods_combination_status/index'
const RESULT = '/pages/order_pay_status/index'
const CHECKOUT = '/pages/users/order_confirm/index'
const DAY = 86_400_000

const signedIn = (app: App) => app.store({ LOGIN_STATUS_TOKEN: app.sandbox.world.signIn(1), UID: 1 })
const preOrders = ({ sandbox }: App) => sandbox.asked('order/pre/order').map(({ body }) => body.orderDetails[0])
/** Changes one record of an answer. */
const changed = (name: string, now: object) => (data: unknown) => {
  const all = data as Record<string, object>
  return { ...all, [name]: { ...all[name], ...now } }
}
/** As somebody would who looks at what they buy. */
const look = (app: App) => app.page.waitForTimeout(500)

test('the sales of each part of the day; one of them is bought, once and at its price', async ({
  app,
  page,
  sandbox,
}) => {
  await signedIn(app)
  await app.open(SALES)
  const list = app.screen(SALES)
  await expect(list.getByRole('tab', { selected: true })).toContainText('On now')
  await expect(list.getByTestId('count-down')).toBeVisible()
  await expect(list.getByTestId('deal').first()).toContainText('Grab Now')

  // the newest question wins, and each part has its own first page
  const [one, other] = getTodaySlots().filter(({ status }) => status !== 2)
  sandbox.when('seckill/list', { delay: 600, times: 1 })
  await list.getByRole('tab').nth(one!.part).click()
  await list.getByRole('tab').nth(other!.part).click()
  await expect(list.getByRole('tab', { selected: true })).toContainText(other!.time.split(',')[0]!)
  await expect(list.getByTestId('deal').nth(1)).toBeVisible()
  await page.waitForTimeout(700)
  expect(
    sandbox
      .asked('seckill/list')
      .slice(1)
      .map(({ query }) => [query.time, query.page]),
  ).toEqual([
    [one!.time, '1'],
    [other!.time, '1'],
  ])
  const next = sandbox.world.flashSales.find(({ part }) => part === other!.part)!
  await expect(list.getByTestId('deal').nth(1)).toContainText(sandbox.world.goods[next.id - 1]!.name.en)

  sandbox.when('seckill/detail/1', { change: changed('storeSeckill', { timeSwap: Date.now() / 1000 + 50 * 3600 }) })
  await list.getByTestId('deal').first().click()
  const sale = app.screen(SALE)
  await expect(sale.getByTestId('price')).toHaveText('$16.18')
  // days count as hours
  await expect(sale.getByTestId('count-down')).toHaveText(/^(49|50):\d\d:\d\d$/)
  const buy = sale.getByTestId('buy')
  await buy.dblclick()
  const sheet = sale.getByTestId('variants')
  await sheet.getByRole('radio', { name: 'Pistachio' }).click()
  await sheet.getByRole('spinbutton').fill('3')
  await expect(app.toast).toHaveText('Limit per order: 1')
  expect(preOrders(app)).toEqual([])
  await look(app)
  await buy.click()
  const checkout = app.screen(CHECKOUT)
  await expect(checkout).toContainText('$16.18')
  expect(preOrders(app)).toEqual([{ productId: 1, attrValueId: 1004, productNum: 1, seckillId: 1 }])

  // the same product at its usual price is another purchase, with a remark of its own
  const remark = checkout.getByLabel('Please enter a remark (optional)')
  await remark.fill('One box, as in the sale')
  await page.evaluate(() => (location.hash = '/pages/goods_details/index?id=1'))
  const usual = app.screen('/pages/goods_details/index').getByTestId('buy')
  await usual.click()
  await look(app)
  await usual.click()
  await expect(checkout).toContainText('$24.90')
  await expect(remark).toHaveValue('')
})

test('a sale says how it stands: by the server’s clock, whatever the phone’s says', async ({ app, page, sandbox }) => {
  await signedIn(app)
  const end = Date.now() + 3 * 3_600_000
  for (const [now, says] of [
    [{ seckillStatus: 0 }, 'Closed'],
    [{ seckillStatus: '1' }, 'Not Started'],
    [{ timeSwap: end / 1000 - 4 * 3600 }, 'Ended'],
  ] as const) {
    sandbox.when('seckill/detail/1', { change: changed('storeSeckill', now) })
    await app.open(`${SALE}?id=1`)
    await expect(app.screen(SALE).getByTestId('buy')).toHaveText(says)
    await expect(app.screen(SALE).getByTestId('buy')).toBeDisabled()
  }
  await expect(app.screen(SALE).getByTestId('count-down')).toHaveText('00:00:00')

  sandbox.when('seckill/detail/1', { change: changed('storeSeckill', { timeSwap: String(end / 1000) }) })
  await page.clock.install({ time: Date.now() + DAY })
  await app.open(`${SALE}?id=1`)
  await expect(app.screen(SALE).getByTestId('count-down')).toHaveText(/^02:5\d:\d\d$/)
  await expect(app.screen(SALE).getByTestId('buy')).toHaveText('Buy Now')
})

test('what ends or sells out while somebody chooses is not bought', async ({ app, sandbox }) => {
  await signedIn(app)
  await app.open(`${SALE}?id=1`)
  const sale = app.screen(SALE)
  const buy = sale.getByTestId('buy')
  await buy.click()
  await look(app)
  sandbox.world.flashSales[0]!.sold = sandbox.world.flashSales[0]!.total
  await buy.click()
  await expect(app.toast).toHaveText('Somebody was faster: the sale is sold out')
  await expect(buy).toHaveText('Sold Out')
  await expect(buy).toBeDisabled()
  // it is not the limit per order that prevents another piece
  await sale.locator('.van-stepper__plus').click({ force: true })
  expect(await app.toasts()).toEqual(['Somebody was faster: the sale is sold out'])

  sandbox.world.flashSales[0]!.sold = 0
  sandbox.when('seckill/detail/1', { change: changed('storeSeckill', { timeSwap: Date.now() / 1000 + 4 }) })
  await app.open(`${SALE}?id=1`)
  await buy.click()
  await expect(sale.getByTestId('variants')).toBeVisible()
  await expect(buy).toHaveText('Ended')
  await expect(buy).toBeDisabled()
  await expect(app.screen(CHECKOUT)).toHaveCount(0)

  await app.open(SALE)
  await expect(app.toast).toHaveText('This link does not say which product to show')
  await expect(app.screen('/pages/index/index')).toBeVisible()
})

test('a sale begins while somebody waits for it; coming back shows what others have left', async ({
  app,
  page,
  sandbox,
}) => {
  await signedIn(app)
  sandbox.when('seckill/detail/1', { change: changed('storeSeckill', { seckillStatus: 1 }), times: 1 })
  await app.open(`${SALE}?id=1`)
  const buy = app.screen(SALE).getByTestId('buy')
  await expect(buy).toHaveText('Not Started')
  // the shop is busy for a moment
  sandbox.when('seckill/detail/1', { refuse: 'Busy', times: 1 })
  await leaveAndReturn(page)
  await expect(buy).toHaveText('Buy Now', { timeout: 15_000 })
  await buy.click()
  await look(app)
  await buy.click()
  await expect(app.screen(CHECKOUT)).toContainText('$16.18')
  sandbox.world.flashSales[0]!.sold = sandbox.world.flashSales[0]!.total
  await page.goBack()
  await expect(buy).toHaveText('Sold Out')
})

test('when one part of the day ends, the sales of the next one come by themselves, also after a pause', async ({
  app,
  sandbox,
}) => {
  await signedIn(app)
  const parts = getTodaySlots()
  const running = parts.findIndex(({ status }) => status === 2)
  const next = (running + 1) % parts.length
  const inSeconds = (count: number) => Math.floor(Date.now() / 1000) + count
  const header = (one: object, other: object) =>
    sandbox.when('seckill/header', {
      change: rows => [
        { ...(rows as object[])[running], ...one },
        { ...(rows as object[])[next], ...other },
      ],
    })
  header({ timeSwap: inSeconds(4) }, { status: 1 })
  await app.open(SALES)
  const list = app.screen(SALES)
  await expect(list.getByRole('tab', { selected: true })).toContainText(parts[running]!.time.split(',')[0]!)
  header({ status: 0 }, { status: 1 })
  await expect(list.getByTestId('deal').first()).toContainText('Ended')
  await expect.poll(() => sandbox.asked('seckill/header')).toHaveLength(2)
  header({ status: 0 }, { status: 2, timeSwap: inSeconds(3600) })
  await expect(list.getByRole('tab', { selected: true })).toContainText(parts[next]!.time.split(',')[0]!)
  await expect
    .poll(() => sandbox.asked('seckill/list').map(({ query }) => query.time))
    .toEqual([parts[running]!.time, parts[next]!.time])
})

test('refused lists say so once, and one tap asks for all again', async ({ app, sandbox }) => {
  await signedIn(app)
  for (const [address, header, rows, head] of [
    [SALES, 'seckill/header', 'seckill/list', 'On now'],
    [GROUP_BUYS, 'combination/header', 'combination/list', 'Participants'],
  ] as const) {
    sandbox.when(header, { refuse: 'No times today', times: 1 })
    sandbox.when(rows, { refuse: 'Too many guests', times: 1 })
    await app.open(address)
    const list = app.screen(address)
    await expect(list.getByTestId('failed')).toContainText('Too many guests')
    await expect(list.getByTestId('failed')).toHaveCount(1)
    await list.getByTestId('retry').click()
    await expect(list.getByText(head)).toBeVisible()
    await expect(list.getByTestId('deal').first()).toBeVisible()
  }

  sandbox.when('seckill/header', { refuse: 'No times today', times: 1 })
  await app.open(SALES)
  await expect(app.screen(SALES).getByTestId('deal').first()).toBeVisible()
  await app.screen(SALES).getByTestId('failed').filter({ hasText: 'No times today' }).getByTestId('retry').click()
  await expect(app.screen(SALES).getByRole('tab')).toHaveCount(3)
})

test('a visitor follows a friend’s link, signs in and joins the group; others join while they look on', async ({
  app,
  page,
  sandbox,
}) => {
  const { groups } = sandbox.world
  const group = groups.find(({ id }) => id === 11)!
  await app.follow(`${GROUP}?id=11&spread=7`)
  const screen = app.screen(GROUP)
  await expect(screen.getByTestId('state')).toContainText('2 more needed')
  await screen.getByTestId('join').click()
  // the goods fail to load, and again when somebody joins
  sandbox.when('combination/detail/1', { refuse: 'The shop is busy' })
  await app.signIn()
  const join = screen.getByTestId('join')
  await join.click()
  await expect(app.toast).toHaveText('The shop is busy')
  sandbox.calm('combination/detail/1')
  await join.click()
  const sheet = page.getByTestId('variants')
  await sheet.getByRole('radio', { name: 'Almond' }).click()
  await sheet.locator('.van-stepper__plus').click()
  await sheet.locator('.van-stepper__plus').click({ force: true })
  await expect(app.toast).toHaveText('Limit per order: 2')
  await sheet.getByTestId('confirm-variant').click()
  const checkout = app.screen(CHECKOUT)
  await expect(checkout).toBeVisible()
  expect(preOrders(app)).toEqual([{ productId: 1, attrValueId: 1007, productNum: 2, combinationId: 1, pinkId: 11 }])

  // it is ordered and paid elsewhere meanwhile
  sandbox.world.shopOrders.unshift({
    ...sandbox.world.shopOrders[0]!,
    orderId: 'TS1',
    pinkId: 11,
    paid: true,
    createTime: new Date().toISOString().slice(0, 19).replace('T', ' '),
  })
  await page.goBack()
  await expect(screen.getByTestId('state')).toContainText('1 more needed')
  await expect(screen.getByText('You are in')).toBeVisible()
  await expect(screen.getByTestId('join')).toHaveCount(0)
  group.friends[1]!.at = Date.now()
  await expect(screen.getByTestId('state')).toContainText('The group is complete', { timeout: 8000 })
  await screen.getByTestId('start').click()
  await expect(app.screen(GROUP_BUY).getByTestId('price')).toHaveText('$18.67')
})

test('a group that lacks 300,000 people opens at once', async ({ app, sandbox }) => {
  sandbox.when('combination/pink/11', { change: data => ({ ...(data as object), count: 300_000 }) })
  await app.open(`${GROUP}?id=11`)
  await expect(app.screen(GROUP).getByTestId('state')).toContainText('300')
  await expect(app.screen(GROUP).locator('.free-place')).toHaveCount(20)
})

test('groups in progress, all or a few; what cannot be chosen has the quota of its record', async ({
  app,
  sandbox,
}) => {
  await signedIn(app)
  await app.open(GROUP_BUYS)
  await expect(app.screen(GROUP_BUYS).getByText(/^1,2\d\d Participants/)).toBeVisible()
  await app.screen(GROUP_BUYS).getByTestId('deal').first().click()
  const screen = app.screen(GROUP_BUY)
  const groups = screen.getByTestId('group')
  await expect(groups).toHaveCount(2)
  await screen.getByTestId('all-groups').click()
  await expect(groups).toHaveCount(3)
  // of this one the server says next to nothing
  await groups.last().click()
  const silent = app.screen(GROUP)
  await expect(silent.getByTestId('state')).toContainText('Ships when full')
  await expect(silent.getByTestId('goods')).toContainText('$')
  await silent.getByTestId('join').click()
  await look(app)
  await app.page.getByTestId('confirm-variant').click()
  await expect(app.screen(CHECKOUT)).toBeVisible()
  expect(preOrders(app)).toMatchObject([{ combinationId: 1, pinkId: 12 }])
  await app.page.goBack()
  await silent.getByTestId('join').click()
  await look(app)
  await app.page.getByTestId('confirm-variant').click()
  await app.screen(CHECKOUT).getByRole('radio', { name: 'Balance Pay' }).click()
  await app.screen(CHECKOUT).getByTestId('pay').click()
  await expect(app.screen(RESULT).getByRole('button', { name: 'Invite Friends' })).toBeVisible()
  // nobody pays twice
  await app.page.goBack()
  await expect(silent.getByText('You are in')).toBeVisible()
  await expect(silent.getByTestId('join')).toHaveCount(0)
  sandbox.calls.length = 0
  await app.page.goBack()
  await screen.getByTestId('all-groups').click()
  await expect(groups).toHaveCount(2)

  // a link that lost its id leads to the one that was opened last
  const pinkList = () =>
    [5_000, DAY].map((left, index) => ({
      id: index + 1,
      nickname: `Guest ${index}`,
      count: 1,
      stopTime: Date.now() + left,
    }))
  sandbox.when('combination/detail/1', {
    change: data => ({
      // a limit per order that is not set can be sent as 0
      ...(changed('storeCombination', { quota: undefined, quotaShow: 5, onceNum: 0 })(data) as object),
      productAttr: [],
      productValue: {},
      pinkOkSum: 0,
      pinkList: pinkList(),
    }),
  })
  await app.open(GROUP_BUY)
  const buy = screen.getByTestId('buy')
  await expect(buy).toHaveText('Start a group')
  await expect(screen.getByText('sold in groups')).toHaveCount(0)
  await expect(groups).toHaveCount(2)
  await expect(groups).toHaveText([/Guest 1/], { timeout: 8000 })
  await buy.click()
  await look(app)
  await buy.click()
  await expect.poll(() => preOrders(app)).toEqual([{ productId: 1, attrValueId: 0, productNum: 1, combinationId: 1 }])
})

test('whoever starts a group pays its price, and invites others to it', async ({ app, context, sandbox }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await signedIn(app)
  await app.open(`${GROUP_BUY}?id=7`)
  const buy = app.screen(GROUP_BUY).getByTestId('buy')
  await buy.click()
  await look(app)
  await buy.click()
  const checkout = app.screen(CHECKOUT)
  await checkout.getByRole('radio', { name: 'Balance Pay' }).click()
  // one reduction is enough
  await expect(checkout.getByTestId('coupons')).toHaveCount(0)
  await checkout.getByTestId('pay').click()
  const outcome = app.screen(RESULT)
  await expect(outcome.getByRole('button', { name: 'Invite Friends' })).toBeVisible()
  // the server need not say who is in a group, nor which group buy it belongs to: friends need that to join
  sandbox.when(`combination/pink/${sandbox.world.groups.at(-1)!.id}`, {
    change: data => ({ ...(data as object), isJoined: undefined, cid: undefined }),
  })
  await outcome.getByRole('button', { name: 'Invite Friends' }).click()
  const group = app.screen(GROUP)
  await expect(group.getByText('You are in')).toBeVisible()
  await group.getByTestId('invite').click()
  await app.page.getByTestId('share').getByRole('button', { name: 'Copy Link' }).click()
  await expect.poll(() => app.page.evaluate(() => navigator.clipboard.readText())).toContain('combinationId=7')
  await app.page.goBack()
  await expect(outcome.getByTestId('back')).toBeVisible()
  await outcome.getByRole('button', { name: 'View Order' }).click()
  await app.screen('/pages/order_details/index').getByRole('button', { name: 'View Group' }).click()
  await expect(group.getByText('You are in')).toBeVisible()
  await expect(group.getByText('Amina Rahman')).toBeVisible()
  await expect(group.getByTestId('join')).toHaveCount(0)
  await group.getByTestId('invite').click()
  await expect(app.page.getByRole('dialog')).toBeVisible()
  expect(sandbox.world.person(1)!.record.nowMoney).toBe(39.67)
})

test('fifty running count-downs cost nothing while their screen is covered', async ({ app, page, sandbox }) => {
  await signedIn(app)
  const pinkList = Array.from({ length: 50 }, (_, index) => ({
    id: index + 1,
    nickname: `Guest ${index}`,
    count: 1,
    stopTime: Date.now() + index * 60_000 + 3_600_000,
  }))
  sandbox.when('combination/detail/1', { change: data => ({ ...(data as object), pinkList }) })
  await app.open(`${GROUP_BUY}?id=1`)
  const screen = app.screen(GROUP_BUY)
  await screen.getByTestId('all-groups').click()
  await expect(screen.getByTestId('count-down')).toHaveCount(50)
  const changes = () =>
    page.evaluate(async path => {
      let count = 0
      const watch = new MutationObserver(all => (count += all.length))
      watch.observe(document.querySelector(`[data-page="${path}"]`)!, {
        subtree: true,
        childList: true,
        characterData: true,
      })
      await new Promise(resolve => setTimeout(resolve, 2500))
      watch.disconnect()
      return count
    }, GROUP_BUY)
  expect(await changes()).toBeGreaterThan(2)
  await screen.getByTestId('alone').click()
  await expect(app.screen('/pages/goods_details/index').getByTestId('price')).toBeVisible()
  await page.waitForTimeout(600)
  expect(await changes()).toBe(0)
  await page.goBack()
  await expect(screen.getByTestId('count-down').first()).toHaveText(/^00:59:\d\d$/)
})
