import { expect, leaveAndReturn, waitUntilStill, test, type App } from './app'

const CHAT = '/pages/travel/chat/index'
const HISTORY = '/pages/travel/chat-history/index'
const ITINERARY = '/pages/travel/itinerary-detail/index'

test.beforeEach(async ({ app, sandbox }) => {
  sandbox.world.thinkingTime = 0
  await app.store({
    LOGIN_STATUS_TOKEN: sandbox.world.signIn(1),
    UID: 1,
    USER_INFO: { uid: 1, nickname: 'أمينة 小明' },
  })
})

const messages = (app: App) => app.screen(CHAT).getByTestId('message')
const field = (app: App) => app.screen(CHAT).getByRole('textbox')

async function ask(app: App, question: string) {
  await field(app).fill(question)
  await app.screen(CHAT).getByRole('button', { name: 'Send' }).click()
}

test('from a question to tours, a plan on the map, and a saved trip to ask about', async ({ app, page, sandbox }) => {
  await app.open(CHAT)
  const chat = app.screen(CHAT)
  await chat.getByRole('textbox').fill('Istanbul in October, two adults and two children')
  await chat.getByRole('button', { name: 'Send' }).click()
  await expect(messages(app)).toHaveText([
    /Istanbul in October, two adults and two children/,
    /These halal tours have places left/,
  ])
  await expect(chat.getByTestId('planner-product').first()).toContainText(/Istanbul and Cappadocia.*¥9,160\sCNY/)

  // what it asks back is answered by the next words
  await chat.getByRole('button', { name: 'How old are the children?' }).click()
  await expect(chat.getByText('Answering:')).toBeVisible()
  sandbox.when('ai/prompt/async', { lose: true, times: 1 })
  await ask(app, 'Five and nine, please plan three days')
  await expect(messages(app).last()).toContainText('Here are 3 calm days')
  expect(sandbox.asked('ai/prompt/async').map(({ body }) => body.prompt)).toEqual([
    'Istanbul in October, two adults and two children',
    '[Answering: "How old are the children?"]\n\nFive and nine, please plan three days',
  ])

  await chat.getByTestId('planner-plan').last().click()
  const sheet = page.getByTestId('plan-sheet')
  await expect(sheet.getByTestId('map').locator('.callout')).toHaveText(['Hagia Sophia', 'Balat', 'Üsküdar'])
  await expect(sheet.getByText('Coloured houses and a pottery hour')).toBeAttached()
  await page.goBack()
  await expect(sheet).toBeHidden()

  await messages(app).last().getByRole('button', { name: 'Save Itinerary' }).click()
  await expect(app.toast).toHaveText('Saved!')
  const trip = app.screen(ITINERARY)
  await expect(trip.getByRole('heading', { name: 'Istanbul without hurry' })).toBeVisible()
  await expect(trip.getByTestId('day')).toHaveCount(3)
  await expect(trip.getByTestId('day').first()).toContainText(/Day 1.*Hagia Sophia.*19:00/)
  await trip.getByRole('button', { name: 'Ask AI' }).click()
  await expect(field(app)).toHaveValue('I want to learn more about my trip to Istanbul')
  // half a question waits for whoever comes back
  await field(app).fill('Where can we pray')
  await page.goBack()
  await trip.getByRole('button', { name: 'Ask AI' }).click()
  await expect(field(app)).toHaveValue('Where can we pray')
  // a question is sent even if its user leaves before it is on its way, and is there again if it is refused, even
  // after they have returned
  sandbox.when('chat-history', { delay: 1000, times: 1 })
  sandbox.when('ai/prompt/async', { refuse: 'Closed for today', delay: 2000, times: 1 })
  await field(app).press('Enter')
  await page.goBack()
  await expect.poll(() => sandbox.asked('ai/prompt/async').at(-1)!.body.prompt).toBe('Where can we pray')
  await trip.getByRole('button', { name: 'Ask AI' }).click()
  await expect(field(app)).toHaveValue('Where can we pray')
  await page.goBack()

  // a choice of tours is kept as well
  await waitUntilStill(trip.getByRole('button', { name: 'Ask AI' }))
  await page.goBack()
  await chat.locator('.scroller').evaluate(view => view.scrollTo(0, 0))
  await messages(app).filter({ hasText: 'These halal tours' }).getByRole('button', { name: 'Save Itinerary' }).click()
  // tours to choose from are no trip of as many days, at the price of all of them
  await expect(trip.getByText(/^\d tours$/)).toBeVisible()
  await expect(trip.locator('.summary')).not.toContainText('¥')
  await trip.getByTestId('planner-product').first().click()
  await expect(app.screen('/pages/travels/travel_product_detail/index')).toBeVisible()
})

