import type { Page, Route } from '@playwright/test'
import { App, expect, leaveAndReturn, test } from './app'

const TAB = '/pages/message/list'
const CHAT = '/pages/message/chat'
const YUSUF = `${CHAT}?userId=101&sessionId=7001&name=Yusuf&source=TRADE`

/** The mark of a message that the server has. */
const ARRIVED = { name: /^(Sent|Unread|Read)$/ }

test.beforeEach(async ({ app, sandbox }) =>
  app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record }),
)

const bubble = (app: App, text: string | RegExp) => app.screen(CHAT).getByTestId('message').filter({ hasText: text })

async function write(app: App, text: string) {
  await app.screen(CHAT).getByRole('textbox').fill(text)
  await app.screen(CHAT).getByRole('button', { name: 'Send', exact: true }).click()
}

test('each tab is a list of its own; what is read is read here and on the server; without a network all of it is still there', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(TAB)
  const tab = app.screen(TAB)
  const rows = tab.getByTestId('conversation')
  await expect(rows.first()).toHaveText(/Yusuf Mansoor.*The new harvest is in.*Unread: 2$/)
  await expect(tab.getByRole('tab')).toHaveText(['AllUnread: 6', 'TradeUnread: 5', 'SystemUnread: 1'])
  await tab.getByRole('tab', { name: 'System' }).click()
  await expect(rows).toHaveText([/^Tesmira Orders/, /^Tesmira Points/, /^Tesmira Travel/])
  await tab.getByRole('tab', { name: 'All' }).click()
  await expect(rows.first()).toContainText('Yusuf Mansoor')
  await expect
    .poll(() => sandbox.asked('message/list').map(({ query }) => `${query.source} ${query.page}`))
    .toContain('SYSTEM 1')

  await rows.first().click()
  await expect(bubble(app, 'Shall I keep 200 boxes for you?')).toContainText('هل أحجز لك 200 صندوق؟')
  await expect
    .poll(() => sandbox.asked('message/read').map(({ body }) => body))
    .toContainEqual({ all: true, sessionId: '7001' })
  await page.goBack()
  await expect(tab.getByRole('tab')).toHaveText(['AllUnread: 4', 'TradeUnread: 3', 'SystemUnread: 1'])
  await expect(rows.first()).toContainText('Tesmira Orders')

  // his next message is in the list when the network fails, but not in the chat
  sandbox.when('message/list', {
    change: data =>
      (data as { userId: number }[]).map(row => (row.userId === 101 ? { ...row, content: 'Packed' } : row)),
  })
  await app.open(TAB)
  const yusuf = rows.filter({ hasText: 'Yusuf Mansoor' })
  await expect(yusuf).toContainText('Packed')
  for (const path of ['message/list', 'message/detail/list', 'user/basic']) sandbox.when(path, { drop: true })
  await app.open(TAB)
  await yusuf.click()
  await expect(bubble(app, 'Then let us go ahead.')).toBeVisible()
  await expect(app.toast).toHaveText('Failed to load messages')
  // of a chat that was never open there is nothing, and another try
  await page.goBack()
  await expect(yusuf).toContainText('Packed')
  await rows.filter({ hasText: 'Elif' }).click()
  await expect(app.screen(CHAT)).toContainText('Failed to load messages')
  sandbox.calm('message/detail/list')
  await app.screen(CHAT).getByTestId('retry').click()
  await expect(bubble(app, 'The soap samples are ready.')).toBeVisible()

  // the network returns while the first request of a chat hangs
  sandbox.when('message/detail/list', { delay: 60_000 })
  await app.open(`${CHAT}?userId=121`)
  await expect.poll(() => sandbox.asked('message/detail/list').at(-1)!.query.userId).toBe('121')
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('Chat')
  sandbox.calm('message/detail/list')
  sandbox.calm('user/basic')
  await page.evaluate(() => dispatchEvent(new Event('online')))
  await expect(bubble(app, 'Day 1500:')).toBeVisible()
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('Umar Farouk')
})

