import { computed, nextTick, shallowReactive, watch } from 'vue'
import { HOME, LOGIN, isPagePath, isTab, pages, type PagePath, type PageValues, type TabPath } from '@/config/pages'
import { exitApp, onBackKey } from '@/platform/backKey'

/**
 * The pages that are open: the tabs visited so far, and what stands on top of the tab on view.
 * Covered pages stay alive; the same route can stand twice.
 */
export interface OpenPage {
  id: number
  path: PagePath
  /** Plain values, decoded. */
  query: Record<string, string>
  /** The forms on it that the user has begun to fill in and not sent. */
  dirtyForms: Set<string>
  /** Whose page it is; nobody's while it was only seen signed out. */
  user?: string
  /** What the page was opened for is done: it is about to close. */
  isClosing?: boolean
  /** See `usePageTitle`. */
  title?: string
  /** A white bar stands beneath the phone's clock, on a screen that draws its own header. */
  hasDarkStatusBarText?: boolean
  /** What is on its way to the server; it ends though the page is closed. */
  sending: Set<Promise<unknown>>
}

type Query<P extends PagePath> = keyof PageValues<P> extends never ? [] : [query?: PageValues<P>]

const open = shallowReactive<{ tabs: OpenPage[]; tab?: OpenPage; above: OpenPage[] }>({ tabs: [], above: [] })
let lastId = 0

export const openPages = computed(() => [...open.tabs, ...open.above])
export const getTopPage = () => open.above.at(-1) ?? open.tab
/** The page from which the user came to the entrances that are open. */
export const getPageBeforeSignIn = () => open.above[open.above.findIndex(({ path }) => pages[path].isAuthScreen) - 1] ?? open.tab
export const countPagesBelow = () => Math.max(0, open.above.length - (open.tab ? 0 : 1))

const plain = (query: object = {}) => Object.fromEntries(Object.entries(query).flatMap(([key, value]) => (value === undefined || value === null ? [] : [[key, String(value)]])))

const newPage = (path: PagePath, query?: object): OpenPage => shallowReactive({ id: ++lastId, path, query: plain(query), dirtyForms: new Set(), sending: new Set() })

function showTab(path: TabPath, query?: object) {
  const known = open.tabs.find(page => page.path === path)
  const page = known ?? newPage(path, query)
  if (!known) open.tabs = [...open.tabs, page]
  open.tab = page
  open.above = []
}

/** Where a page for the same thing is open that stands only once, the user comes back to it. */
function comeBackTo(path: PagePath, query?: object) {
  const { singleInstance: singleInstance } = pages[path]
  const values = plain(query)
  const known =
    singleInstance &&
    open.above.findLast(page => page.path === path && (singleInstance === true || (values[singleInstance] && page.query[singleInstance] === values[singleInstance])))
  if (!known) return false
  known.query = { ...known.query, ...values }
  goBackTo(known)
  return true
}

/** Keeps what the user has chosen on a page: its screen starts with it when it is set up again, as after a sign-in. */
export const updatePageQuery = <P extends PagePath>(page: OpenPage, _path: P, values: PageValues<P>) => void (page.query = plain({ ...page.query, ...values }))

/** Puts a further page on top. A tab is never put on another page: it is switched to. */
export function openPage<P extends PagePath>(path: P, ...[query]: Query<P>) {
  if (isTab(path)) showTab(path, query)
  else if (!comeBackTo(path, query)) open.above = [...open.above, newPage(path, query)]
}

/** The page on top gives way to another. */
export function replacePage<P extends PagePath>(path: P, ...[query]: Query<P>) {
  if (isTab(path)) return showTab(path, query)
  if (comeBackTo(path, query)) return
  if (!open.above.length && open.tab) {
    open.tabs = open.tabs.filter(page => page !== open.tab)
    open.tab = undefined
  }
  open.above = [...open.above.slice(0, -1), newPage(path, query)]
}

/** Pages give way to another one. It stands where the uppermost of them stood, whatever was opened over it meanwhile; closed ones bring none. */
export function replacePages<P extends PagePath>(old: readonly OpenPage[], path: P, ...[query]: Query<P>) {
  const last = open.above.findLast(page => old.includes(page))
  if (last) open.above = open.above.flatMap(page => (page === last ? newPage(path, query) : old.includes(page) ? [] : page))
}

/** Closes every page and starts anew at one. */
export function closeAllAndOpen<P extends PagePath>(path: P, ...[query]: Query<P>) {
  const page = newPage(path, query)
  const tab = isTab(path)
  open.tabs = tab ? [page] : []
  open.tab = tab ? page : undefined
  open.above = tab ? [] : [page]
}

/** The pages above this one close. */
export const goBackTo = (page: OpenPage) => void (open.above = open.above.slice(0, open.above.indexOf(page) + 1))

/** For screens that lead to one another: back to the one that is open beneath, else on to it. */
export function goBackToOrOpen(path: typeof LOGIN) {
  const known = open.above.findLast(page => page.path === path)
  if (known) goBackTo(known)
  else openPage(path)
}

/** Closes what somebody had open who is not signed in any more. Tabs stay, and begin anew. */
export function closePagesOfUser(user: string) {
  open.above = open.above.filter(page => page.user !== user)
  if (!getTopPage()) closeAllAndOpen(HOME)
}

