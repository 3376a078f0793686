import { expect, test, type App } from './app'
import { actAsPhone } from './phone'

const CHAT = '/pages/message/chat'
const TOUR = '/pages/travels/travel_product_detail/index'
const WITHDRAW = '/pages/users/user_cash/index'

/** On phones the keyboard takes its place from the page, which ends above it. */
const showKeyboard = ({ page }: App) => page.setViewportSize({ width: 375, height: 440 })

test('the keyboard covers nothing that is typed into: in a chat, in a sheet and at the end of a form', async ({ app, page, sandbox }) => {
  const asked: unknown[] = []
  await actAsPhone(page, 'ios', { Keyboard: { setAccessoryBarVisible: options => void asked.push(options) } })
  await page.setViewportSize({ width: 375, height: 812 })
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
    await page.setViewportSize({ width: 375, height: 812 })
    await app.open(address)
    if (open) await page.getByTestId(open).click()
    const last = (open ? page.getByRole('dialog') : app.screen(WITHDRAW)).getByRole('textbox').last()
    await last.focus()
    await showKeyboard(app)
    await expect(last).toBeInViewport({ ratio: 1 })
  }
})