test.describe('two who plan a week on a small phone', () => {
  test.use({ viewport: { width: 360, height: 640 } })
  test('see each plan on its own map, get the answer that they did not wait for, and find what they saved', async ({
    app,
    page,
    sandbox,
  }) => {
    await app.store({ locale: 'ar' })
    await app.open(CHAT)
    const map = page.getByTestId('map')
    const openPlan = async (question: string, plan: string) => {
      await field(app).fill(question)
      await field(app).press('Enter')
      await messages(app).last().getByTestId('planner-plan').filter({ hasText: plan }).click()
      await expect(map.locator('.pin')).toHaveText(['1', '2', '3', '4', '5', '6', '7'])
    }
    await openPlan('خطط لنا سبعة أيام في إسطنبول', 'إسطنبول على مهل')
    // names stand apart; one without room comes at a tap
    const name = map.locator('.callout').filter({ hasText: 'آيا صوفيا' })
    await expect(name).toBeHidden()
    await map.locator('.pin').first().click()
    await expect(name).toBeVisible()
    await page.goBack()
    await openPlan('خطط لنا سبعة أيام في دبي', 'دبي على مهل')
    await expect(map.locator('.callout').first()).toHaveText('الفهيدي')
    await expect(map.locator('.pin').last()).toBeInViewport()
    await page.goBack()

    // saved, and gone on at once
    const save = messages(app).last().getByRole('button', { name: 'حفظ' })
    await save.click()
    await expect(messages(app).last().getByRole('button', { name: 'تم الحفظ' })).toBeVisible()
    sandbox.world.thinkingTime = 4000
    await field(app).fill('وأين نأكل؟')
    await field(app).press('Enter')
    await expect.poll(() => sandbox.asked('ai/prompt/async').length).toBe(3)
    await app.open(HISTORY)
    await app.screen(HISTORY).getByTestId('session').first().click()
    await expect(messages(app).last()).toContainText('يخطط لرحلتك')
    await expect(messages(app).last()).toContainText('هنا يأكل أهل المدينة')
    await messages(app).filter({ hasText: 'دبي على مهل' }).getByRole('button', { name: 'تم الحفظ' }).click()
    await expect(app.screen(ITINERARY).getByRole('heading', { name: 'دبي على مهل' })).toBeVisible()
  })
})

test('a long wait can be given up, and says when it fails; the question is there again', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.world.thinkingTime = 1e9
  await page.clock.install()
  await app.open(CHAT)
  await ask(app, 'Dubai')
  await expect(messages(app).last()).toHaveText('AI is planning your trip…')
  await expect(field(app)).toBeDisabled()
  await page.clock.runFor(13_000)
  await expect(messages(app).last()).toContainText('Checking halal restaurants')
  await messages(app).last().getByRole('button', { name: 'Cancel' }).click()
  await expect(messages(app).last()).toHaveText('Request cancelled.')

  // the phone slept while the answer was written
  await ask(app, 'Dubai')
  await expect.poll(() => sandbox.asked('ai/prompt/async').length).toBe(2)
  sandbox.world.thinkingTime = 0
  await page.clock.fastForward(3_600_000)
  await expect(messages(app).last()).toContainText('These halal tours have places left')

  sandbox.when('ai/prompt/async', { refuse: 'Closed for today' })
  const long = 'Dubai '.repeat(660).trim()
  await ask(app, long)
  await expect(messages(app).last()).toHaveText(/Sorry, I encountered an error. Please try again.\s*Closed for today/)
  await expect(field(app)).toHaveValue(long)
})

