import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { SentNote } from '@/config/stored/sending'
import { payShopOrder } from '@/services/orders/shopPayment'
import { useAppStore } from '@/store/app'
import { openDialogs, shownToast, type ModalOptions } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { closeAllAndOpen, getTopPage, goBack, goBackTo, openPages } from '@/utils/screen/pageStack'
import { token, userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import {
  askSandbox,
  formScreens,
  openCheckout,
  pass,
  settle,
  TOUR_PRICE,
  world,
  type Checkout,
  type FormScreen,
} from './moneyScreens'

// Plays random sequences of what users and networks do, against the sandbox's records: money must move only as often as
// the user agreed to, and no text may say more than these records. `MONEY_SEQUENCES` sets how many are played,
// `MONEY_SEED` repeats one.

vi.mock('@/utils/form/storedForms', () => ({
  storedForms: { list: async () => [], put: async () => {}, delete: async () => {} },
}))

const SEQUENCES = Number(process.env.MONEY_SEQUENCES ?? 300)
const FIRST_SEED = Number(process.env.MONEY_SEED ?? 1)
const STEPS = 16
const MINUTE_MS = 60_000

type FormKind = keyof typeof formScreens
const FORM_KINDS = Object.keys(formScreens) as FormKind[]
type Kind = FormKind | 'order' | 'payment'
const KINDS_BY_PATH: Record<string, Kind> = {
  'promoter/payout': 'payout',
  'wallet/transfer': 'transfer',
  'orders/tour-booking': 'booking',
  'order/create': 'order',
  'order/pay': 'payment',
}
const KINDS_BY_TITLE: Record<string, Kind> = {
  'Withdrawal of': 'payout',
  'Transfer of': 'transfer',
  'Booking for': 'booking',
  'Order for': 'order',
  'Payment of': 'payment',
}

/** A kind with its amount, or a payment with the number of its order. */
interface Sending {
  kind: Kind
  what: number | string
}
const count = (sendings: Sending[], kind: Kind, what: Sending['what']) =>
  sendings.filter(sending => sending.kind === kind && sending.what === what).length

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

/** Reads a dialog about something that was sent. Any other has no kind. */
function readDialog({ title = '', content = '', confirmText = '' }: ModalOptions) {
  const [, words = '', amount = ''] = /^(\w+ \w+) [^\d]*([\d.,]+)/.exec(title) ?? []
  return {
    text: `${title}: ${content} ${confirmText}`,
    kind: KINDS_BY_TITLE[words],
    amount: Number(amount.replaceAll(',', '')),
    hasArrived: content.includes('No answer came then, but it has arrived'),
    hasJustArrived: content.includes('You sent this a moment ago'),
    isMissing: content.includes('did not arrive'),
    isUnsure: content.includes('Nobody can tell'),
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

  // What has happened, and what the user knows of it

  const getOrders = () => world.shopOrders.filter(row => row.uid === uid)
  /** Returns what the sandbox has carried out. */
  const getRecords = (kind: Kind): Sending['what'][] =>
    ({
      payout: () => world.promotion.payouts.filter(row => row.uid === uid).map(({ extractPrice }) => extractPrice),
      transfer: () => world.getBalanceChanges(uid, 'nowMoney').flatMap(({ amount }) => (amount > 0 ? [amount] : [])),
      booking: () => world.orders.filter(row => row.uid === uid).map(({ totalAmount }) => totalAmount),
      order: () => getOrders().map(({ payPrice }) => payPrice),
      payment: () => getOrders().flatMap(({ paid, orderId }) => (paid ? [orderId] : [])),
    })[kind]()
  /** What the sandbox will carry out later. */
  const late: Sending[] = []
  /** What the user has been told to have happened, or has done on another phone. */
  const known: Sending[] = []
  const countUnknown = (kind: Kind, what: Sending['what']) =>
    getRecords(kind).filter(record => record === what).length - count(known, kind, what)
  const getNotes = (kind: Kind) =>
    (storage.getItem('sent_unanswered') || []).filter(
      ({ uid: owner, made, kind: noteKind }) => owner === String(uid) && (made ? 'payment' : noteKind) === kind,
    )

  /** When the user last agreed to send something although nobody could tell what had become of the last time. */
  let acceptedRiskAt = 0
  /** Numbers taps, answers and news, to tell what the user knew at which tap. */
  let lastEvent = 0
  let lastConfirmation = 0
  const lastTaps = new Map<Kind, number>()
  const lastNews = new Map<Kind, number>()
  /** Orders whose payment is in progress for the app. */
  const payingOrders = new Set<string>()

  /** Checks that the user has agreed to this request, knowing what has become of all earlier ones. */
  function checkConsent(kind: Kind, what: Sending['what']) {
    if (kind === 'payment') {
      check(!payingOrders.has(String(what)), `two payments of ${what} at once`)
      return check(!getRecords('payment').includes(what), `${what} is paid again`)
    }
    const movesMoney = kind === 'payout' || kind === 'transfer'
    if (movesMoney) {
      const newsAt = lastNews.get(kind) ?? 0
      check(
        newsAt < lastTaps.get(kind)! || newsAt < lastConfirmation,
        `${kind} of ${what} sent although an earlier one arrived after the tap`,
      )
    }
    if (kind !== 'order')
      for (const amount of new Set(getRecords(kind)))
        check(!countUnknown(kind, amount), `${kind} of ${what} sent before its user knew of the one of ${amount}`)
    // another checkout may be paying at the same time: a payment ends within a minute
    const isSimilarPayment = ({ amount, at }: SentNote) => amount === what && at < Date.now() - MINUTE_MS
    const similarNotes = movesMoney
      ? getNotes(kind).slice(0, -1)
      : kind === 'order'
        ? getNotes('payment').filter(isSimilarPayment)
        : []
    for (const { at } of similarNotes) check(at <= acceptedRiskAt, `${kind} of ${what} sent without a question`)
  }

  /** Everything that has happened or may still happen must be known to the user, or be remembered. */
  function checkRecords() {
    readDialogs()
    for (const kind of FORM_KINDS)
      for (const what of new Set(getRecords(kind))) {
        check(countUnknown(kind, what) >= 0, `${kind} of ${what}: said to have happened more often than it has`)
        const notes = getNotes(kind).filter(({ amount }) => amount === what)
        check(
          countUnknown(kind, what) + count(late, kind, what) <= notes.length,
          `${kind} of ${what}: has happened, and nobody will tell`,
        )
      }
    checkErrorText(shownToast.value?.text ?? '')
    if (failure) throw failure
  }
  const checkErrorText = (text: string) =>
    check(!/Connection timeout|Unknown error|Insufficient balance|we check that first/.test(text), `"${text}"`)

  // The network

  let isOffline = false
  vi.stubGlobal('fetch', async (url: string, options: RequestInit) => {
    if (isOffline) throw new TypeError('Failed to fetch')
    const kind = options.method === 'POST' ? KINDS_BY_PATH[url.replace(/.*\/api\/front\//, '')] : undefined
    if (!kind) return askSandbox(url, options)
    const body = JSON.parse(String(options.body)) as Record<string, unknown>
    const what =
      kind === 'payment'
        ? String(body.orderNo)
        : kind === 'order'
          ? orderTotal
          : Number(body.money ?? body.price ?? body.totalAmount)
    checkConsent(kind, what)
    const fault = pick(['none', 'none', 'none', 'drop', 'lose', 'gateway', 'late', 'late gateway', 'slow'] as const)
    note(`POST ${kind} ${what}: ${fault}`)
    if (fault === 'drop') throw new TypeError('Failed to fetch')

    const delay = ['none', 'lose', 'gateway'].includes(fault) ? 0 : pick([2000, 8000, 40_000, 2 * MINUTE_MS])
    const sending = { kind, what }
    async function carryOut() {
      late.push(sending)
      if (delay) await new Promise(resolve => setTimeout(resolve, delay))
      const response = await askSandbox(url, options)
      late.splice(late.indexOf(sending), 1)
      const { code, message } = (await response.clone().json()) as { code: number; message: string }
      note(`${kind} ${what} is carried out: ${code}`)
      check(code === 200 || kind === 'payment', `the sandbox refuses a ${kind}: ${message}`)
      return response
    }
    if (kind === 'payment') {
      payingOrders.add(String(what))
      options.signal!.addEventListener('abort', () => payingOrders.delete(String(what)))
    }
    try {
      const response = carryOut()
      if (fault === 'none' || fault === 'slow') return await response
      if (!delay) await response
      if (fault.includes('gateway'))
        return Response.json({ message: 'The upstream server is timing out' }, { status: 504 })
      throw new TypeError('Failed to fetch')
    } finally {
      payingOrders.delete(String(what))
    }
  })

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
  /** The screen of each submission that has not ended. The user may have left it. */
  const sendingScreens: FormScreen[] = []
  async function submit(kind: FormKind) {
    const screen = show(kind)
    const { api } = screen
    const what = kind === 'booking' ? TOUR_PRICE! : Number(api.getInput())
    lastTaps.set(kind, ++lastEvent)
    sendingScreens.push(screen)
    const isSent = await api.submit()
    sendingScreens.splice(sendingScreens.indexOf(screen), 1)
    if (!isSent) return
    lastNews.set(kind, ++lastEvent)
    note(`told: ${kind} of ${what} succeeded`)
    known.push({ kind, what })
  }

  let orderTotal = 0
  const checkouts: Checkout[] = []
  async function buy() {
    if (isOffline) return
    const checkout = await openCheckout()
    orderTotal = checkout.total
    checkouts.push(checkout)
    void payCheckout(checkout)
  }
  async function payCheckout({ page, api, preOrderNo }: Checkout) {
    if (!openPages.value.includes(page)) return
    goBackTo(page)
    const result = await api.submit()
    if (!result) return
    note(`result page of ${result.order_id}`)
    check(
      !getNotes('order').some(({ of }) => of === preOrderNo),
      'an order that its user knows of is still searched for',
    )
  }
  async function payFromList() {
    const order = pick(getOrders().filter(({ paid }) => !paid))
    if (!order) return
    const { orderId: orderNo, payPrice: total, currency } = order
    const result = await payShopOrder({ orderNo, payType: 'yue' }, { total, currency }).catch(
      (error: Error) => error.message,
    )
    note(`payment of ${orderNo}: ${result}`)
    checkErrorText(result)
    if (result !== 'paid' && result !== 'paidBefore') return
    check(order.paid, `${orderNo} is called paid`)
    check(
      !getNotes('payment').some(({ made }) => made === orderNo),
      'a payment that its user knows of is still searched for',
    )
  }

  const checkedDialogs = new Set<number>()
  /** Checks the texts of new dialogs against the sandbox's records. */
  function readDialogs() {
    for (const { id, options } of openDialogs) {
      if (checkedDialogs.has(id)) continue
      checkedDialogs.add(id)
      const { text, kind, amount, hasArrived, isMissing } = readDialog(options as ModalOptions)
      note(`dialog: ${text}`)
      if (!kind) continue
      check(!/[¥￥]/.test(text), `"${text}" names another currency`)
      check(
        !openDialogs.some(other => other.id !== id && readDialog(other.options as ModalOptions).text === text),
        `"${text}" is open twice`,
      )
      if (kind === 'payment') {
        const orders = getOrders().filter(({ payPrice }) => payPrice === amount)
        check(!hasArrived || orders.some(({ paid }) => paid), 'a payment is said to have arrived')
        check(!isMissing || !orders.every(({ paid }) => paid), 'a payment is said not to have arrived')
      } else {
        const notes = getNotes(kind).filter(other => other.amount === amount)
        check(!hasArrived || countUnknown(kind, amount) > 0, `${kind} of ${amount} is said to have arrived`)
        check(
          !isMissing || countUnknown(kind, amount) + count(late, kind, amount) < notes.length,
          `${kind} of ${amount} is said not to have arrived`,
        )
      }
    }
  }
  async function answerDialog(isConfirmed = random() < 0.7) {
    readDialogs()
    // of several, only the first is visible
    const dialog = openDialogs.find(({ kind }) => kind === 'modal')
    if (!dialog) return
    const { kind, amount, hasArrived, hasJustArrived, isUnsure } = readDialog(dialog.options as ModalOptions)
    note(isConfirmed ? 'confirmed' : 'declined')
    if (isConfirmed) lastConfirmation = ++lastEvent
    if (isConfirmed && isUnsure) acceptedRiskAt = Date.now()
    const screen = forms[kind as FormKind]
    const isFromOtherScreen = sendingScreens.some(other => other !== screen)
    const input = screen?.api.getInput()
    if (kind && kind !== 'payment' && hasArrived) {
      known.push({ kind, what: amount })
      lastNews.set(kind, ++lastEvent)
    }
    ;(dialog.answer as (value: boolean) => void)(isConfirmed)
    await settle()
    const isDone = hasArrived || (hasJustArrived && !isConfirmed)
    if (!screen || !isDone || isFromOtherScreen) return
    const { api } = screen
    const isSameInput = kind === 'booking' || Number(input) === amount
    check(
      api.getInput() === (isSameInput ? '' : input),
      `${kind} of ${amount} has arrived: "${input}" in its form becomes "${api.getInput()}"`,
    )
    if (api.getCommission && !isOffline)
      check(
        api.getCommission() === person.brokeragePrice,
        `${kind} of ${amount} has arrived: the commission is not loaded again`,
      )
  }

  async function closeAndOpenApp() {
    // dialogs that are open go with the app, and nobody has read them
    const notes = openDialogs.length ? storage.getItem('sent_unanswered') : undefined
    for (const dialog of [...openDialogs]) (dialog.answer as (value: undefined) => void)(undefined)
    // for the code, this is as if another user had signed in: it drops everything that is not stored
    userId.value = 1
    FORM_KINDS.forEach(leave)
    for (const { close } of checkouts.splice(0)) close()
    closeAllAndOpen('/pages/index/index')
    await pass(2000)
    if (notes) storage.setItem('sent_unanswered', notes)
    signIn()
  }

  // each user mainly does one thing, so that it meets itself
  const favourite = pick([...FORM_KINDS, 'shop'] as const)
  const enterAndSubmit = (kind: FormKind) => {
    show(kind).api.enter(pick([15, 20]))
    void submit(kind)
  }
  const doFavourite = () => {
    if (favourite === 'shop') return void payFromList()
    // opens the screen again, perhaps while the other one is still sending
    if (random() < 0.3) leave(favourite)
    if (random() < 0.8) enterAndSubmit(favourite)
    else void submit(favourite)
  }
  const taps = [
    ...Array<() => unknown>(6).fill(doFavourite),
    () => enterAndSubmit(pick(FORM_KINDS)),
    buy,
    () => checkouts.length && void payCheckout(pick(checkouts)),
    () => void payFromList(),
    () => leave(pick(FORM_KINDS)),
    () => void show(pick(FORM_KINDS)),
  ]
  let friendOrders = 0
  const events = [
    ...Array<() => unknown>(4).fill(() => pass(pick([500, 12_000, 25_000, MINUTE_MS, 3 * MINUTE_MS]))),
    () => {
      isOffline = !isOffline
      if (!isOffline) emitEvent('network-ready')
    },
    closeAndOpenApp,
    // friends buy a lot, so that the list of commissions has several pages. Not in the minute of a payout, which would
    // then look like a transfer
    async () => {
      await pass(MINUTE_MS)
      for (const end = friendOrders + 25; friendOrders < end;)
        world.book(uid, 'brokeragePrice', ++friendOrders / 100, 'Order of a friend | طلب صديق | 好友订单')
      await pass(MINUTE_MS)
    },
    // on another phone
    () => {
      const amount = pick([11, 12])
      world.book(uid, 'brokeragePrice', -amount, 'Withdrawal | سحب | 提现')
      world.promotion.payouts.unshift({ id: 0, uid, status: 0, extractPrice: amount, at: Date.now() })
      known.push({ kind: 'payout', what: amount })
    },
  ]
  for (let step = 0; step < STEPS; step++) {
    // an open dialog covers the buttons
    if (random() < 0.4) await pick(events)()
    else if (openDialogs.length) await answerDialog()
    else await pick(taps)()
    await settle()
    checkRecords()
  }

  // in the end, the user learns of everything
  isOffline = false
  for (const kind of FORM_KINDS) {
    for (let minutes = 0; minutes < 10 && (!minutes || getNotes(kind).length); minutes++) {
      show(kind)
      while (openDialogs.length) await answerDialog(false)
      await pass(MINUTE_MS)
      checkRecords()
    }
  }
  for (const kind of FORM_KINDS) {
    check(!getNotes(kind).length, `the user never learns of a ${kind}`)
    check(getRecords(kind).length === known.filter(sending => sending.kind === kind).length, `${kind}: the sums differ`)
  }
  checkRecords()
  await closeAndOpenApp()
  storage.removeItem('sent_unanswered')
  // the sandbox searches all of them
  for (const rows of [world.ledger, world.orders, world.shopOrders, world.promotion.payouts])
    rows.splice(0, rows.length)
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

test(
  'money moves only as often as its user agreed to, and no text says more than the server has confirmed',
  { timeout: 600_000 },
  async () => {
    for (let seed = FIRST_SEED; seed < FIRST_SEED + SEQUENCES; seed++) await expect(play(seed)).resolves.toBeUndefined()
  },
)
