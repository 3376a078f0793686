import { expect, test } from './app'

const CATEGORIES = '/pages/goods_cate/goods_cate'
const LIST = '/pages/goods_list/index'
const SEARCH = '/pages/goods_search/index'
const PRODUCT = '/pages/goods_details/index'

test('a visitor finds a kind of product through the categories, whose names follow the scrolling', async ({
  app,
  sandbox,
}) => {
  await app.open(CATEGORIES)
  const screen = app.screen(CATEGORIES)
  const name = (text: string) => screen.getByRole('navigation').getByRole('button', { name: text })
  await expect(name('Dates and sweets')).toHaveAttribute('aria-current', 'true')
  // the last one reaches the top as well
  await name('Scents and care').click()
  await expect
    .poll(async () => (await screen.getByRole('heading', { name: 'Scents and care' }).boundingBox())!.y)
    .toBeLessThan(140)
  await expect(name('Scents and care')).toHaveAttribute('aria-current', 'true')
  await screen.getByRole('heading', { name: 'Prayer' }).evaluate(heading => heading.scrollIntoView())
  await expect(name('Scents and care')).toHaveAttribute('aria-current', 'false')

  await screen.getByRole('searchbox').fill('  ')
  await screen.getByRole('searchbox').press('Enter')
  await expect(app.toast).toHaveText('Please type what you are looking for')
  await screen.getByTestId('kind').filter({ hasText: 'Ajwa dates' }).click()
  await expect(app.screen(LIST).getByTestId('product-line').first()).toContainText('Ajwa dates')
  expect(sandbox.asked('products')[0]!.query).toEqual({
    keyword: '',
    priceOrder: '',
    salesOrder: '',
    news: '0',
    cid: '12',
    page: '1',
    limit: '20',
  })
})

test('products are sorted and searched, and the last thing asked for is what shows', async ({ app, page, sandbox }) => {
  await app.open(LIST)
  const screen = app.screen(LIST)
  const products = screen.getByTestId('product-line')
  const prices = () =>
    products
      .locator('.price:not(.member .price)')
      .allTextContents()
      .then(texts => texts.map(text => Number(text.replace('$', ''))))
  await expect(products.first()).toBeVisible()
  const [first] = await prices()

  // the slow answer comes after the quick one
  sandbox.when('products', { delay: 800, times: 1 })
  await screen.getByRole('button', { name: /^Sales/ }).click()
  await screen.getByRole('button', { name: /^Price/ }).click()
  const isSorted = async () => {
    const shown = await prices()
    return shown.length > 1 && shown.every((price, index) => !index || price >= shown[index - 1]!)
  }
  await expect.poll(isSorted).toBe(true)
  await screen.getByRole('button', { name: /^Price/ }).click()
  await expect.poll(async () => (await prices())[0]).toBeGreaterThan(first!)
  await screen.getByRole('button', { name: /^Price/ }).click()
  await expect.poll(async () => (await prices())[0]).toBe(first)
  const orders = sandbox.asked('products').map(({ query }) => [query.priceOrder, query.salesOrder])
  expect(orders).toEqual([
    ['', ''],
    ['', 'asc'],
    ['asc', ''],
    ['desc', ''],
    ['', ''],
  ])

  await screen.getByRole('searchbox').fill('dates & nuts 50% ')
  await screen.getByRole('searchbox').press('Enter')
  // the keyboard makes room for the results
  await expect(screen.getByRole('searchbox')).not.toBeFocused()
  await expect(screen.getByTestId('empty')).toHaveText('No matching products found')
  expect(sandbox.asked('products').at(-1)!.query.keyword).toBe('dates & nuts 50%')
  await screen.getByTestId('product-card').first().click()
  await expect(app.screen(PRODUCT)).toBeVisible()

  // it is the same list after a sign-in on the way to a product: only users bargain for the cheapest dates
  await page.goBack()
  await screen.getByRole('searchbox').fill('dates')
  await screen.getByRole('searchbox').press('Enter')
  await screen.getByRole('button', { name: /^Price/ }).click()
  await products.first().click()
  await app.signIn()
  await expect(page.getByRole('button', { name: 'Start Bargaining' })).toBeVisible()
  await page.goBack()
  await expect(products.first()).toContainText('dates')
  await expect(screen.getByRole('searchbox')).toHaveValue('dates')
  expect(sandbox.asked('products').at(-1)!.query).toMatchObject({ keyword: 'dates', priceOrder: 'asc' })
})

test('a search keeps its words through a failure, and comes page by page', async ({ app, page, sandbox }) => {
  await app.open(SEARCH)
  const screen = app.screen(SEARCH)
  const field = screen.getByRole('searchbox')
  await expect(field).toBeFocused()
  await screen.getByRole('button', { name: 'Search', exact: true }).click()
  await expect(app.toast).toHaveText('Please enter a search term')
  await expect(app.toast).toBeHidden()

  sandbox.when('products', { refuse: 'The shop is busy', times: 1 })
  await screen.getByRole('button', { name: 'prayer mat', exact: true }).click()
  await expect(screen.getByTestId('failed')).toContainText('The shop is busy')
  await expect(field).toHaveValue('prayer mat')
  await screen.getByTestId('retry').click()
  const found = screen.getByTestId('product-line')
  await expect(found.first()).toContainText('prayer mat')
  await expect(page.getByTestId('announcement')).toHaveText(/^Products: \d+\+$/)
  while (!(await screen.getByText('No more results').isVisible())) await found.last().scrollIntoViewIfNeeded()
  expect(
    sandbox
      .asked('products')
      .map(({ query }) => query.page)
      .slice(0, 3),
  ).toEqual(['1', '1', '2'])

  await field.fill('')
  await expect(screen.getByRole('heading', { name: 'Popular Searches' })).toBeVisible()
})

test('an article leads to its product; a tab shows its own articles, however late those of another come', async ({
  app,
  page,
  sandbox,
}) => {
  const LIST = '/pages/news_list/index'
  const ARTICLE = '/pages/news_details/index'
  await app.open(LIST)
  const screen = app.screen(LIST)
  const articles = screen.getByTestId('article')
  await expect(articles).toHaveCount(5)
  sandbox.when('article/list/1', { delay: 800, times: 1 })
  await screen.getByRole('tab', { name: 'Makers' }).click()
  await screen.getByRole('tab', { name: 'Guides' }).click()
  await expect(articles.first()).toContainText('Packing a prayer mat')
  await page.waitForTimeout(900)
  await expect(articles).toHaveCount(4)

  await articles.first().click()
  const article = app.screen(ARTICLE)
  await expect(article.getByRole('heading', { name: 'Packing...', includeHidden: true })).toBeAttached()
  await article.getByTestId('product').click()
  await expect(app.screen(PRODUCT)).toBeVisible()

  // a link that names no article, and an article that is gone
  await app.open(`${ARTICLE}?id=99`)
  await expect(app.screen(ARTICLE).getByTestId('failed')).toContainText('This article is gone')
  await app.open(ARTICLE)
  await expect(app.screen('/pages/index/index')).toBeVisible()
})
