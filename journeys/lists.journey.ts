import type { Locator } from '@playwright/test'
import { paginate } from '../sandbox/world'
import { expect, test, type App } from './app'

const TRADE = '/pages/trades/index'

/** What the server has, for others to change while somebody looks at it. */
function market(app: App, path: string) {
  const row = (id: number) => ({
    id,
    name: `Number ${id}`,
    productName: `Number ${id}`,
    quantity: id,
    unit: 'ton',
    description: 'Large and soft. '.repeat(id % 7),
    certification: [],
    patent: [],
    minPrice: '5',
    priceType: 'SINGLE',
    currencyCode: 'USD',
    currencySymbol: '$',
  })
  const all = Array.from({ length: 60 }, (_, index) => row(index + 1))
  let last = 100
  app.sandbox.when(path, { change: () => paginate(all, app.sandbox.asked(path).at(-1)!) })
  return {
    publish: (count: number) => all.unshift(...Array.from({ length: count }, () => row(++last)).reverse()),
    takeDown: (...ids: number[]) =>
      ids.forEach(id =>
        all.splice(
          all.findIndex(one => one.id === id),
          1,
        ),
      ),
  }
}

/** The places that a card has in the pictures drawn while something goes on. */
async function placesOf(card: Locator, during: () => Promise<void>) {
  const row = (await card.elementHandle())!
  const places = row.evaluateHandle(element => {
    const places = new Set<string>()
    // told with each picture, as it is drawn
    const look = () =>
      new IntersectionObserver(([seen], one) => {
        const { left, top, height } = seen!.boundingClientRect
        if (height) places.add(`${left} ${Math.round(top / 2) * 2}`)
        one.disconnect()
        look()
      }).observe(element as Element)
    look()
    return places
  })
  await during()
  return (await places).evaluate(places => [...places])
}

for (const [tab, path, card, near] of [
  ['Buy Leads', 'trade-leads/list', 'lead', 24],
  ['Sell Offers', 'trade/product/list', 'offer', 22],
] as const)
  test(`${tab}: others publish and take down, and nobody loses their place or taps what has just come in`, async ({
    app,
    page,
    sandbox,
  }) => {
    await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
    const server = market(app, path)
    await app.open(TRADE)
    const screen = app.screen(TRADE)
    await screen.getByRole('tab', { name: tab }).click()
    const cards = screen.getByTestId(card)
    const one = (id: number) => cards.filter({ hasText: new RegExp(`Number ${id}(?!\\d)`) })
    const open = async (id: number) => {
      await one(id).getByRole('button').last().click()
      await expect(screen).toBeHidden()
    }
    await expect(one(1)).toBeVisible()
    while (!(await one(25).isVisible())) await cards.last().scrollIntoViewIfNeeded()
    await one(25).evaluate(
      element => (element.closest('.scroller')!.scrollTop += element.getBoundingClientRect().top - 200),
    )

    for (const change of [
      () => server.publish(1),
      () => server.publish(12),
      () => server.takeDown(3, 7, 15),
      () => (server.takeDown(near), server.publish(2)),
    ]) {
      const asked = sandbox.asked(path).length
      const places = await placesOf(one(25), async () => {
        await open(25)
        change()
        await page.goBack()
        await expect.poll(() => sandbox.asked(path).length).toBeGreaterThan(asked + 1)
        await page.waitForTimeout(400)
      })
      expect(places).toHaveLength(1)
    }

    // at the beginning of the list new ones come in on view
    await one(25).evaluate(element => (element.closest('.scroller')!.scrollTop = 0))
    await page.waitForTimeout(500)
    await open(115)
    server.publish(1)
    await page.goBack()
    await one(116).waitFor()
    const { x, y } = (await cards.first().getByRole('button').last().boundingBox())!
    const tap = () => page.touchscreen.tap(x + 20, y + 20)
    await tap()
    await page.waitForTimeout(500)
    await expect(screen).toBeVisible()
    await tap()
    await expect(screen).toBeHidden()
  })

test('of many people who write meanwhile none is missed', async ({ app, page, sandbox }) => {
  const people = Array.from({ length: 60 }, (_, index) => ({
    id: index + 1,
    userId: 501 + index,
    nickname: `Number ${index + 1}`,
    content: 'Salam',
    time: 1.2e12 - index,
    unread: 0,
  }))
  sandbox.when('message/list', { change: () => paginate(people, sandbox.asked('message/list').at(-1)!) })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open('/pages/message/list')
  const screen = app.screen('/pages/message/list')
  /** Reads all of the list until this is on view. */
  const readUntil = (sign: Locator) =>
    expect(async () => {
      for (let top = 0; top < 5000; top += 500) {
        await screen.locator('.scroller').evaluate((view, top) => view.scrollTo({ top }), top)
        await page.waitForTimeout(50)
      }
      await expect(sign).toBeVisible({ timeout: 100 })
    }).toPass({ timeout: 12_000 })
  await readUntil(screen.getByText('No more'))
  await screen.getByText('Number 60').click()
  await expect(screen).toBeHidden()
  people.unshift(...people.splice(30).map((person, index) => ({ ...person, time: Date.now() - index, unread: 1 })))
  await page.goBack()
  await readUntil(screen.getByRole('tab', { name: 'All Unread: 30' }))
})

test('the tabs of both lists of orders stay on view', async ({ app, sandbox }) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  for (const [path, address] of [
    ['/pages/users/order_list/index', '/pages/users/order_list/index?status=4'],
    ['/pages/users/ai_order_list/index'],
  ] as const) {
    await app.open(address ?? path)
    const screen = app.screen(path)
    await expect(screen.getByRole('article').first()).toBeVisible()
    await screen.locator('.scroller').evaluate(element => element.scrollTo({ top: 500 }))
    await expect(screen.getByRole('article').first()).not.toBeInViewport()
    await expect(screen.getByRole('tab', { selected: true }).first()).toBeInViewport()
  }
})
