import type { Locator, Page } from '@playwright/test'
import { SAMPLE_ACCOUNT } from '../sandbox/people'
import { expect, test, waitForHistory, type App } from './app'
import { simulatePhone } from './phone'

const HOME = '/pages/index/index'
const PROFILE = '/pages/user/index'
const RESTAURANTS = '/pages/restaurants/restaurant_list/index'
const CHAT = '/pages/message/chat'
const TOUR = '/pages/travels/travel_product_detail/index'
const PRODUCT = '/pages/goods_details/index'
const LOGIN = '/pages/users/login/index'
const CHECKOUT = '/pages/users/order_confirm/index'
const WITHDRAW = '/pages/users/user_cash/index'

/** On phones the keyboard takes its place from the page, which ends above it. */
const showKeyboard = ({ page }: App) => page.setViewportSize({ width: 360, height: 340 })

test('the keyboard covers nothing that is typed into: in a chat, in a sheet and at the end of a form', async ({
  app,
  page,
  sandbox,
}) => {
  const asked: unknown[] = []
  await simulatePhone(page, 'ios', { Keyboard: { setAccessoryBarVisible: options => void asked.push(options) } })
  await page.setViewportSize({ width: 360, height: 640 })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record })

  await app.open(`${CHAT}?userId=101&sessionId=7001&name=Yusuf&source=TRADE`)
  const newest = app.screen(CHAT).getByTestId('message').last()
  await expect(newest).toBeInViewport()
  // the keys that put a keyboard for numbers away
  await expect.poll(() => asked).toEqual([{ isVisible: true }])
  await app.screen(CHAT).getByRole('textbox').focus()
  await showKeyboard(app)
  await expect(app.screen(CHAT).getByRole('textbox')).toBeInViewport({ ratio: 1 })
  await expect(newest).toBeInViewport()

  for (const [address, open] of [
    [`${TOUR}?id=1`, 'book'],
    [WITHDRAW, undefined],
  ] as const) {
    await page.setViewportSize({ width: 360, height: 640 })
    await app.open(address)
    if (open) await page.getByTestId(open).click()
    const last = (open ? page.getByRole('dialog') : app.screen(WITHDRAW)).getByRole('textbox').last()
    await last.focus()
    await showKeyboard(app)
    await expect(last).toBeInViewport({ ratio: 1 })
  }
})

const hasFocus = (target: Locator) => target.evaluate(element => element === document.activeElement)

/** Presses Tab, or another key, until the target has the focus. */
async function tabTo(target: Locator, key = 'Tab') {
  await expect(target).toBeEnabled()
  for (let presses = 0; presses < 80 && !(await hasFocus(target)); presses++) await target.page().keyboard.press(key)
  await expect(target).toBeFocused()
}