test('a message from the year 9999 does not make later ones count as read', async ({ app, page, sandbox }) => {
  const change = (rows: unknown) =>
    (rows as { content: string }[]).map(row =>
      row.content.includes('200') ? { ...row, time: Date.UTC(9999, 0) } : row,
    )
  for (const path of ['message/list', 'message/detail/list']) sandbox.when(path, { change })
  await app.open(TAB)
  const row = app.screen(TAB).getByTestId('conversation').filter({ hasText: 'Yusuf Mansoor' })
  await expect(row).toHaveText(/2$/)
  await row.click()
  await expect(bubble(app, '200')).toBeVisible()
  await write(app, 'Yes, please')
  await expect(bubble(app, 'Yes, please').getByRole('img', ARRIVED)).toBeVisible()
  await page.goBack()
  // until he has replied
  await page.waitForTimeout(2000)
  await app.open(TAB)
  await expect(row).toHaveText(/1$/)
})

test('a message that did not go out stays until it does, and never goes twice', async ({
  app,
  page,
  context,
  sandbox,
}) => {
  sandbox.when('message/send', { refuse: 'Busy', times: 1 })
  await app.open(YUSUF)
  const sent = () => sandbox.asked('message/send').map(({ body }) => body.content)
  await expect(bubble(app, 'Then let us go ahead.')).toBeVisible()
  await write(app, '  Salam! 🌙 ‏شكراً <b>100%</b> ')
  const failed = app.screen(CHAT).getByRole('button', { name: 'Send failed, tap to retry' })
  await expect(failed).toBeVisible()

  // the app is closed and opened again, with the server's own rows in the list
  const listed = page.waitForResponse('**/message/list?*')
  await app.open(TAB)
  await listed
  const row = app.screen(TAB).getByTestId('conversation').filter({ hasText: 'Salam!' })
  await expect(row).toContainText('Yusuf')
  await expect(row.getByRole('img', { name: 'Send failed' })).toBeVisible()
  await app.open(YUSUF)
  await expect(bubble(app, 'Salam!')).toHaveText(/Salam! 🌙 ‏شكراً <b>100%<\/b>/)
  await failed.click()
  await expect(bubble(app, 'Salam!').getByRole('img', ARRIVED)).toBeVisible()
  await expect(failed).toBeHidden()
  expect(sent()).toHaveLength(2)

  // what was written in answer while there was no network comes with it
  await context.setOffline(true)
  await page.waitForTimeout(2000)
  await expect(bubble(app, 'I will write back today')).toHaveCount(0)
  await context.setOffline(false)
  await expect(bubble(app, 'I will write back today')).toBeVisible()

  // taken, but the answer was lost
  sandbox.when('message/send', { lose: true, times: 1 })
  await write(app, 'How many boxes?')
  await expect(bubble(app, 'How many boxes?').getByRole('img', ARRIVED)).toBeVisible()
  await expect(bubble(app, 'How many boxes?')).toHaveCount(1)
  await expect(failed).toBeHidden()
  expect(sent()).toHaveLength(3)

  // ended while it was on its way
  sandbox.when('message/send', { delay: 60_000 })
  await write(app, 'Good night')
  await expect(bubble(app, 'Good night').getByRole('img', { name: 'Sending' })).toBeVisible()
  await page.waitForTimeout(200)
  await app.open(YUSUF)
  await expect(bubble(app, 'Good night')).toContainText('Send failed, tap to retry')

  // the server is still at work on it when the app has begun again
  sandbox.calm('message/send')
  sandbox.when('message/send', { delay: 4000, times: 1 })
  await write(app, 'Good morning')
  await expect.poll(() => sent().at(-1)).toBe('Good morning')
  await app.open(YUSUF)
  await bubble(app, 'Good morning').getByRole('button').click()
  await expect(bubble(app, 'Good morning').getByRole('img', ARRIVED)).toBeVisible()
  expect(sent().filter(content => content === 'Good morning')).toHaveLength(1)
})