/** A tab begins anew; what stands on it, and the other tabs, stay as they are. */
export function reloadTab(path: TabPath) {
  const old = open.tabs.find(page => page.path === path)
  if (!old) return
  const page = newPage(path, old.query)
  open.tabs = open.tabs.with(open.tabs.indexOf(old), page)
  if (open.tab === old) open.tab = page
}

export const switchTab = (path: TabPath) => showTab(path)

/** Closes the topmost pages; with nothing beneath them it leads Home, or to the tab that they belong to. */
export function goBack(count = 1) {
  if (count <= countPagesBelow()) open.above = open.above.slice(0, open.above.length - count)
  else if (open.tab && open.above.length) open.above = []
  else if (open.tab) showTab(HOME)
  else closeAllAndOpen(pages[open.above[0]!.path].parent ?? HOME)
}

/** "/pages/…?…" as links and the server write it; nothing when no such page is known. */
export function parsePageUrl(address: string): { path: PagePath; query: Record<string, string> } | undefined {
  const [path = '', ...rest] = address.split('?')
  const route = path.startsWith('/') ? path : `/${path}`
  if (!isPagePath(route)) {
    console.warn('[Pages] No such page:', address)
    return undefined
  }
  const query: Record<string, string> = {}
  for (const pair of rest.join('?').split('&')) {
    const [key = '', ...value] = pair.split('=')
    if (key) query[decode(key)] = decode(value.join('='))
  }
  return { path: route, query }
}

function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

type How = 'open' | 'replace' | 'restart'

function openTarget(target: ReturnType<typeof parsePageUrl>, how: How = 'open') {
  if (!target) return false
  const go = { open: openPage, replace: replacePage, restart: closeAllAndOpen }[how] as (path: PagePath, query: object) => void
  go(target.path, target.query)
  return true
}

/** Opens an address that the app itself or its server's menus hold. */
export const openPageUrl = (address: string, how?: How) => openTarget(parsePageUrl(address), how)

/** Opens an address that anybody may have written. Values that the page table does not open to links are dropped. */
export function followLink(address: string, how?: How) {
  const target = parsePageUrl(address)
  if (target) target.query = Object.fromEntries(Object.entries(target.query).filter(([key]) => pages[target.path].linkQuery?.includes(key)))
  return openTarget(target, how)
}

/**
 * The web address is a link, unless a script on this page vouches for it: journeys open screens with values that no link
 * may set. No link can run a script here.
 */
function openWebAddress() {
  const isTrusted = !dispatchEvent(new Event('app-address', { cancelable: true }))
  return (isTrusted ? openPageUrl : followLink)(location.hash.slice(1) || HOME, 'restart')
}

export const toPageUrl = ({ path, query }: Pick<OpenPage, 'path' | 'query'>) => {
  const pairs = Object.entries(query).flatMap(([key, value]) => (pages[path].secretQuery?.includes(key) ? [] : [`${encodeURIComponent(key)}=${encodeURIComponent(value)}`]))
  return pairs.length ? `${path}?${pairs.join('&')}` : path
}

/** What stands over the pages (a dialog, a sheet) closes first when the user goes back. */
const overlays = shallowReactive<(() => void)[]>([])

export const hasOverlay = computed(() => overlays.length > 0)

export function registerOverlay(close: () => void) {
  overlays.push(close)
  return () => {
    const index = overlays.lastIndexOf(close)
    if (index >= 0) overlays.splice(index, 1)
  }
}

const isAtHome = () => !open.above.length && open.tab?.path === HOME
const canGoBack = computed(() => overlays.length > 0 || !isAtHome())

/** The back key, the browser's back button and the swipe from the edge. They lead Home first, and out of the app from there. */
export function handleBack() {
  const close = overlays.at(-1)
  if (close) close()
  else if (isAtHome()) void exitApp()
  else goBack()
}

/**
 * The browser's back button moves through the browser's own history. The app keeps one entry there
 * ahead of its first for as long as there is something to go back to.
 */
function followBrowser() {
  const FIRST = 'first'
  const AHEAD = 'ahead'
  // a page that is loaded again finds itself where it was
  let isAhead = history.state === AHEAD
  let isReturning = false
  if (!isAhead) history.replaceState(FIRST, '')

  const align = () => {
    // going back in the history answers later; until then nothing may be put on it
    if (isReturning || canGoBack.value === isAhead) return
    if (canGoBack.value) {
      isAhead = true
      history.pushState(AHEAD, '')
    } else {
      isReturning = true
      history.back()
    }
  }
  watch(canGoBack, align, { flush: 'post', immediate: true })

  addEventListener('popstate', ({ state }) => {
    if (state !== FIRST && state !== AHEAD) return
    const byUser = isAhead && !isReturning
    isAhead = state === AHEAD
    isReturning = false
    if (byUser && !isAhead) handleBack()
    // a dialog that closes is gone a moment later
    void nextTick(align)
  })
  // an address typed by hand, or by a test
  addEventListener('hashchange', () => {
    history.replaceState(FIRST, '')
    isAhead = false
    openWebAddress()
    align()
  })
}

/** Opens the first page: the one that the web address names ("/#/pages/…"), else Home. */
export function startPageStack() {
  if (!location.hash.startsWith('#/pages/') || !openWebAddress()) closeAllAndOpen(HOME)
  followBrowser()
  void onBackKey(handleBack)
}
