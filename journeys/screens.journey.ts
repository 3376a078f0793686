import { readdirSync, readFileSync } from 'node:fs'
import type { Call } from '../sandbox/protocol'
import { getMinimalResponse, findRoute } from '../sandbox/documented'
import type { SimulatedEvent } from '../sandbox/sandbox'
import type { Page } from '@playwright/test'
import { HOME, pages, type PagePath } from '../src/config/pages'
import type * as Axe from 'axe-core'
import { expect, leaveAndReturn, test, type App } from './app'
import { getHostileQueries, trackLinkEffects } from './hostileLinks'
import { hiddenResponses, screenQueries } from './openedWith'

const PER_TEST = 20
/** Shows the contact details of a buyer, which the user may no longer see. */
const HIDDEN_WHEN_REFUSED: PagePath = '/pages/tradeLeads/buyer/purchaseDetail/index'
const AXE = 'node_modules/axe-core/axe.min.js'
const HTML = '<!doctype html><title>502</title><h1>Bad Gateway</h1>'

const isRecord = (data: unknown): data is Record<string, unknown> =>
  typeof data === 'object' && data !== null && !Array.isArray(data)

function withNulls(data: unknown): unknown {
  if (Array.isArray(data)) return [null, ...data.map(withNulls)]
  return isRecord(data) ? Object.fromEntries(Object.entries(data).map(([key, value]) => [key, withNulls(value)])) : data
}
/** Records lose their values; lists keep their length. */
function emptied(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(row => (isRecord(row) ? {} : row))
  return isRecord(data)
    ? Object.fromEntries(
        Object.entries(data).flatMap(([key, value]) => (Array.isArray(value) ? [[key, emptied(value)]] : [])),
      )
    : data
}

const routesOf = (calls: readonly Call[]) =>
  new Set(calls.flatMap(({ method, path }) => (method === 'GET' && findRoute(method, path)) || []))
/** GET requests get the smallest response that `sandbox/documented/` allows, other requests the usual one. */
const sparing: SimulatedEvent['change'] = (data, call) => {
  const [route] = routesOf([call])
  return route ? getMinimalResponse(route) : data
}
/** Amounts in rupiah often have nine digits. */
function inRupiah(data: unknown): unknown {
  if (Array.isArray(data)) return data.map(inRupiah)
  if (!isRecord(data)) return data
  const told = Object.entries(data).map(([key, value]) => {
    if (key === 'currency') return [key, 'IDR']
    const isAmount =
      /^(?!average).*(price|amount|money|commission|number)/i.test(key) &&
      /^\d*[1-9]\d*(\.\d+)?$/.test(String(value)) &&
      (key !== 'number' || 'currency' in data)
    const amount = String(value).replace('.', '').slice(0, 9).padEnd(9, '0')
    return [key, !isAmount ? inRupiah(value) : typeof value === 'number' ? Number(amount) : amount]
  })
  return Object.fromEntries(told)
}

const ways: { name: string; signedOut?: true; event?: SimulatedEvent; mayFail?: true; forAll?: true; byLink?: true }[] =
  [
    { name: 'signed out', signedOut: true },
    { name: 'signed in', forAll: true },
    { name: 'with no more than is promised', event: { change: sparing } },
    { name: 'with a null in every list, and long amounts', event: { change: data => withNulls(inRupiah(data)) } },
    { name: 'with empty records', event: { change: emptied }, mayFail: true },
    { name: 'refused', event: { refuse: 'Not today' }, mayFail: true },
    { name: 'with HTML in place of an answer', event: { body: HTML }, mayFail: true },
    { name: 'behind a hostile link', byLink: true, mayFail: true },
  ]

const all = Object.keys(pages) as PagePath[]
const parts = (paths: PagePath[]) =>
  Array.from({ length: Math.ceil(paths.length / PER_TEST) }, (_, part) =>
    paths.slice(part * PER_TEST, (part + 1) * PER_TEST),
  )