test('a chat opens at its newest message, or at the first unread one, however long and however many they are', async ({
  app,
  sandbox,
}) => {
  for (const [unread, first] of [
    [0, 'Day 1500:'],
    [47, 'Day 1454:'],
  ] as const) {
    let newest = 0
    const change = (rows: unknown) =>
      (rows as { id: number; content: string }[]).map(row => {
        newest = Math.max(newest, row.id)
        const more = ' The boxes were loaded this morning, and their papers follow by mail.'.repeat((row.id * 7) % 6)
        return { ...row, content: row.content + more, status: row.id > newest - unread ? 'UNREAD' : 'READ' }
      })
    sandbox.when('message/detail/list', { change })
    await app.open(`${CHAT}?userId=121&sessionId=7021`)
    await expect(bubble(app, first)).toBeInViewport({ ratio: 1 })
    // measured, the rows above it may have pushed it away
    await app.page.waitForTimeout(500)
    await expect(bubble(app, first)).toBeInViewport({ ratio: 1 })
  }
})

test('older messages come as one reads up, in their place, and all of them can be reached', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(`${CHAT}?userId=121&sessionId=7021`)
  await expect(bubble(app, 'Day 1500:')).toBeInViewport()
  const view = app.screen(CHAT).locator('.scroller')
  /** How far the topmost message that is wholly in view moves while others come above it. */
  const drift = () =>
    view.evaluate(async scroller => {
      scroller.scrollBy(0, -500)
      // drawn, then measured
      for (const _ of [1, 2]) await new Promise(requestAnimationFrame)
      const top = scroller.getBoundingClientRect().top
      const row = [...scroller.querySelectorAll('[data-test=message]')].find(
        one => one.getBoundingClientRect().top > top,
      )!
      const before = row.getBoundingClientRect().top
      await new Promise(resolve => setTimeout(resolve, 200))
      return Math.abs(row.getBoundingClientRect().top - before)
    })
  for (let step = 0; step < 12; step++) expect(await drift()).toBeLessThan(2)
  const asked = sandbox
    .asked('message/detail/list')
    .map(({ query }) => Number(query.lastMessageId))
    .filter(id => id > 0)
  expect(asked.length).toBeGreaterThan(2)
  expect(asked).toEqual(asked.toSorted((a, b) => b - a))

  // the same from the phone alone, and while the server takes its time
  for (const event of [{ drop: true }, { delay: 60_000 }] as const) {
    sandbox.when('message/detail/list', event)
    await app.open(`${CHAT}?userId=121&sessionId=7021`)
    await expect(bubble(app, 'Day 1500:')).toBeInViewport()
    for (let step = 0; step < 4; step++) await drift()
    await expect(bubble(app, 'Day 1470:')).toBeVisible()
  }
  await page.goBack()
})

/** Until calm, the newest messages that the server has are 50 messages old. */
const holdBack = async (page: Page) => {
  await page.route('**/message/detail/list?*', async route => {
    const url = new URL(route.request().url())
    if (url.searchParams.get('lastMessageId') !== '0') return route.continue()
    const rows = (await (await route.fetch({ url: url.href.replace(/pageSize=\d+/, 'pageSize=70') })).json()) as {
      data: object[]
    }
    await route.fulfill({ json: { ...rows, data: rows.data.slice(50) } })
  })
}

/** Reads up to a day, and gives all days that were seen. */
async function readUp(app: App, last: number) {
  const seen = new Set<number>()
  for (let step = 0; step < 25 && !seen.has(last); step++) {
    for (const text of await app.screen(CHAT).getByTestId('message').allTextContents())
      if (text.startsWith('Day')) seen.add(Number(/Day (\d+)/.exec(text)?.[1]))
    await app
      .screen(CHAT)
      .locator('.scroller')
      .evaluate(view => view.scrollBy(0, -400))
    await app.page.waitForTimeout(150)
  }
  return [...seen].sort((a, b) => a - b)
}
const days = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, index) => from + index)