test('by keys alone: a sign-in, a purchase with a variant, and a booking for two with another date and a mistake', async ({
  app,
  page,
  sandbox,
}) => {
  const press = (key: string) => page.keyboard.press(key)
  await app.open(`${PRODUCT}?id=1`)
  const product = app.screen(PRODUCT)
  const buy = product.getByTestId('buy')
  const variants = page.getByRole('dialog')
  // the title is loaded after the page
  await expect(product.getByRole('heading', { level: 1 })).toBeFocused()
  await tabTo(buy)
  await press('Enter')
  const login = app.screen(LOGIN)
  await expect(login.getByRole('heading', { name: 'Sign In' })).toBeFocused()
  await expect(page).toHaveTitle('Sign In')
  await tabTo(login.getByRole('button', { name: 'Account Login' }))
  await press('Enter')
  await tabTo(login.getByLabel('Email/Phone'))
  await page.keyboard.type(SAMPLE_ACCOUNT.email)
  await tabTo(login.getByRole('button', { name: 'Continue' }))
  await press('Enter')
  const question = page.getByTestId('modal')
  await expect(question.getByRole('heading')).toBeFocused()
  await tabTo(question.getByTestId('modal-confirm'))
  await press('Enter')
  await tabTo(login.getByLabel('Please enter your password'))
  await page.keyboard.type(SAMPLE_ACCOUNT.password)
  await press('Enter')

  await tabTo(buy)
  await press('Enter')
  // what has opened is heard before anything can be bought; the buttons beneath it stay in reach
  await expect(variants).toBeFocused()
  await tabTo(variants.getByRole('radio', { name: 'Pistachio' }))
  await press('Space')
  await expect(variants.getByRole('status').first()).toHaveText(/^\$\d/)
  await tabTo(buy)
  // sooner, it would be the second press of two
  await page.waitForTimeout(500)
  await press('Enter')
  await expect(app.screen(CHECKOUT).getByRole('heading', { level: 1 })).toBeFocused()
  expect(sandbox.asked('order/pre/order').map(({ body }) => body.orderDetails[0].attrValueId)).toEqual([1004])
  await press('Shift+Tab')
  await press('Enter')
  await expect(buy).toBeFocused()
  await tabTo(product.getByRole('button', { name: 'Selected' }))
  await press('Enter')
  await expect(variants).toBeFocused()
  const add = product.getByRole('button', { name: 'Add Cart' })
  await tabTo(add)
  await press('Enter')
  await expect(variants).toBeHidden()
  await expect(add).toBeFocused()

  await app.open(`${TOUR}?id=1`)
  await tabTo(app.screen(TOUR).getByTestId('book'))
  await press('Enter')
  const form = page.getByTestId('booking')
  await expect(page.getByRole('heading', { name: 'Booking Information' })).toBeFocused()
  const date = form.getByTestId('date')
  await tabTo(date)
  const before = await date.textContent()
  await press('Enter')
  const wheels = page.getByTestId('date-picker')
  await expect(wheels).toBeFocused()
  await tabTo(wheels.getByRole('group', { name: 'year' }).getByRole('button', { pressed: true }))
  await press('ArrowDown')
  await tabTo(wheels.getByRole('button', { name: 'Done' }), 'Shift+Tab')
  await press('Enter')
  await expect(date).toBeFocused()
  const year = Number(before!.trim().slice(0, 4)) + 1
  await expect(date).toContainText(String(year))

  const submit = form.getByTestId('submit')
  await tabTo(submit)
  await press('Enter')
  await expect(
    form
      .getByRole('group')
      .filter({ has: page.getByRole('alert') })
      .first(),
  ).toBeFocused()
  const phone = form.getByLabel('Phone Number')
  await expect(phone).toHaveAccessibleDescription('Still missing: Phone Number')
  await tabTo(phone)
  await page.keyboard.type('+60123456789')
  for (const person of [0, 1]) {
    for (const field of ['First Name', 'Last Name', 'Passport ID']) {
      await tabTo(form.getByLabel(field).nth(person))
      await page.keyboard.type(`Amina${person}`)
    }
  }
  await tabTo(form.getByRole('checkbox'))
  await press('Space')
  await tabTo(submit)
  await press('Enter')
  await expect(app.screen(CHECKOUT).getByText('2 adults')).toBeVisible()
  expect(sandbox.asked('orders/tour-booking')).toHaveLength(1)
})

test('whoever goes back to Home with the phone’s own button finds the focus where it was', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open()
  const entry = page.getByRole('navigation').getByRole('button', { name: 'Restaurants' })
  await entry.click()
  await expect(app.screen('/pages/restaurants/restaurant_list/index')).toBeVisible()
  await waitForHistory(page)
  await page.goBack()
  await expect(entry).toBeFocused()
})

test('by keys alone: from Profile through a sign-in to a restaurant, with a search and a filter', async ({
  app,
  page,
  sandbox,
}) => {
  const press = (key: string) => page.keyboard.press(key)
  const said = page.getByTestId('announcement')
  await app.open()
  await tabTo(page.getByRole('button', { name: 'Profile' }))
  await press('Enter')
  await tabTo(app.screen(PROFILE).getByRole('button', { name: 'Login Now' }))
  await press('Enter')
  await app.signIn()
  await expect(app.screen(HOME).getByRole('heading', { level: 1 })).toBeFocused()

  // a banner stands still while Enter would open it
  const banners = app.screen(HOME).locator('.banners').first()
  await tabTo(banners.getByRole('button').first())
  const position = () => banners.locator('.strip').evaluate(strip => strip.scrollLeft)
  await page.waitForTimeout(5000)
  expect(await position()).toBe(0)

  await tabTo(app.screen(HOME).getByRole('button', { name: 'Restaurants', exact: true }))
  await press('Enter')
  const list = app.screen(RESTAURANTS)
  await expect(list.getByRole('heading', { level: 1 })).toBeFocused()
  const field = list.getByRole('searchbox')
  await tabTo(field)
  await page.keyboard.type('nothing like it')
  await press('Enter')
  await expect(said).toHaveText("Can't find any halal restaurants nearby?")
  await tabTo(list.getByRole('button', { name: 'Clear' }))
  await press('Enter')
  await expect(field).toBeFocused()
  await expect(said).toHaveText(/^Restaurants: \d+/)

  const filter = list.getByRole('button', { expanded: false }).last()
  await tabTo(filter)
  for (const close of ['Escape', 'Enter']) {
    await press('Enter')
    await tabTo(list.getByRole('button', { name: 'Rating First' }))
    await press(close)
    await expect(list.locator('.panel')).toBeHidden()
    await expect(filter).toBeFocused()
  }
  await press('Enter')
  await tabTo(list.getByTestId('restaurant-card').first())
  await expect(list.locator('.panel')).toBeHidden()
  expect(sandbox.asked('restaurant/list').at(-1)!.query.sortType).toBe('4')
})