test('half an answer, or one that holds HTML, is shown as far as it goes', async ({ app, page, sandbox }) => {
  sandbox.when('*', {
    change: data =>
      typeof data === 'object' && data && 'guidanceMessage' in data
        ? {
            text: '<p>Go <b>now</b></p><img src=x onerror="document.title=\'broken\'">',
            aiPlan: {
              available: true,
              plans: [
                {
                  mapPoints: [
                    { latitude: 0, longitude: 0 },
                    { latitude: '41', longitude: '29', name: '<img src=x onerror="document.title=\'broken\'">' },
                    { latitude: 41, longitude: 29, name: 'Ferry' },
                  ],
                },
              ],
            },
            recommendedProducts: [
              null,
              { name: 'Old town', productType: 'poi', price: 'free' },
              { name: 'By boat', price: 120, currency: 'USD' },
            ],
          }
        : data,
  })
  await app.open(CHAT)
  await ask(app, 'Dubai')
  const last = messages(app).last()
  await expect(last).toContainText('Go now')
  const products = last.getByTestId('planner-product')
  await expect(products.filter({ hasText: 'By boat' })).toContainText('$120')
  await products.first().click()
  await expect(page.getByTestId('product-sheet')).toContainText(/Old town.*free/)
  await page.goBack()
  await last.getByRole('tab', { name: 'AI trip plan' }).click()
  await last.getByTestId('planner-plan').click()
  const pins = page.getByTestId('map').locator('.pin')
  await expect(pins).toHaveCount(2)
  // the second is at the same place, where the name of the first is shown
  await waitUntilStill(pins.first())
  await expect(page.getByTestId('plan-sheet')).toContainText('No halal restaurants known here yet')
  await expect(page).not.toHaveTitle('broken')
})

