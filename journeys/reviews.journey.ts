import { expect, test } from './app'

const REVIEWS = '/pages/restaurants/comment_list/index'

test.beforeEach(({ app, sandbox }) => app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1) }))

test('reviews are read in one’s own language, filtered, liked and answered', async ({ app, sandbox }) => {
  await app.open(`${REVIEWS}?rid=201`)
  const screen = app.screen(REVIEWS)
  const first = screen.getByRole('article').first()
  await expect(first).toContainText('The children loved the fresh bread.')
  await first.getByRole('button', { name: 'Show Original' }).click()
  await expect(first).toContainText('الأطفال أحبوا الخبز الطازج كثيراً')
  await first.getByRole('button', { name: 'Translate to English' }).click()
  await expect(first).toContainText('Translated from Arabic')

  const second = screen.getByRole('article').nth(1).getByRole('button', { name: 'Like' })
  const likes = Number(await second.textContent())
  await first.getByRole('button', { name: 'Like' }).dblclick()
  // without scrolling, which would take the first away
  await second.dispatchEvent('click')
  await expect(first.getByRole('button', { name: 'Like' })).toHaveText('4')
  await expect(second).toHaveText(`${likes + 1}`)
  expect(sandbox.asked('restaurant/review/like')).toHaveLength(2)

  // a refused answer keeps what was typed
  sandbox.when('restaurant/review/add', { refuse: 'Please be kind', times: 1 })
  await first.getByRole('button', { name: 'Replies' }).click()
  await expect(first.getByRole('textbox')).toBeFocused()
  await first.getByRole('textbox').fill(' See you there & thanks ')
  await first.getByRole('button', { name: 'Send' }).click()
  await expect(app.toast).toHaveText('Please be kind')
  await expect(first.getByRole('textbox')).toHaveValue(' See you there & thanks ')
  sandbox.when('restaurant/review/add', { lose: true, times: 1 })
  await first.getByRole('button', { name: 'Send' }).click()
  await expect(first.getByRole('listitem').last()).toContainText('See you there & thanks')
  expect(sandbox.asked('restaurant/review/add').map(({ body }) => body)).toEqual(
    Array(2).fill({ rid: 201, content: 'See you there & thanks', type: 2, parentId: 201001 }),
  )

  // scrolled away and back, the form does not open the keyboard
  const scrollTo = (top: number) => screen.locator('.scroller').evaluate((view, top) => view.scrollTo({ top }), top)
  await scrollTo(5000)
  await expect(screen.getByRole('textbox')).toHaveCount(0)
  await scrollTo(0)
  await expect(screen.getByRole('textbox')).toBeVisible()
  await expect(screen.getByRole('textbox')).not.toBeFocused()

  // "Poor" shows poor reviews, also when the answer for "Good" comes late
  sandbox.when('restaurant/review/list', { delay: 500, times: 1 })
  await screen.getByRole('tab', { name: /Good/ }).click()
  await screen.getByRole('tab', { name: /Poor/ }).click()
  await expect(screen.getByRole('article').first()).toContainText('slow that evening')
  await expect(screen.getByText('The children loved')).toHaveCount(0)
})

test('a translation stays when the reviews are loaded again, for example after a refused like', async ({
  app,
  page,
  sandbox,
}) => {
  sandbox.when('restaurant/review/list', {
    change: data =>
      JSON.parse(
        JSON.stringify(data, (key, value) => (/^target/.test(key) ? undefined : (value as unknown))),
      ) as unknown,
  })
  await app.open(`${REVIEWS}?rid=201`)
  const first = app.screen(REVIEWS).getByRole('article').first()
  await first.getByRole('button', { name: 'Translate to English' }).click()
  await expect(first).toContainText('Translated from Arabic')
  sandbox.when('restaurant/review/like', { refuse: 'Busy' })
  const isReloaded = page.waitForResponse('**/restaurant/review/list**')
  await first.getByRole('button', { name: 'Like' }).click()
  await (await isReloaded).finished()
  await page.waitForTimeout(200)
  await expect(first).toContainText('Translated from Arabic')
})

test('a language without a translation yet leaves the review as it was', async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), locale: 'tr-TR' })
  await app.open(`${REVIEWS}?rid=201`)
  const translate = app.screen(REVIEWS).getByRole('button', { name: /Türkçe/ })
  sandbox.when('restaurant/review/translate', { delay: 500 })
  await translate.first().click()
  await translate.nth(1).click()
  await expect(app.toast).toHaveText('This review cannot be translated into your language yet')
  await expect(translate.first()).toBeVisible()
  expect(sandbox.asked('restaurant/review/translate')).toHaveLength(2)
})

test('an answer on its way stays with its review while others come before it, and ends with it', async ({
  app,
  page,
  sandbox,
}) => {
  const review = (id: number, source: string) => ({
    id,
    rid: 201,
    nickname: 'Aisha',
    score: 5,
    language: 'en',
    comment: { source },
  })
  const [first, second, newest] = [review(1, 'Fine soup'), review(2, 'Cold rice'), review(3, 'Warm bread')]
  const show = (...data: object[]) => sandbox.when('restaurant/review/list', { data })
  show(first, second)
  await app.open(`${REVIEWS}?rid=201`)
  const screen = app.screen(REVIEWS)
  const answered = screen.getByRole('article').filter({ hasText: 'Cold rice' })
  const comeBack = async () => {
    await screen.getByRole('button', { name: 'Write Review' }).click()
    await expect(app.screen('/pages/restaurants/comment_add/index')).toBeVisible()
    await page.goBack()
  }
  await answered.getByRole('button', { name: 'Replies' }).click()
  await answered.getByRole('textbox').fill('We are sorry')
  const other = screen.getByRole('article').filter({ hasText: 'Fine soup' })
  await other.getByRole('button', { name: 'Replies' }).click()
  await expect(other.getByRole('textbox')).toHaveValue('')
  await answered.getByRole('button', { name: 'Replies' }).click()

  show(newest, first, second)
  await comeBack()
  await expect(screen.getByRole('article')).toHaveCount(3)
  await expect(answered.getByRole('textbox')).toHaveValue('We are sorry')
  await expect(screen.getByRole('textbox')).toHaveCount(1)

  show(newest, first)
  await comeBack()
  await expect(screen.getByRole('article')).toHaveCount(2)
  await expect(screen.getByRole('textbox')).toHaveCount(0)
})