test('by keys alone: the fields of a purchase request, the products of a category, and a chat', async ({
  app,
  page,
  sandbox,
}) => {
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  await app.open('/pages/tradeLeads/buyer/publish/index')
  const request = app.screen('/pages/tradeLeads/buyer/publish/index')
  await tabTo(request.getByLabel('Product Name'))
  await page.keyboard.press('Enter')
  await expect(request.getByLabel('Description')).toBeFocused()
  await expect(request.getByLabel('Description')).toHaveValue('')

  await app.open('/pages/goods_cate/goods_cate')
  const categories = app.screen('/pages/goods_cate/goods_cate')
  await tabTo(categories.getByRole('navigation').getByRole('button').nth(2))
  await page.keyboard.press('Enter')
  await page.keyboard.press('Tab')
  await expect(categories.getByRole('region').nth(2).getByTestId('kind').first()).toBeFocused()

  await app.open(`${CHAT}?userId=101&sessionId=7001&name=Yusuf`)
  const message = app.screen(CHAT).getByRole('textbox')
  await tabTo(message)
  await page.keyboard.type('Good morning')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  await expect(message).toHaveValue('')
  await expect(message).toBeFocused()
})

/** Returns how much of the focused control's outline contrasts with what it covers: 1 for a line all around it. */
async function measureFocusRing(page: Page) {
  const control = page.locator(':focus')
  const { x, y, width, height } = (await control.boundingBox())!
  const margin = 4
  const clip = {
    x: Math.max(0, x - margin),
    y: Math.max(0, y - margin),
    width: width + 2 * margin,
    height: height + 2 * margin,
  }
  const takePicture = () =>
    page.screenshot({ clip, animations: 'disabled' }).then(picture => picture.toString('base64'))
  const withRing = await takePicture()
  await control.evaluate(element => (element.dataset.noRing = ''))
  const withoutRing = await takePicture()
  await control.evaluate(element => delete element.dataset.noRing)
  const contrastingPixels = await page.evaluate(
    async pictures => {
      const [before, after] = await Promise.all(
        pictures.map(async picture => {
          const bitmap = await createImageBitmap(
            new Blob([Uint8Array.from(atob(picture), character => character.charCodeAt(0))]),
          )
          const context = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d')!
          context.drawImage(bitmap, 0, 0)
          const { data } = context.getImageData(0, 0, bitmap.width, bitmap.height)
          return Array.from({ length: data.length / 4 }, (_, pixel) =>
            [0.2126, 0.7152, 0.0722].reduce(
              (luminance, weight, channel) => luminance + weight * (data[4 * pixel + channel]! / 255) ** 2.2,
              0.05,
            ),
          )
        }),
      )
      return before!.filter((luminance, pixel) => Math.max(luminance / after![pixel]!, after![pixel]! / luminance) >= 3)
        .length
    },
    [withRing, withoutRing],
  )
  return contrastingPixels / (2 * (width + height))
}

test('the focus ring is visible on each kind of control, on green bars and photos too', async ({
  app,
  page,
  sandbox,
}) => {
  await page.emulateMedia({ reducedMotion: 'reduce' })
  await app.store({ LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1 })
  const kinds = new Set<string>()
  for (const address of [
    HOME,
    '/pages/travel/index',
    '/pages/restaurants/restaurant_detail/index?rid=201',
    '/pages/order_addcart/order_addcart',
  ]) {
    await app.open(address)
    await expect(page.getByRole('heading', { level: 1 }).last()).toBeFocused()
    for (let presses = 0; presses < 16; presses++) {
      await page.keyboard.press('Tab')
      const kind = await page.evaluate(
        () => `${document.activeElement!.className} ${getComputedStyle(document.activeElement!).color}`,
      )
      // the page itself has the focus between its last and first control
      if (kinds.has(kind) || !(await page.locator(':focus').count())) continue
      kinds.add(kind)
      expect.soft(await measureFocusRing(page), `${address}: ${kind}`).toBeGreaterThan(0.5)
    }
  }
})