test('earlier conversations are found, gone on with and deleted; a refusal deletes nothing', async ({
  app,
  page,
  sandbox,
}) => {
  await app.open(CHAT)
  const drawer = page.getByTestId('history')
  await app.screen(CHAT).getByRole('button', { name: 'History' }).click()
  const rows = drawer.getByTestId('session')
  await expect(rows).toHaveCount(5)
  await expect(rows.first()).toContainText(/^Istanbul in October, two adult\.\.\..*Here are 4 calm days/)
  // the drawer does not hide that the conversation is still loading, and another one can be chosen meanwhile
  sandbox.when('chat-history/messages', { delay: 2500, times: 1 })
  await rows.nth(2).click()
  await expect(drawer).toBeHidden({ timeout: 2000 })
  await app.screen(CHAT).getByRole('button', { name: 'History' }).click()
  await rows.nth(1).click()
  await page.waitForTimeout(2500)
  await expect(messages(app)).toHaveText([/Where do people eat/, /People who live there eat here/])
  sandbox.world.thinkingTime = 1e9
  await ask(app, 'Thank you')
  await expect(messages(app)).toHaveCount(4)
  await expect.poll(() => sandbox.asked('ai/prompt/async').map(({ body }) => body.groupId)).toEqual(['chat_2'])

  // what was just said is there, without a pull: the question first, then the answer
  await app.screen(CHAT).getByRole('button', { name: 'History' }).click()
  await expect(rows.first()).toContainText('Thank you')
  sandbox.world.thinkingTime = 0
  await page.goBack()
  await expect(messages(app).last()).toContainText('You are welcome')
  await app.screen(CHAT).getByRole('button', { name: 'History' }).click()
  await expect(rows.first()).toContainText('You are welcome')
  await drawer.getByRole('button', { name: 'View Full History' }).click()
  const page2 = app.screen(HISTORY)
  await page2.getByRole('button', { name: 'Search conversations...' }).click()
  await page2.getByRole('searchbox').fill('DUBAI')
  await expect(page2.getByTestId('session')).toHaveText([/A week in Dubai/])

  const remove = async () => {
    await page2.getByTestId('session').getByRole('button', { name: 'Delete' }).click()
    await expect(page.getByRole('dialog')).toContainText(
      'If you saved an itinerary from this chat, you will no longer be able to open it',
    )
    await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click()
  }
  sandbox.when('chat-history/chat_4', { refuse: 'Not today', times: 1 })
  await remove()
  await expect(app.toast).toHaveText('Not today')
  await expect(page2.getByTestId('session')).toHaveCount(1)
  await remove()
  await expect(app.toast).toHaveText('Deleted')
  await expect(page2.getByText('No chat history')).toBeVisible()
  await page2.getByRole('button', { name: 'Clear' }).click()
  await expect(page2.getByTestId('session')).toHaveCount(4)

  // a finger held on a row asks what to do with it
  const row = page2.getByTestId('session').first().getByRole('button').first()
  await waitUntilStill(row)
  await row.click({ delay: 700 })
  await page.getByTestId('action-sheet').getByRole('button', { name: 'Open Chat' }).click()
  await expect(messages(app).first()).toContainText('Where do people eat')
})

test('the conversation that was chosen last stays, whatever becomes of the first one', async ({
  app,
  page,
  sandbox,
}) => {
  const chooseAnother = async () => {
    await app.screen(CHAT).getByRole('button', { name: 'History' }).click()
    await page.getByTestId('history').getByTestId('session').nth(1).click()
    await expect(messages(app)).toHaveText([/Where do people eat/, /People who live there eat here/])
  }
  sandbox.when('chat-history/messages', { delay: 6000, times: 1 })
  await app.open(`${CHAT}?groupId=chat_1`)
  await chooseAnother()
  await expect(field(app)).toBeEnabled()
  await expect(messages(app).first()).toContainText('Where do people eat')

  // a first conversation that was refused is not loaded again when the user returns to the app
  sandbox.when('chat-history/messages', { refuse: 'Closed for today', times: 1 })
  await app.open(`${CHAT}?groupId=chat_1`)
  await expect(app.screen(CHAT).getByText('Closed for today')).toBeVisible()
  await chooseAnother()
  sandbox.world.thinkingTime = 1e9
  await ask(app, 'Thank you')
  await expect.poll(() => sandbox.asked('ai/prompt/async').length).toBe(1)
  await leaveAndReturn(page)
  sandbox.world.thinkingTime = 0
  await expect(messages(app)).toHaveText([/Where do people/, /People who live/, /Thank you/, /You are welcome/])
})

test('a conversation or a trip that does not load says why, and can be asked for again', async ({ app, sandbox }) => {
  sandbox.when('chat-history/messages', { refuse: 'Closed for today', times: 1 })
  await app.open(`${CHAT}?groupId=chat_1`)
  await expect(app.screen(CHAT).getByText('Closed for today')).toBeVisible()
  await app.screen(CHAT).getByTestId('retry').click()
  await expect(messages(app).last()).toContainText('Here are 4 calm days')

  await app.open(`${ITINERARY}?id=1`)
  await expect(app.screen(ITINERARY).getByText('This itinerary does not exist any more')).toBeVisible()
  await expect(app.screen(ITINERARY).getByTestId('retry')).toBeVisible()
  await app.open(ITINERARY)
  await expect(app.screen(ITINERARY).getByText('Itinerary not found')).toBeVisible()
})