test('what was written while the chat was closed is read without a hole before older messages that the phone has', async ({
  app,
  page,
}) => {
  await holdBack(page)
  await app.open(`${CHAT}?userId=121&sessionId=7021`)
  await expect(bubble(app, 'Day 1450:')).toBeInViewport()
  await page.unrouteAll({ behavior: 'wait' })

  await app.open(`${CHAT}?userId=121&sessionId=7021`)
  await expect(bubble(app, 'Day 1500:')).toBeInViewport()
  expect((await readUp(app, 1435)).slice(-66)).toEqual(days(1435, 1500))
})

test('what comes while the user looks at something else leads on to older messages, and hides none that was not sent', async ({
  app,
  page,
  sandbox,
}) => {
  await holdBack(page)
  await app.open(`${CHAT}?userId=121&sessionId=7021`)
  await expect(bubble(app, 'Day 1450:')).toBeInViewport()
  sandbox.when('message/send', { refuse: 'Busy', times: 1 })
  await write(app, 'Where is the ship?')
  const failed = bubble(app, 'Where is the ship?').getByRole('button', { name: 'Send failed' })
  await expect(failed).toBeInViewport()
  await page.unrouteAll({ behavior: 'wait' })

  // nothing polls: a pull at the end asks, as coming back to the app does; the question for what came before is lost
  await page.route(/lastMessageId=[1-9]/, route => route.abort(), { times: 1 })
  await app.screen(CHAT).locator('.messages').hover()
  await page.mouse.wheel(0, 100)
  await expect(bubble(app, 'Day 1500:')).toBeInViewport()
  await expect(failed).toBeInViewport()
  await app.screen(CHAT).getByTestId('retry').click()
  expect((await readUp(app, 1435)).slice(-66)).toEqual(days(1435, 1500))
  await app
    .screen(CHAT)
    .locator('.scroller')
    .evaluate(view => view.scrollTo(0, view.scrollHeight))
  await failed.click()
  await expect(bubble(app, 'Where is the ship?').getByRole('img', ARRIVED)).toBeVisible()
})

