import { createPinia, setActivePinia } from 'pinia'
import { createRenderer, ref } from 'vue'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { Sandbox } from '../../sandbox/sandbox'
import { createPreOrder, loadPreOrderApi } from '@/api/preOrder'
import type { TravelProductDetail } from '@/api/travel'
import type { SentNote } from '@/config/stored/sending'
import type { PagePath } from '@/config/pages'
import { useShopOrder } from '@/pages/users/order_confirm/shopOrder'
import { useBooking } from '@/pages/travels/travel_product_detail/bookingSubmission'
import { usePayout } from '@/pages/users/user_cash/payout'
import { useTransfer } from '@/pages/users/user_payment/transfer'
import { payShopOrder } from '@/services/orders/shopPayment'
import { useAppStore } from '@/store/app'
import { useSubmit } from '@/utils/form/submit'
import { openDialogs, shownToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { PAGE_KEY } from '@/utils/screen/page'
import { closeAllAndOpen, getTopPage, goBackTo, openPage, openPages, type OpenPage } from '@/utils/screen/pageStack'
import { token, userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'

// Plays random sequences of what users and networks do, against the sandbox's records: money must move only as often as the
// user agreed to, and no text may say more than these records. `MONEY_SEQUENCES` sets how many are played, `MONEY_SEED` repeats one.

vi.mock('@/utils/form/storedForms', () => ({ storedForms: { list: async () => [], put: async () => {}, delete: async () => {} } }))

const SEQUENCES = Number(process.env.MONEY_SEQUENCES ?? 300)
const FIRST_SEED = Number(process.env.MONEY_SEED ?? 1)
const STEPS = 16
/** The sandbox needs no longer than this to carry out a request. */
const MAX_DELAY_MS = 120_000
const MINUTE_MS = 60_000

type Kind = SentNote['kind'] | 'payment'
const KINDS_BY_PATH: Record<string, Kind> = {
  'promoter/payout': 'payout',
  'wallet/transfer': 'transfer',
  'orders/tour-booking': 'booking',
  'order/create': 'order',
  'order/pay': 'payment',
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

const sandbox = new Sandbox()
const { world } = sandbox
const tour = { id: 3, title: 'Tour', price: 100, currency: 'USD' } as TravelProductDetail

/** Requests that the sandbox is answering. Without a network in between, that takes no time on the simulated clock. */
let runningRequests = 0
async function answer(url: string, options?: RequestInit) {
  runningRequests++
  try {
    return await sandbox.fetch(url, options)
  } finally {
    runningRequests--
  }
}
async function settle() {
  do await new Promise(setImmediate)
  while (runningRequests)
}
async function pass(ms: number) {
  let isOver = false
  setTimeout(() => (isOver = true), ms)
  await settle()
  while (!isOver) {
    vi.advanceTimersToNextTimer()
    await settle()
  }
}

const { createApp } = createRenderer<object, object>({
  insert() {},
  remove() {},
  patchProp() {},
  createElement: () => ({}),
  createText: () => ({}),
  createComment: () => ({}),
  setText() {},
  setElementText() {},
  parentNode: () => null,
  nextSibling: () => null,
})

/** Opens a page and runs its composables, without its template. */
function mountPage<T>(path: PagePath, setup: () => T) {
  ;(openPage as (path: PagePath) => void)(path)
  const page = getTopPage()!
  page.user = String(userId.value)
  let api!: T
  const app = createApp({
    setup() {
      api = setup()
      return () => null
    },
  })
  app.provide(PAGE_KEY, page)
  app.mount({})
  return { page, api, app }
}

/** The screens from which money is moved, with what their user can do on them. */
const screens = {
  payout: () =>
    mountPage('/pages/users/user_cash/index', () => {
      const { form, submit } = usePayout()
      return {
        enter: (amount: number) => Object.assign(form.bank, { name: 'Amina', cardum: '6222', bankName: 'Bank Islam', money: String(amount) }),
        getEntered: () => form.bank.money,
        submit,
      }
    }),
  transfer: () =>
    mountPage('/pages/users/user_payment/index', () => {
      const amount = ref('')
      const { transfer } = useTransfer(amount, { validate: () => Boolean(amount.value), clearErrors() {} }, ref('USD'))
      return { enter: (value: number) => (amount.value = String(value)), getEntered: () => amount.value, submit: transfer }
    }),
  booking: () =>
    mountPage('/pages/travels/travel_product_detail/index', () => {
      const { form, book } = useBooking(tour)
      const enter = () => {
        const traveler = { firstName: 'Amina', lastName: 'Rahman', passportId: 'A1' }
        Object.assign(form, { date: '2027-02-01', phone: '1', adults: [traveler], children: [], isAgreed: true })
      }
      return { enter, getEntered: () => form.phone, submit: book }
    }),
}
type Screen = {
  page: OpenPage
  app: ReturnType<typeof createApp>
  api: { enter: (amount: number) => unknown; getEntered: () => string; submit: () => Promise<boolean | undefined> }
}

async function play(seed: number) {
  const random = createRandom(seed)
  const pick = <T>(values: readonly T[]) => values[Math.floor(random() * values.length)]!
  const uid = 1000 + seed
  const log: string[] = []
  const note = (line: string) => log.push(`${((Date.now() - start) / 1000).toFixed(0)} s: ${line}`)
  /** Thrown after each step, because the app would handle an error that is thrown while it sends a request. */
  let failure: Error | undefined
  const check = (isTrue: unknown, message: string) => {
    if (!isTrue) failure ??= new Error(`Seed ${seed}: ${message}\n${log.join('\n')}`)
  }
  const start = Date.now()

  world.people.push({ ...world.people[0]!, record: { uid, nickname: 'Amina', nowMoney: 1000, brokeragePrice: 1000 } })
  const sessionToken = world.signIn(uid)
  const signIn = () => {
    userId.value = uid
    token.value = sessionToken
    // the balance was topped up on another phone
    useAppStore().UPDATE_USERINFO({ uid, nowMoney: 0, brokeragePrice: 1000 })
  }
  signIn()

  /** What the sandbox has carried out: amounts by kind, and for payments the numbers of the paid orders. */
  const getRecords = (kind: Kind): (number | string)[] =>
    ({
      payout: () => world.promotion.payouts.filter(row => row.uid === uid).map(({ extractPrice }) => extractPrice),
      transfer: () => world.getBalanceChanges(uid, 'nowMoney').flatMap(({ amount }) => (amount > 0 ? [amount] : [])),
      booking: () => world.orders.filter(row => row.uid === uid).map(({ totalAmount }) => totalAmount),
      order: () => world.shopOrders.filter(row => row.uid === uid).map(({ payPrice }) => payPrice),
      payment: () => world.shopOrders.filter(row => row.uid === uid && row.paid).map(({ orderId }) => orderId),
    })[kind]()
  /** Requests that the sandbox will carry out later. */
  const lateRequests: { kind: Kind; what: number | string }[] = []
  /** What the user has been told to have happened, or has done on another phone. */
  const known: { kind: Kind; what: number | string }[] = []
  const count = (rows: { kind: Kind; what: number | string }[], kind: Kind, what: number | string) => rows.filter(row => row.kind === kind && row.what === what).length
  const countRecords = (kind: Kind, what: number | string) => getRecords(kind).filter(record => record === what).length
  const getNotes = (kind: Kind) =>
    (storage.getItem('sent_unanswered') || []).filter(note => note.uid === String(uid) && (kind === 'payment' ? note.made : note.kind === kind && !note.made))

  let isOffline = false
  /** When the user last agreed to send something although nobody could tell what had become of the last time. */
  let acceptedRiskAt = 0
  /** Counts taps, answers and news, to tell what the user knew at which tap. */
  let lastEvent = 0
  let lastConfirmation = 0
  const lastTaps = new Map<Kind, number>()
  const lastNews = new Map<Kind, number>()
  /** Orders whose payment is in progress for the app. */
  const payingOrders = new Set<string>()

  /** Checks that the user has agreed to this request, knowing what has become of all earlier ones. */
  function checkConsent(kind: Kind, what: number | string) {
    if (kind === 'payment') {
      check(!payingOrders.has(String(what)), `two payments of ${what} at once`)
      return check(!getRecords('payment').includes(what), `${what} is paid again`)
    }
    const newsAt = lastNews.get(kind) ?? 0
    if (kind === 'payout' || kind === 'transfer')
      check(newsAt < lastTaps.get(kind)! || newsAt < lastConfirmation, `${kind} of ${what} sent although an earlier one arrived after the tap`)
    for (const amount of new Set(getRecords(kind)))
      if (kind !== 'order') check(countRecords(kind, amount) === count(known, kind, amount), `${kind} of ${what} sent before its user knew of the one of ${amount}`)
    // another checkout may be paying at the same time: a payment ends within a minute
    const isSimilarPayment = ({ amount, at }: SentNote) => amount === what && at < Date.now() - MINUTE_MS
    const similarNotes = kind === 'order' ? getNotes('payment').filter(isSimilarPayment) : kind === 'booking' ? [] : getNotes(kind).slice(0, -1)
    for (const { at } of similarNotes) check(at <= acceptedRiskAt, `${kind} of ${what} sent without a question`)
  }

  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    if (isOffline) throw new TypeError('Failed to fetch')
    const kind = options.method === 'POST' ? KINDS_BY_PATH[url.replace(/.*\/api\/front\//, '')] : undefined
    if (!kind) return answer(url, options)
    const body = JSON.parse(String(options.body)) as Record<string, unknown>
    const what = kind === 'payment' ? String(body.orderNo) : kind === 'order' ? orderTotal : Number(body.money ?? body.price ?? body.totalAmount)
    checkConsent(kind, what)
    const fault = pick(['none', 'none', 'none', 'drop', 'lose', 'gateway', 'late', 'late gateway', 'slow'] as const)
    note(`POST ${kind} ${what}: ${fault}`)
    if (fault === 'none') return answer(url, options)
    if (fault === 'drop') throw new TypeError('Failed to fetch')
    if (kind === 'payment') {
      payingOrders.add(String(what))
      options.signal!.addEventListener('abort', () => payingOrders.delete(String(what)))
    }
    const delay = fault === 'lose' || fault === 'gateway' ? 0 : pick([2000, 8000, 40_000, MAX_DELAY_MS])
    const late = { kind, what }
    lateRequests.push(late)
    const done = (async () => {
      if (delay) await new Promise(resolve => setTimeout(resolve, delay))
      const response = await answer(url, options)
      lateRequests.splice(lateRequests.indexOf(late), 1)
      note(`${kind} ${what} is carried out`)
      return response
    })()
    try {
      if (fault === 'slow') return await done
      if (!delay) await done
      if (fault.includes('gateway')) return Response.json({ message: 'The upstream server is timing out' }, { status: 504 })
      throw new TypeError('Failed to fetch')
    } finally {
      payingOrders.delete(String(what))
    }
  })

  const open: Partial<Record<keyof typeof screens, Screen>> = {}
  const show = (kind: keyof typeof screens) => {
    const shown = (open[kind] ??= screens[kind]() as Screen)
    if (getTopPage() === shown.page) return shown
    if (openPages.value.includes(shown.page)) goBackTo(shown.page)
    else {
      leave(kind)
      open[kind] = screens[kind]() as Screen
    }
    return open[kind]
  }
  function leave(kind: keyof typeof screens) {
    open[kind]?.app.unmount()
    delete open[kind]
  }

  function submit(kind: keyof typeof screens) {
    const { api } = show(kind)
    const amount = kind === 'booking' ? tour.price! : Number(api.getEntered())
    lastTaps.set(kind, ++lastEvent)
    void api.submit().then(isSent => {
      if (!isSent) return
      lastNews.set(kind, ++lastEvent)
      note(`told: ${kind} of ${amount} succeeded`)
      known.push({ kind, what: amount })
    })
  }

  let orderTotal = 0
  interface Checkout {
    page: OpenPage
    app: Screen['app']
    api: { submit: () => Promise<{ order_id: unknown } | undefined> }
  }
  const checkouts: Checkout[] = []
  async function openCheckout() {
    if (isOffline) return
    const { data } = await createPreOrder('buyNow', [{ productId: 2, attrValueId: world.goods[1]!.variants[0]!.id, productNum: 1 }])
    const preOrderNo = data.preOrderNo
    const { total, currency } = await loadPreOrderApi(preOrderNo).then(({ data: { orderInfoVo } }) => ({ total: orderInfoVo.proTotalFee, currency: orderInfoVo.currency }))
    orderTotal = total
    const checkout = mountPage('/pages/users/order_confirm/index', () => {
      const { placeAndPayOrder } = useShopOrder()
      const order = {
        preOrderNo,
        payType: 'yue',
        payChannel: 'weixinh5',
        mark: '',
        realName: 'Amina',
        phone: '1',
        storeId: 1,
        addressId: 0,
        couponId: 0,
        useIntegral: false,
        shippingType: 2 as const,
      }
      return useSubmit(() => placeAndPayOrder(order, { payType: 'yue' }, { total, currency }))
    })
    checkouts.push(checkout)
    payCheckout(checkout)
  }
  function payCheckout({ page, api }: Checkout) {
    if (!openPages.value.includes(page)) return
    goBackTo(page)
    void api.submit().then(result => result && note(`result page of ${result.order_id}`))
  }
  async function payFromList() {
    const order = pick(world.shopOrders.filter(row => row.uid === uid && !row.paid))
    if (!order) return
    const result = await payShopOrder({ orderNo: order.orderId, payType: 'yue' }, { total: order.payPrice, currency: order.currency }).catch((error: Error) => error.message)
    note(`payment of ${order.orderId}: ${result}`)
    check(result !== 'Insufficient balance!', 'enough money is called too little')
    if (result === 'paid' || result === 'paidBefore') check(order.paid, `${order.orderId} is called paid`)
  }

  const KINDS_BY_TITLE: [RegExp, Kind][] = [
    [/^Withdrawal of/, 'payout'],
    [/^Transfer of/, 'transfer'],
    [/^Booking for/, 'booking'],
    [/^Order for/, 'order'],
    [/^Payment of/, 'payment'],
  ]
  const checkedDialogs = new Set<number>()
  /** Checks the texts of new dialogs against the sandbox's records. */
  function readDialogs() {
    for (const { id, options } of openDialogs) {
      const { title = '', content = '' } = options as ModalOptions
      if (checkedDialogs.has(id)) continue
      checkedDialogs.add(id)
      note(`dialog: ${title}: ${content}`)
      const kind = KINDS_BY_TITLE.find(([pattern]) => pattern.test(title))?.[1]
      const what = Number(/[\d.]+/.exec(title)?.[0])
      if (!kind) continue
      if (kind === 'payment') {
        const orders = world.shopOrders.filter(row => row.uid === uid && row.payPrice === what)
        if (content.includes('has arrived'))
          check(
            orders.some(({ paid }) => paid),
            'a payment is said to have arrived',
          )
        if (content.includes('did not arrive')) check(!orders.every(({ paid }) => paid), 'a payment is said not to have arrived')
        continue
      }
      const unknownCount = countRecords(kind, what) - count(known, kind, what)
      if (content.includes('No answer came then, but it has arrived')) check(unknownCount > 0, `${title} is said to have arrived`)
      if (content.includes('did not arrive'))
        check(unknownCount + count(lateRequests, kind, what) < getNotes(kind).filter(({ amount }) => amount === what).length, `${title} is said not to have arrived`)
    }
  }
  async function answerDialog(isConfirmed = random() < 0.7) {
    readDialogs()
    const dialog = openDialogs.findLast(({ kind }) => kind === 'modal')
    if (!dialog) return
    const { title = '', content = '' } = dialog.options as ModalOptions
    note(isConfirmed ? 'confirmed' : 'declined')
    const kind = KINDS_BY_TITLE.find(([pattern]) => pattern.test(title))?.[1]
    const what = Number(/[\d.]+/.exec(title)?.[0])
    const hasArrived = content.includes('No answer came then, but it has arrived')
    if (kind && kind !== 'payment' && hasArrived) known.push({ kind, what })
    if (isConfirmed) lastConfirmation = ++lastEvent
    if (content.includes('Nobody can tell') && isConfirmed) acceptedRiskAt = Date.now()
    const screen = kind && kind in open ? open[kind as keyof typeof screens] : undefined
    const isRepetitionDeclined = !isConfirmed && content.includes('You sent this a moment ago')
    const hasSameInput = (hasArrived || isRepetitionDeclined) && (kind === 'booking' || Number(screen?.api.getEntered()) === what)
    ;(dialog.answer as (value: boolean) => void)(isConfirmed)
    await settle()
    // another open dialog means that this one was about the form of a page that the user has left
    if (hasSameInput && !openDialogs.length) check(!screen?.api.getEntered(), `the form of a ${kind} that has arrived is still filled in`)
  }

  /** Everything that has happened or may still happen must be known to the user, or be remembered. */
  function checkRecords() {
    readDialogs()
    for (const kind of ['payout', 'transfer', 'booking'] as const)
      for (const what of new Set(getRecords(kind))) {
        const unknownCount = countRecords(kind, what) - count(known, kind, what)
        check(unknownCount >= 0, `${kind} of ${what}: said to have happened more often than it has`)
        const notes = getNotes(kind).filter(({ amount }) => amount === what)
        check(unknownCount + count(lateRequests, kind, what) <= notes.length, `${kind} of ${what}: has happened, and nobody will tell`)
      }
    const text = shownToast.value?.text ?? ''
    check(!/Connection timeout|Unknown error|Insufficient balance/.test(text), `"${text}"`)
    if (failure) throw failure
  }

  async function closeAndOpenApp() {
    // questions that are open go with the app, and nobody has read them
    const notes = storage.getItem('sent_unanswered')
    for (const dialog of [...openDialogs]) (dialog.answer as (value: undefined) => void)(undefined)
    // for the code, this is as if another user had signed in: it drops everything that is not stored
    userId.value = 1
    for (const kind of Object.keys(open) as (keyof typeof screens)[]) leave(kind)
    for (const { app } of checkouts.splice(0)) app.unmount()
    closeAllAndOpen('/pages/index/index')
    await pass(2000)
    if (notes) storage.setItem('sent_unanswered', notes)
    signIn()
  }

  const money = ['payout', 'transfer', 'booking'] as const
  // each user mainly does one thing, so that it meets itself
  const favourite = pick([...money, 'shop'] as const)
  const submitFavourite = () => {
    if (favourite === 'shop') return void payFromList()
    if (random() < 0.7) show(favourite).api.enter(pick([15, 20]))
    submit(favourite)
  }
  /** An open dialog covers the buttons. */
  const tap = (action: () => unknown) => () => !openDialogs.length && action()
  const steps: (() => unknown)[] = [
    ...Array<() => unknown>(6).fill(tap(submitFavourite)),
    ...money.map(kind =>
      tap(() => {
        show(kind).api.enter(pick([15, 20]))
        submit(kind)
      }),
    ),
    tap(openCheckout),
    tap(() => checkouts.length && payCheckout(pick(checkouts))),
    tap(() => void payFromList()),
    () => answerDialog(),
    () => answerDialog(),
    () => answerDialog(),
    tap(() => leave(pick(money))),
    tap(() => void show(pick(money))),
    () => pass(pick([500, 12_000, 25_000, MINUTE_MS, 3 * MINUTE_MS])),
    () => pass(pick([500, 12_000, 25_000, MINUTE_MS, 3 * MINUTE_MS])),
    () => (isOffline = true),
    () => {
      if (!isOffline) return
      isOffline = false
      emitEvent('network-ready')
    },
    closeAndOpenApp,
    // on another phone
    () => {
      const amount = pick([11, 12])
      world.book(uid, 'brokeragePrice', -amount, 'Withdrawal | سحب | 提现')
      world.promotion.payouts.unshift({ id: 0, uid, status: 0, extractPrice: amount, at: Date.now() })
      known.push({ kind: 'payout', what: amount })
    },
  ]
  for (let step = 0; step < STEPS; step++) {
    await pick(steps)()
    await settle()
    checkRecords()
  }

  // in the end, the user learns of everything
  isOffline = false
  for (let round = 0; round < 3; round++)
    for (const kind of money) {
      show(kind)
      for (let minutes = 0; minutes < 3; minutes++) {
        while (openDialogs.length) await answerDialog(false)
        await pass(MINUTE_MS)
        checkRecords()
      }
    }
  for (const kind of money) {
    check(!getNotes(kind).length, `the user never learns of a ${kind}`)
    check(getRecords(kind).length === known.filter(row => row.kind === kind).length, `${kind}: the sums differ`)
  }
  checkRecords()
  await closeAndOpenApp()
  storage.removeItem('sent_unanswered')
  closeAllAndOpen('/pages/index/index')
}

beforeAll(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'] })
  vi.setSystemTime('2027-01-02T09:00:00Z')
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  setActivePinia(createPinia())
  useAppStore()
  closeAllAndOpen('/pages/index/index')
  for (const variant of world.goods[1]!.variants) variant.stock = 1e6
})
afterAll(() => void vi.useRealTimers())

test('money moves only as often as its user agreed to, and no text says more than the server has confirmed', { timeout: 600_000 }, async () => {
  for (let seed = FIRST_SEED; seed < FIRST_SEED + SEQUENCES; seed++) await expect(play(seed)).resolves.toBeUndefined()
})
