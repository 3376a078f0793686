import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { payShopOrder } from '@/services/orders/shopPayment'
import { useAppStore } from '@/store/app'
import { openDialogs, shownToast, type ModalOptions } from '@/utils/screen/dialogs'
import { closeAllAndOpen, getTopPage, goBack, goBackTo, openPages } from '@/utils/screen/pageStack'
import { NoResponseError } from '@/utils/server/errors'
import { getUserAbortSignal, token, userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import {
  askSandbox,
  formScreens,
  openCheckout,
  pass,
  payoutPicture,
  settle,
  TOUR_PRICE,
  world,
  type Checkout,
  type FormScreen,
} from './moneyScreens'

// Plays random sequences of what users and networks do, against the sandbox's records: money must move only as often as
// the user agreed to, and no success may be reported that these records do not show. `MONEY_SEQUENCES` sets how many
// are played, `MONEY_SEED` repeats one.

vi.mock('@/utils/form/storedForms', () => ({
  storedForms: { list: async () => [], put: async () => {}, delete: async () => {} },
}))
const wechat = vi.hoisted(() => ({ pay: async (_: { orderNo?: string }) => {} }))
vi.mock('@/platform/payment', () => ({ canPayBy: async () => true, payByWechat: (order: object) => wechat.pay(order) }))

const SEQUENCES = Number(process.env.MONEY_SEQUENCES ?? 300)
const FIRST_SEED = Number(process.env.MONEY_SEED ?? 1)
const STEPS = 16
const MINUTE_MS = 60_000

type FormKind = keyof typeof formScreens
const FORM_KINDS = Object.keys(formScreens) as FormKind[]
const KINDS_BY_PATH: Record<string, FormKind | 'order' | 'payment'> = {
  'promoter/payout': 'payout',
  'wallet/transfer': 'transfer',
  'orders/tour-booking': 'booking',
  'order/create': 'order',
  'order/pay': 'payment',
}

/** A request that moves money, until the user knows its outcome. */
interface OpenRequest {
  kind: string
  /** Only for payments. */
  orderNo?: string
  /** Whether the user has agreed to send others of its kind, and to pay the same order again. */
  isAccepted?: boolean
  mayRepeat?: boolean
}

/** Returns a function that returns random numbers from 0 to 1, the same for each seed. */
function createRandom(seed: number) {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), 1 | state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32
  }
}