test('two people write to each other, each in their own chat', async ({ app, page, sandbox, browser }) => {
  const context = await browser.newContext({ viewport: { width: 375, height: 812 } })
  const other = new App(await context.newPage(), sandbox)
  await other.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(2), UID: 2 })
  await other.open(`${CHAT}?userId=1&name=Amina`)
  await app.open(`${CHAT}?userId=2`)
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('李明')
  await write(app, 'Are you there?')
  await expect(page.getByTestId('announcement')).toBeEmpty()
  await expect(bubble(app, 'Are you there?').getByRole('img', ARRIVED)).toBeVisible()

  // nothing polls: a pull at the end asks
  const end = other.screen(CHAT).locator('.messages')
  await end.hover()
  await other.page.mouse.wheel(0, 100)
  await expect(bubble(other, 'Are you there?')).toBeVisible()
  await write(other, 'Always')
  await expect(bubble(other, 'Always').getByRole('img', ARRIVED)).toBeVisible()
  // as whoever begins to write does
  await app.screen(CHAT).getByRole('textbox').blur()
  await app.screen(CHAT).getByRole('textbox').focus()
  await expect(bubble(app, 'Always')).toBeVisible()
  await expect(page.getByTestId('announcement')).toHaveText('Always')
  await write(app, 'Good')
  await expect(bubble(app, 'Are you there?').getByRole('img', { name: 'Read' })).toBeVisible()

  // phone keyboards may keep the last word open, and some put it before the next letter unless it was ended
  const field = app.screen(CHAT).getByRole('textbox')
  const keyboard = await page.context().newCDPSession(page)
  const compose = (text: string) =>
    keyboard.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  await compose('Tomorrow')
  const wordEnded = field.evaluate(
    input => new Promise<void>(resolve => input.addEventListener('compositionend', () => resolve(), { once: true })),
  )
  // the server's mark comes with the messages that are loaded after sending
  const loaded = { name: 'Unread' }
  await expect(bubble(app, 'Good').getByRole('img', loaded)).toBeVisible()
  const countLoads = () => sandbox.asked('message/detail/list').filter(({ query }) => query.userId === '2').length
  const loadsBefore = countLoads()
  await app.screen(CHAT).getByRole('button', { name: 'Send', exact: true }).tap()
  await expect(bubble(app, 'Tomorrow').getByRole('img', loaded)).toBeVisible()
  await wordEnded
  await expect(field).toBeFocused()
  await compose('B')
  await expect(field).toHaveValue('B')
  expect(countLoads()).toBe(loadsBefore + 1)

  // what arrives while the phone is in a pocket is not read before the user returns
  await app.open(`${CHAT}?userId=2`)
  await expect(bubble(app, 'Tomorrow')).toBeVisible()
  await write(other, 'In the evening')
  await expect(bubble(other, 'In the evening').getByRole('img', ARRIVED)).toBeVisible()
  const countReceipts = () => sandbox.asked('message/read').filter(({ uid, body }) => uid === 1 && body.ids).length
  const receiptsBefore = countReceipts()
  const delayLoad = (route: Route) => page.waitForTimeout(500).then(() => route.continue())
  await page.route('**/message/detail/list?*', delayLoad, { times: 1 })
  await field.focus()
  await leaveAndReturn(page, async () => {
    await page.evaluate(() => dispatchEvent(new Event('online')))
    await page.waitForTimeout(1000)
    expect(countReceipts()).toBe(receiptsBefore)
  })
  await expect(bubble(app, 'In the evening')).toBeVisible()
  await expect.poll(countReceipts).toBeGreaterThan(receiptsBefore)

  // what arrives before the whole chat is marked as read is marked too, so it must be shown, even if the response is
  // lost
  sandbox.when('message/read', { delay: 2000, lose: true })
  await app.open(`${CHAT}?userId=2`)
  await expect(bubble(app, 'Good')).toBeVisible()
  await write(other, 'One more thing')
  await expect(bubble(app, 'One more thing')).toBeVisible()
  sandbox.calm('message/read')
  await context.close()

  // a trader's chat, opened without a conversation, is not theirs, and neither is what was typed
  await app.screen(CHAT).getByRole('textbox').fill('My last price')
  await page.waitForTimeout(200)
  await app.open(`${CHAT}?userId=555&name=Trader`)
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('Trader')
  await page.waitForTimeout(500)
  await expect(app.screen(CHAT).getByTestId('message')).toHaveCount(0)
  await expect(app.screen(CHAT).getByRole('textbox')).toHaveValue('')
  await app.open(`${CHAT}?userId=2`)
  await expect(app.screen(CHAT).getByRole('textbox')).toHaveValue('My last price')
})

test('the guide of a tour is greeted at the first tap alone; what a link brings waits for the user', async ({
  app,
  page,
  sandbox,
}) => {
  const words = () => sandbox.asked('message/send').map(({ body }) => body)
  // the first answer is lost, and the server writes its times as texts, in UTC
  const inUtc = (rows: unknown) =>
    (rows as { time: number }[]).map(row => ({ ...row, time: new Date(row.time).toISOString().replace('Z', '') }))
  sandbox.when('message/detail/list', { change: inUtc })
  sandbox.when('message/send', { lose: true, times: 1 })
  await app.open('/pages/travels/travel_product_detail/index?id=2')
  const greeting = /interested in.*Silk Road/
  for (const _ of [1, 2]) {
    await app
      .screen('/pages/travels/travel_product_detail/index')
      .getByRole('button', { name: 'Customer Service' })
      .dblclick()
    await expect(bubble(app, greeting).getByRole('img', ARRIVED)).toBeVisible()
    await expect(bubble(app, greeting)).toHaveCount(1)
    await page.goBack()
  }
  expect(words()).toEqual([
    {
      receiverId: expect.any(String),
      content: expect.stringMatching(greeting),
      source: 'TRAVEL_PRODUCT',
      type: 'text',
    },
  ])

  await app.open(`${CHAT}?userId=555&name=Guide&autoMessage=Hello%2C%20100%25%20sure%3F`)
  await expect(app.screen(CHAT).getByRole('textbox')).toHaveValue('Hello, 100% sure?')
  await page.waitForTimeout(800)
  expect(words()).toHaveLength(1)
})