/** Short timers run ten times faster: what a screen does again and again shows. Calls on their way are counted. */
function prepare() {
  const { fetch, setTimeout: later, setInterval: repeat } = window
  const walk = { asking: 0, later }
  const soon = (delay = 0) => (delay > 3000 ? delay : delay / 10)
  window.setTimeout = ((run: () => void, delay?: number, ...rest: []) =>
    later(run, soon(delay), ...rest)) as typeof setTimeout
  window.setInterval = ((run: () => void, delay?: number, ...rest: []) =>
    repeat(run, soon(delay), ...rest)) as typeof setInterval
  window.fetch = (...call) => {
    walk.asking++
    return fetch(...call).finally(() => later(() => walk.asking--))
  }
  Object.assign(window, { walk })
}

/** What a user finds on view, once it has come to rest. Runs in the page. */
async function look() {
  const { walk } = window as unknown as { walk: { asking: number; later: typeof setTimeout } }
  const { later } = walk
  const started = performance.now()
  let changedAt = started
  const watcher = new MutationObserver(() => (changedAt = performance.now()))
  watcher.observe(document.body, { childList: true, characterData: true, subtree: true })
  const isSeen = (element: Element) =>
    element.checkVisibility({ visibilityProperty: true }) && element.getBoundingClientRect().width > 0
  const isReached = (element?: Element) => {
    const { x, y, width, height } = element?.getBoundingClientRect() ?? new DOMRect()
    return Boolean(element?.contains(document.elementFromPoint(x + width / 2, y + height / 2)))
  }
  /** An amount that is cut, or torn over two lines, reads as another one. */
  const isTorn = (text: Text) => {
    const number = /\d{2,3}(,\d{3}){2}/.exec(text.data)
    if (!number) return false
    const range = document.createRange()
    range.setStart(text, number.index)
    range.setEnd(text, number.index + number[0].length)
    const { left, right, height } = range.getBoundingClientRect()
    if (height > range.getClientRects()[0]!.height * 1.5) return true
    for (let around = text.parentElement; around; around = around.parentElement) {
      const { overflowX } = getComputedStyle(around)
      // the rest of a row comes with a finger
      if (overflowX === 'auto' || overflowX === 'scroll') if (around.scrollWidth > around.clientWidth + 1) return false
      const edge = around.getBoundingClientRect()
      if (overflowX !== 'visible' && (left < edge.left - 1 || right > edge.right + 1)) return true
    }
    return left < 0 || right > innerWidth
  }
  /** The phone draws its clock over the top of the page, in the colour that the app gives. */
  const isClockSeen = (page: HTMLElement) => {
    let green: string | undefined
    for (
      let element = document.elementFromPoint(innerWidth / 2, 1);
      element && !green;
      element = element.parentElement
    ) {
      const { backgroundImage, backgroundColor } = getComputedStyle(element)
      green = /rgb\(\d+, (\d+)/.exec(backgroundImage + backgroundColor)?.[1]
    }
    const bar = page.querySelector(':scope > .floating-bar')
    const hasLightVeil = bar && getComputedStyle(bar, '::before').content !== 'none'
    const isDark = Number(green) < 160 && !hasLightVeil
    return document.documentElement.dataset.statusBar === (isDark ? 'white' : 'black')
  }
  for (;;) {
    await new Promise(resolve => later(resolve, 10))
    if (walk.asking) changedAt = performance.now()
    // a scanned product is asked for four times, ever more slowly
    const late = performance.now() - started > 13_000
    if (performance.now() - changedAt < 50 && !late) continue
    const page = [...document.querySelectorAll<HTMLElement>('[data-page]')].findLast(isSeen)
    const things = [...(page?.querySelectorAll<HTMLElement>('*') ?? [])].filter(isSeen)
    const content = things.filter(thing => !thing.closest('header.bar'))
    const faults = [
      performance.now() - changedAt < 50 && 'does not come to rest',
      !content.some(
        thing =>
          thing.matches('img, svg, canvas, iframe, input, textarea') ||
          [...thing.childNodes].some(({ nodeType, nodeValue }) => nodeType === Node.TEXT_NODE && nodeValue?.trim()),
      ) && 'is blank',
      content.some(
        thing =>
          thing.matches('.card, dd') &&
          !thing.closest('[aria-hidden=true]') &&
          !thing.innerText.trim() &&
          !thing.querySelector('img, svg, canvas, input'),
      ) && 'has a card or a label with nothing to it',
      content.some(thing => thing.matches('.van-loading, .van-skeleton, .skeleton')) && 'is still loading',
      !isReached(things.find(thing => thing.dataset.test === 'back')) &&
        !isReached([...document.querySelectorAll('[data-tab]')].find(isSeen)) &&
        'cannot be left',
      page && !isClockSeen(page) && 'hides the clock of the phone',
      ...content
        .flatMap(thing => [...thing.childNodes])
        .map(node => node instanceof Text && isTorn(node) && `tears "${node.data}"`),
    ].filter(fault => typeof fault === 'string')
    if (faults.length && !late) continue
    watcher.disconnect()
    const labels = things.flatMap(thing =>
      ['placeholder', 'aria-label', 'alt', 'title'].map(name => thing.getAttribute(name) ?? ''),
    )
    return {
      path: page?.dataset.page,
      faults,
      failed: things.some(thing => thing.dataset.test === 'failed'),
      words: [document.body.innerText, ...labels].join('\n'),
    }
  }
}

/** What keeps some people from using what is on view. Runs in the page. */
async function findBarriers() {
  const { axe } = window as unknown as { axe: typeof Axe }
  const { violations } = await axe.run(
    // larger letters beside a list would not fit; the sample of a package's table has its colours given
    { exclude: ['nav.letter-index', '[data-page="/pages/foods/ingredient/index"] td'] },
    {
      resultTypes: ['violations'],
      runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'],
      // browsers lead the keyboard there themselves; phones would read all of it as one
      rules: { 'scrollable-region-focusable': { enabled: false } },
    },
  )
  const serious = violations
    .filter(({ impact }) => impact === 'serious' || impact === 'critical')
    .flatMap(({ help, nodes }) => nodes.slice(0, 3).map(({ html }) => `${help}: ${html.slice(0, 120)}`))

  // "Delete" of what? A button of a row needs the row's name in its own or in that of its group; photos do without
  const rows = new Map<string, Set<Element | null>>()
  for (const button of document.querySelectorAll<HTMLElement>('[data-page] :is(article, li) button')) {
    if (
      !button.checkVisibility({ visibilityProperty: true }) ||
      button.closest('[inert], [aria-hidden=true], [role=group][aria-labelledby]')
    )
      continue
    const name = button.ariaLabel ?? button.innerText.trim()
    if (!/: |^Image \d+$/.test(name)) rows.set(name, (rows.get(name) ?? new Set()).add(button.closest('article, li')))
  }
  return [
    ...serious,
    ...[...rows]
      .filter(([, { size }]) => size > 1)
      .map(([name, { size }]) => `${size} rows have a button that is only called "${name}"`),
  ]
}

const ENGLISH = 'src/locale/messages/en'
const groups = new Set(
  readdirSync(ENGLISH)
    .flatMap(file => Object.keys(JSON.parse(readFileSync(`${ENGLISH}/${file}`, 'utf8'))))
    .map(key => key.split('.')[0]),
)
const NO_WORDS = new RegExp(`\\b(undefined|null|NaN)\\b|\\[object|\\b(${[...groups].join('|')})\\.\\w+`)

/** The words that do not come to view within a moment: long lists are drawn once they are measured. */
async function readUntil(page: Page, words: string[]) {
  const isRead = (words: string[]) => words.filter(word => !document.body.innerText.includes(word))
  for (let tries = 0; words.length && tries < 10; tries++) {
    await page.waitForTimeout(100)
    words = await page.evaluate(isRead, words)
  }
  return words
}

/** Those that are still there a moment later. */
async function barriersOn(page: Page) {
  let found = await page.evaluate(findBarriers)
  for (let tries = 0; found.length && tries < 3; tries++) {
    await page.waitForTimeout(200)
    found = await page.evaluate(findBarriers)
  }
  return found
}

/** Opens one screen after the other in the same app; gives what is wrong with each. */
async function walk(
  { page, sandbox }: App,
  paths: PagePath[],
  { event, mayFail, forAll, byLink }: (typeof ways)[number],
) {
  const found: string[] = []
  const thrown: string[] = []
  await page.evaluate(look)
  const beneath = routesOf(sandbox.calls)
  page.on('pageerror', error => thrown.push(String(error)))
  page.on('console', message => /^\[(Global|Native)\]/.test(message.text()) && thrown.push(message.text()))
  const achieved = byLink && (await trackLinkEffects(page))
  for (const [path, values] of paths.flatMap(path =>
    (byLink ? getHostileQueries(path) : [screenQueries[path]].flat()).map(values => [path, values] as const),
  )) {
    const say = (fault: string) => found.push(`${path} ${fault}`)
    const asked = sandbox.calls.length
    const query = new URLSearchParams(values as Record<string, string>).toString()
    await page.evaluate(address => void (location.hash = address), `${path}${query && `?${query}`}`)
    let read = ''
    // what opens over it, such as the sign-in screen, leads back to it
    for (let step = 0; ; step++) {
      const view = await page.evaluate(look)
      const where = view.path === path ? '' : `(${view.path}) `
      read += view.words
      view.faults.forEach(fault => say(where + fault))
      if (view.failed && !mayFail) say(`${where}failed to load`)
      const wrong = NO_WORDS.exec(view.words)
      if (wrong)
        say(`${where}shows "${view.words.slice(Math.max(0, wrong.index - 20), wrong.index + 40).replace(/\s+/g, ' ')}"`)
      if (!where || !view.path || pages[view.path as PagePath].tab) break
      if (step === 3) {
        say('is never reached')
        break
      }
      await page.goBack()
    }
    if (forAll) (await barriersOn(page)).forEach(say)
    // what is on view stays while the server is busy
    if (forAll && path !== HIDDEN_WHEN_REFUSED) {
      sandbox.when('*', { refuse: 'Busy' })
      await leaveAndReturn(page)
      if ((await page.evaluate(look)).words.includes('Busy')) say('shows an error in place of what was on view')
      sandbox.calm('*')
    }
    if (achieved) (await achieved(path, read)).forEach(say)
    if (event?.change === sparing) {
      const routes = routesOf(sandbox.calls.slice(asked))
      // Home beneath it has begun anew
      if (routes.has('GET index') && path !== HOME) beneath.forEach(route => routes.delete(route))
      hiddenResponses[path]?.forEach(route => routes.delete(route))
      const words = [...routes].flatMap(route => JSON.stringify(getMinimalResponse(route)).match(/◆ [^"\\<]+/g) ?? [])
      const unread = (
        await readUntil(
          page,
          words.filter(word => !read.includes(word)),
        )
      ).map(word => `"${word}"`)
      if (unread.length) say(`does not show ${unread.join(', ')}`)
    }
    const calls = sandbox.calls
      .slice(asked)
      .map(({ method, path, query, body }) => `${method} ${path} ${JSON.stringify({ ...query, ...body })}`)
    for (const call of new Set(calls)) {
      const times = calls.filter(other => other === call).length
      if (times > 8) say(`asks ${times} times: ${call}`)
    }
    thrown.splice(0).forEach(error => say(`throws ${error}`))
  }
  return found
}

test.use({ contextOptions: { reducedMotion: 'reduce' } })

for (const way of ways) {
  const { name, signedOut, event, forAll, byLink } = way
  for (const [part, paths] of parts(byLink ? all.filter(path => getHostileQueries(path).length) : all).entries()) {
    test(`every screen stands ${name}, part ${part + 1}`, async ({ app, page, sandbox }) => {
      if (event) sandbox.when('*', event)
      await page.setViewportSize({ width: 360, height: 780 })
      await app.store(
        signedOut
          ? {}
          : { LOGIN_STATUS_TOKEN: sandbox.world.signIn(1), UID: 1, USER_INFO: sandbox.world.person(1)!.record },
      )
      await page.addInitScript(prepare)
      if (forAll) await page.addInitScript({ path: AXE })
      await (byLink ? app.follow() : app.open())
      expect(await walk(app, paths, way)).toEqual([])
    })
  }
}