async function play(seed: number) {
  const random = createRandom(seed)
  const pick = <T>(values: readonly T[]) => values[Math.floor(random() * values.length)]!
  const uid = 1000 + seed
  const start = Date.now()
  const log: string[] = []
  const note = (line: string) => log.push(`${((Date.now() - start) / 1000).toFixed(0)} s: ${line}`)
  /** Thrown after each step, because the app would handle an error that is thrown while it sends a request. */
  let failure: Error | undefined
  const check = (isTrue: unknown, message: string) => {
    if (!isTrue) failure ??= new Error(`Seed ${seed}: ${message}\n${log.join('\n')}`)
  }

  const person = { uid, nickname: 'Amina', nowMoney: 1000, brokeragePrice: 1000 }
  world.people.push({ ...world.people[0]!, record: person })
  const sessionToken = world.signIn(uid)
  const signIn = () => {
    userId.value = uid
    token.value = sessionToken
    // the balance was topped up on another phone
    useAppStore().UPDATE_USERINFO({ uid, nowMoney: 0, brokeragePrice: 1000 })
  }
  signIn()

  const getOrders = () => world.shopOrders.filter(row => row.uid === uid)
  const getRecords: Record<FormKind, () => number[]> = {
    payout: () => world.promotion.payouts.filter(row => row.uid === uid).map(({ extractPrice }) => extractPrice),
    transfer: () => world.getBalanceChanges(uid, 'nowMoney').flatMap(({ amount }) => (amount > 0 ? [amount] : [])),
    booking: () => world.orders.filter(row => row.uid === uid).map(({ totalAmount }) => totalAmount),
  }
  /** What the user was told to have succeeded, or has done on another phone. */
  const known: { kind: FormKind; amount: number }[] = []
  const openRequests = new Set<OpenRequest>()
  function startRequest(kind: string, orderNo?: string) {
    const request: OpenRequest = { kind, orderNo }
    if (kind === 'booking' || kind === 'order') return request
    for (const earlier of openRequests) {
      if (earlier.kind !== kind) continue
      const isSame = earlier.orderNo === orderNo
      check(isSame ? earlier.mayRepeat : earlier.isAccepted, `${kind}: sent again without a question`)
      earlier.mayRepeat = false
      if (isSame) openRequests.delete(earlier)
    }
    openRequests.add(request)
    return request
  }
  const endPayment = (orderNo?: string) => {
    for (const request of openRequests) if (request.orderNo === orderNo) openRequests.delete(request)
  }

  // The network

  let isOffline = false
  const refuse = () => Response.json({ code: 500, message: 'Busy' })
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    if (isOffline) throw new TypeError('Failed to fetch')
    const kind = options.method === 'POST' ? KINDS_BY_PATH[url.replace(/.*\/api\/front\//, '')] : undefined
    if (!kind) return random() < 0.03 ? refuse() : askSandbox(url, options)
    const body = JSON.parse(String(options.body)) as { orderNo: string; payType: string; qrcodeUrl: string }
    const fault = pick(['none', 'none', 'none', 'refuse', 'drop', 'lose', 'gateway', 'late', 'slow'] as const)
    note(`POST ${kind} ${String(options.body)}: ${fault}`)
    const request = payoutsByPicture.get(body.qrcodeUrl) ?? startRequest(kind, body.orderNo)
    if (fault === 'refuse') {
      openRequests.delete(request)
      return refuse()
    }
    if (fault === 'drop') throw new TypeError('Failed to fetch')
    const delay = fault === 'late' || fault === 'slow' ? pick([2000, 8000, 25_000, 2 * MINUTE_MS]) : 0
    const response = (async () => {
      if (delay) await new Promise(resolve => setTimeout(resolve, delay))
      note(`${kind} is carried out`)
      return body.payType === 'weixin' && kind === 'payment'
        ? Response.json({ code: 200, data: { payType: 'weixin', jsConfig: { orderNo: body.orderNo } } })
        : askSandbox(url, options)
    })()
    if (fault === 'late') throw new TypeError('Failed to fetch')
    const answer = await response
    if (fault === 'lose') throw new TypeError('Failed to fetch')
    if (fault === 'gateway') return Response.json({ message: 'The upstream server is timing out' }, { status: 504 })
    // after the app has given up, the response reaches nobody
    if (!options.signal!.aborted && openRequests.delete(request) && body.payType === 'weixin')
      preparedPayments.set(body.orderNo, request)
    return answer
  })
  /** WeChat payments by order. They move no money before WeChat opens, which it does not if the user has left. */
  const preparedPayments = new Map<string, OpenRequest>()
  /** Payouts that began with the upload of their picture, by its URL. */
  const payoutsByPicture = new Map<string, OpenRequest>()
  payoutPicture.upload = async () => {
    const userSignal = getUserAbortSignal()
    const request = startRequest('payout')
    const url = `/code${payoutsByPicture.size}.png`
    payoutsByPicture.set(url, request)
    note(`${url} is uploaded`)
    await new Promise(resolve => setTimeout(resolve, pick([0, 8000, MINUTE_MS])))
    if (!userSignal?.aborted && random() < 0.8) return url
    openRequests.delete(request)
    throw new NoResponseError('Lost')
  }
  /** WeChat takes the money at once, and tells the server later. */
  wechat.pay = async ({ orderNo = '' }) => {
    const request = preparedPayments.get(orderNo)
    if (request) openRequests.add(request)
    preparedPayments.delete(orderNo)
    const outcome = pick(['paid', 'paid', 'silent', 'failed'] as const)
    const delay = pick([0, 2000, 40_000, 10 * MINUTE_MS])
    note(`WeChat: ${outcome}, the server hears of it after ${delay} ms`)
    if (outcome === 'failed') {
      endPayment(orderNo)
      throw new Error('Cancelled')
    }
    setTimeout(() => {
      const order = getOrders().find(({ orderId }) => orderId === orderNo)
      if (order) order.paid = true
    }, delay)
    if (outcome === 'silent') throw new DOMException('', 'TimeoutError')
  }

  // What the user does

  const forms: Partial<Record<FormKind, FormScreen>> = {}
  function show(kind: FormKind) {
    const screen = forms[kind]
    if (screen && openPages.value.includes(screen.page)) {
      if (getTopPage() !== screen.page) goBackTo(screen.page)
      return screen
    }
    leave(kind)
    return (forms[kind] = formScreens[kind]())
  }
  function leave(kind: FormKind) {
    const screen = forms[kind]
    if (!screen) return
    if (getTopPage() === screen.page) goBack()
    screen.close()
    delete forms[kind]
  }
  async function enterAndSubmit(kind: FormKind) {
    const { api } = show(kind)
    const amount = kind === 'booking' ? TOUR_PRICE! : pick([15, 20])
    api.enter(amount)
    if (!(await api.submit())) return
    note(`told: ${kind} of ${amount} succeeded`)
    known.push({ kind, amount })
    // the same booking from two pages is sent once
    const count = kind === 'booking' ? 1 : known.filter(other => other.kind === kind && other.amount === amount).length
    check(
      getRecords[kind]().filter(record => record === amount).length >= count,
      `${kind} of ${amount}: said to have happened more often than it has`,
    )
  }

  const checkouts: Checkout[] = []
  async function buy() {
    if (isOffline) return
    const checkout = await openCheckout(pick(['yue', 'weixin']), random() < 0.5).catch(() => undefined)
    if (!checkout) return
    checkouts.push(checkout)
    void payCheckout(checkout)
  }
  async function payCheckout({ page, api, variantId }: Checkout) {
    if (!openPages.value.includes(page)) return
    goBackTo(page)
    const result = await api.submit()
    if (!result) return
    note(`result page of ${result.order_id}`)
    const order = getOrders().find(({ orderId }) => orderId === result.order_id)
    check(order?.orderInfoList[0]!.attrId === variantId, `${result.order_id} contains something else`)
    if (order?.paid) endPayment(order.orderId)
  }
  async function payFromList() {
    const order = pick(getOrders().filter(({ paid }) => !paid))
    if (!order) return
    const { orderId: orderNo, payPrice, currency } = order
    // the price may have been 0 when the order was loaded
    const total = pick([payPrice, payPrice, payPrice, 0])
    const result = await payShopOrder({ orderNo, payType: pick(['yue', 'weixin']) }, { total, currency }).catch(
      (error: Error) => error.message,
    )
    note(`payment of ${orderNo}: ${result}`)
    if (result !== 'paid' && result !== 'paidBefore') return
    check(order.paid, `${orderNo} is called paid`)
    check(total || result === 'paidBefore', `${orderNo} is paid, but not for what was displayed`)
    endPayment(orderNo)
  }

  async function answerDialog(isConfirmed = random() < 0.7) {
    // of several, only the first is visible
    const dialog = openDialogs.find(({ kind }) => kind === 'modal')
    if (!dialog) return
    const { content = '' } = dialog.options as ModalOptions
    // reading takes time
    await pass(1000)
    note(`${content} ${isConfirmed ? 'confirmed' : 'declined'}`)
    check(!/[¥￥]/.test(content), `"${content}" names another currency`)
    const kind = /^Your (withdrawal|transfer|payment) of/.exec(content)?.[1]?.replace('withdrawal', 'payout')
    if (isConfirmed)
      for (const request of openRequests)
        if (request.kind === kind) Object.assign(request, { isAccepted: true, mayRepeat: true })
    ;(dialog.answer as (value: boolean) => void)(isConfirmed)
    await settle()
  }

  async function closeAndOpenApp() {
    for (const dialog of [...openDialogs]) (dialog.answer as (value: undefined) => void)(undefined)
    // for the code, this is as if another user had signed in: it drops everything that is not stored
    userId.value = 1
    FORM_KINDS.forEach(leave)
    for (const { close } of checkouts.splice(0)) close()
    closeAllAndOpen('/pages/index/index')
    await pass(2000)
    signIn()
  }

  // each user mainly does one thing, so that it meets itself
  const favourite = pick([...FORM_KINDS, 'shop'] as const)
  const doFavourite = () => {
    if (favourite === 'shop') return random() < 0.3 ? buy() : void payFromList()
    // opens the screen again, perhaps while the other one is still sending
    if (random() < 0.3) leave(favourite)
    void enterAndSubmit(favourite)
  }
  const taps = [
    ...Array<() => unknown>(6).fill(doFavourite),
    () => void enterAndSubmit(pick(FORM_KINDS)),
    buy,
    () => checkouts.length && void payCheckout(pick(checkouts)),
    () => void payFromList(),
    () => leave(pick(FORM_KINDS)),
  ]
  const events = [
    ...Array<() => unknown>(4).fill(() => pass(pick([500, 12_000, 25_000, MINUTE_MS, 3 * MINUTE_MS]))),
    () => void (isOffline = !isOffline),
    closeAndOpenApp,
    // on another phone
    () => {
      const amount = pick([15, 20])
      world.promotion.payouts.unshift({ id: 0, uid, status: 0, extractPrice: amount, at: Date.now() })
      known.push({ kind: 'payout', amount })
      const order = getOrders()[0]
      if (order) world.shopOrders.unshift({ ...order, id: order.id + 1e6, orderId: `${order.orderId}X`, paid: false })
    },
  ]
  async function step(act: () => unknown) {
    await act()
    await settle()
    check(!/Connection timeout|Unknown error/.test(shownToast.value?.text ?? ''), shownToast.value?.text ?? '')
    if (failure) throw failure
  }
  for (let count = 0; count < STEPS; count++) {
    // an open dialog covers the buttons
    if (random() < 0.4) await step(pick(events))
    else await step(openDialogs.length ? answerDialog : pick(taps))
  }
  await step(closeAndOpenApp)
  storage.removeItem('sent_unanswered')
  // the sandbox searches all of them
  for (const rows of [world.ledger, world.orders, world.shopOrders, world.promotion.payouts])
    rows.splice(0, rows.length)
}

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  vi.setSystemTime('2027-01-02T09:00:00Z')
  for (const method of ['warn', 'error'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  setActivePinia(createPinia())
  useAppStore()
  closeAllAndOpen('/pages/index/index')
  for (const variant of world.goods[1]!.variants) variant.stock = 1e6
})
afterAll(() => void vi.useRealTimers())

test(
  'money moves only as often as its user agreed to, and no success is reported that the server has not confirmed',
  { timeout: 600_000 },
  async () => {
    for (let seed = FIRST_SEED; seed < FIRST_SEED + SEQUENCES; seed++) await expect(play(seed)).resolves.toBeUndefined()
  },
)