test('whoever reads in another language now reads older messages in it too', async ({ app, page }) => {
  const ship = bubble(app, 'Day 1443:')
  for (const [locale, words] of [
    ['ar', 'اليوم 1443: السفينة حيث ينبغي أن تكون.Day 1443: the ship is where it should be.'],
    ['en', 'Day 1443: the ship is where it should be.'],
  ] as const) {
    await app.store({ locale })
    await app.open(`${CHAT}?userId=121&sessionId=7021`)
    await expect(bubble(app, 'Day 1500:')).toBeInViewport()
    while (!(await ship.isVisible())) {
      await app
        .screen(CHAT)
        .locator('.scroller')
        .evaluate(view => view.scrollBy(0, -400))
      await page.waitForTimeout(150)
    }
    await expect(ship).toHaveText(words)
  }
  await page.goBack()
})

test('a question that meets an ended sign-in goes out after the next one, in the chat that waits there', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open('/pages/trades/buyer_support/index')
  await app.screen('/pages/trades/buyer_support/index').getByTestId('chat').click()
  await page.getByRole('textbox', { name: 'Please type your question' }).fill('Do you source dates?')
  sandbox.world.tokens.clear()
  await page.getByRole('button', { name: 'Send', exact: true }).click()
  await app.signIn()
  await expect(bubble(app, 'Do you source dates?').getByRole('img', ARRIVED)).toBeVisible()
  expect(sandbox.asked('message/send').map(({ uid }) => uid)).toEqual([undefined, 1])
})

test('a chat whose session has ended keeps its title above the invitation to sign in', async ({ app, sandbox }) => {
  await app.open(TAB)
  await app.screen(TAB).getByTestId('conversation').filter({ hasText: '李明' }).click()
  await expect(app.screen(CHAT).getByRole('heading')).toHaveText('李明')
  sandbox.world.tokens.clear()
  await app.screen(CHAT).getByRole('textbox').focus()
  await expect(app.screen(CHAT).getByRole('button', { name: 'Sign In' })).toBeVisible()
  await expect(app.screen(CHAT).getByRole('heading', { level: 1 })).toHaveText('李明')
})

test('messages show as written, translated or both, and are copied so; a sender without a name is known by the present one', async ({
  app,
  page,
  context,
  sandbox,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  // nothing slides in: the messages are there before their list is drawn
  await page.emulateMedia({ reducedMotion: 'reduce' })
  sandbox.when('message/detail/list', {
    change: rows => (rows as object[]).map(row => ({ ...row, nickname: undefined, avatar: undefined })),
  })
  await app.open(YUSUF)
  await expect(bubble(app, 'The new harvest is in')).toBeInViewport({ ratio: 1 })
  await expect(bubble(app, 'The new harvest is in').getByRole('img', { name: 'Yusuf Mansoor' })).toBeAttached()
  const message = bubble(app, /Then let us go ahead|إذن لنبدأ/)
  await expect(message.locator('img.avatar')).toHaveAttribute('src', sandbox.world.person(1)!.record.avatar!)
  await expect(message).toContainText('Then let us go ahead.إذن لنبدأ.')
  const sheet = page.getByRole('dialog')
  const choose = async (name: string) => {
    await message.locator('.bubble').click({ delay: 700 })
    await sheet.getByRole('button', { name }).click()
    await expect(sheet).toBeHidden()
  }
  await choose('Copy')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('Then let us go ahead.\nإذن لنبدأ.')
  await choose('Translated')
  await expect(message).toHaveText('إذن لنبدأ.')
  await expect(app.screen(CHAT).getByTestId('mode')).toHaveText('EN')
  await app.open(YUSUF)
  await expect(message).toHaveText('إذن لنبدأ.')
  await app.screen(CHAT).getByTestId('mode').click()
  await expect(app.screen(CHAT).getByTestId('mode')).toHaveText('AR/EN')
})

test('a trader is not taken for support, even if the server once returns the trader’s messages for the support chat', async ({
  app,
  page,
  sandbox,
}) => {
  const [response] = await Promise.all([page.waitForResponse('**/message/detail/list?*'), app.open(YUSUF)])
  // the chat loads its newest messages twice
  await page.waitForLoadState('networkidle')
  sandbox.when('message/detail/list', { data: (await response.json()).data, times: 1 })
  await app.open(`${CHAT}?userId=0&name=Support`)
  await expect(bubble(app, 'Then let us go ahead.')).toBeVisible()
  await app.screen(CHAT).getByRole('textbox').fill('Where is my refund?')
  await app.open(TAB)
  await page.waitForTimeout(500)
  await app.screen(TAB).getByTestId('conversation').filter({ hasText: 'Yusuf' }).click()
  await expect(bubble(app, 'Then let us go ahead.')).toBeVisible()
  await expect(app.screen(CHAT).getByRole('textbox')).toHaveValue('')
})

test('the support’s web page is asked for when it is opened first, and again after a failure', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('public/kefu/config', { refuse: 'Busy', times: 1 })
  await app.open('/pages/users/kefu/index')
  await app.screen('/pages/users/kefu/index').getByTestId('retry').click()
  await expect(page.frameLocator('iframe').getByText('How to track my order?')).toBeVisible()
})

test.describe('on a phone of 360 × 640', () => {
  test.use({ viewport: { width: 360, height: 640 } })

  test('a refund that is asked for by chat on a bad train arrives, and arrives once', async ({
    app,
    page,
    context,
    sandbox,
  }) => {
    const ORDER = '/pages/users/ai_order_detail/index'
    const order = app.screen(ORDER)
    await app.store({ locale: 'ar' })
    /** From the order's page, which the user is back on within a second. */
    async function ask(reason: string) {
      await order.getByRole('button', { name: 'طلب استرداد' }).click()
      const sheet = page.getByRole('dialog')
      await sheet.getByRole('textbox').fill(reason)
      await sheet.getByRole('button', { name: 'تأكيد' }).click()
      await expect(app.screen(CHAT)).toBeVisible()
      await page.goBack()
      await expect(order).toBeVisible()
    }
    const sent = (reason: string) =>
      sandbox.asked('message/send').filter(({ body }) => body.content.includes(reason)).length
    const row = app.screen(TAB).getByTestId('conversation').filter({ hasText: 'Tesmira Support' })
    const failed = (reason: string) => bubble(app, reason).getByRole('button', { name: 'تعذّر الإرسال' })

    // a gateway gives up, and the message arrives all the same
    sandbox.when('message/send', { gateway: true, late: 500, times: 1 })
    await app.open(`${ORDER}?orderId=70008`)
    await ask('المرض')

    // a tunnel
    await context.setOffline(true)
    await ask('القطار')
    await expect(app.toast).toContainText('لم تُرسَل رسالتك', { timeout: 30_000 })
    await context.setOffline(false)

    // the app is closed while the third is on its way
    sandbox.when('message/send', { delay: 60_000 })
    await ask('الطقس')
    await expect.poll(() => sent('الطقس')).toBe(1)
    sandbox.calm('message/send')
    await app.open(TAB)
    await expect(row).toHaveCount(1)
    await expect(app.screen(TAB).getByTestId('conversation').filter({ hasText: 'خدمة العملاء' })).toHaveCount(0)
    await expect(row.getByRole('img', { name: 'تعذّر الإرسال' })).toBeVisible()

    await row.click()
    await expect(bubble(app, 'المرض')).toHaveCount(1)
    await expect(failed('المرض')).toHaveCount(0)
    for (const reason of ['القطار', 'الطقس']) {
      await failed(reason).click()
      await expect(failed(reason)).toHaveCount(0)
      await expect(bubble(app, reason)).toHaveCount(1)
    }
    // the last one is looked for before it goes out again
    await expect.poll(() => ['المرض', 'القطار', 'الطقس'].map(sent)).toEqual([1, 1, 2])
    expect(new Set(sandbox.asked('message/send').map(({ body }) => String(body.receiverId)))).toEqual(new Set(['0']))
  })
})
