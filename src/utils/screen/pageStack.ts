import { computed, nextTick, shallowReactive, watch } from 'vue'
import { HOME, LOGIN, isPagePath, isTab, pages, type PagePath, type PageValues, type TabPath } from '@/config/pages'
import { leaveApp, onBackKey } from '@/platform/backKey'

/**
 * An open page: a visited tab, or a page above the current tab. Covered pages stay mounted, and the same path can be
 * open more than once.
 */
export interface OpenPage {
  id: number
  path: PagePath
  /** The decoded query parameters of the page's URL. */
  query: Record<string, string>
  /** Names of the forms with input that has not been sent: those of `useForm` begin with the page's path. */
  dirtyForms: Set<string>
  /**
   * The id of the user whose data the page shows, even after they have signed out; undefined if it was only shown to
   * guests.
   */
  user?: string
  /**
   * Set by screens that update themselves after a guest has signed in. Others are then set up again, without what the
   * guest has selected.
   */
  updatesAfterSignIn?: boolean
  /** The task of the page is done, and the page is about to close: see `useDelayedGoBack`. */
  isClosing?: boolean
  /** See `usePageTitle`. */
  title?: string
  /** How many components need white text in the status bar: see `useWhiteStatusBarText`. */
  darkBarCount: number
  /** Requests of `useSubmit` in progress. They continue after the page has closed. */
  runningRequests: Set<Promise<unknown>>
}

type Query<P extends PagePath> = keyof PageValues<P> extends never ? [] : [query?: PageValues<P>]

/**
 * The visited tabs, the current one of them, and the pages above it. `tab` is undefined if the first page is not a tab.
 */
const stack = shallowReactive<{ tabs: OpenPage[]; tab?: OpenPage; above: OpenPage[] }>({ tabs: [], above: [] })
let lastId = 0

/** All open pages: the visited tabs, then the pages above the current tab. */
export const openPages = computed(() => [...stack.tabs, ...stack.above])
export const getTopPage = () => stack.above.at(-1) ?? stack.tab
/** Returns the page below the open sign-in pages, or else the current tab. */
export const getPageBeforeSignIn = () =>
  stack.above[stack.above.findIndex(({ path }) => pages[path].isAuthScreen) - 1] ?? stack.tab
/** Returns how many pages `goBack` can close. */
export const countPagesBelow = () => Math.max(0, stack.above.length - (stack.tab ? 0 : 1))

const toQuery = (query: object = {}) =>
  Object.fromEntries(
    Object.entries(query).flatMap(([key, value]) =>
      value === undefined || value === null ? [] : [[key, String(value)]],
    ),
  )

const createPage = (path: PagePath, query?: object): OpenPage =>
  shallowReactive({
    id: ++lastId,
    path,
    query: toQuery(query),
    dirtyForms: new Set(),
    darkBarCount: 0,
    runningRequests: new Set(),
  })

function showTab(path: TabPath, query?: object) {
  const existing = stack.tabs.find(page => page.path === path)
  const page = existing ?? createPage(path, query)
  if (!existing) stack.tabs = [...stack.tabs, page]
  stack.tab = page
  stack.above = []
}

/** Returns to an open page with `singleInstance` instead of opening it twice. Returns whether there was one. */
function returnToExisting(path: PagePath, query?: object) {
  const { singleInstance } = pages[path]
  const values = toQuery(query)
  const existing =
    singleInstance &&
    stack.above.findLast(
      page =>
        page.path === path &&
        (singleInstance === true || (values[singleInstance] && page.query[singleInstance] === values[singleInstance])),
    )
  if (!existing) return false
  existing.query = { ...existing.query, ...values }
  goBackTo(existing)
  return true
}

/**
 * Changes values of the page's query, for example to store a choice of the user: the screen gets them when it is set up
 * again, such as after a sign-in.
 */
export const updatePageQuery = <P extends PagePath>(page: OpenPage, _path: P, values: PageValues<P>) =>
  void (page.query = toQuery({ ...page.query, ...values }))

/** Opens a page on top of the others, or switches to it if it is a tab. */
export function openPage<P extends PagePath>(path: P, ...[query]: Query<P>) {
  if (isTab(path)) showTab(path, query)
  else if (!returnToExisting(path, query)) stack.above = [...stack.above, createPage(path, query)]
}

/** Like `openPage`, but replaces the topmost page. */
export function replacePage<P extends PagePath>(path: P, ...[query]: Query<P>) {
  if (isTab(path)) return showTab(path, query)
  if (returnToExisting(path, query)) return
  if (!stack.above.length && stack.tab) {
    stack.tabs = stack.tabs.filter(page => page !== stack.tab)
    stack.tab = undefined
  }
  stack.above = [...stack.above.slice(0, -1), createPage(path, query)]
}

/**
 * Replaces several pages with a new one, in the place of the topmost of them. Does nothing if all of them are closed.
 */
export function replacePages<P extends PagePath>(replaced: readonly OpenPage[], path: P, ...[query]: Query<P>) {
  const last = stack.above.findLast(page => replaced.includes(page))
  if (last)
    stack.above = stack.above.flatMap(page =>
      page === last ? createPage(path, query) : replaced.includes(page) ? [] : page,
    )
}

/** Closes all pages and opens a new one. */
export function closeAllAndOpen<P extends PagePath>(path: P, ...[query]: Query<P>) {
  const page = createPage(path, query)
  const isTabPath = isTab(path)
  stack.tabs = isTabPath ? [page] : []
  stack.tab = isTabPath ? page : undefined
  stack.above = isTabPath ? [] : [page]
}

/** Closes all pages above this one. */
export const goBackTo = (page: OpenPage) => void (stack.above = stack.above.slice(0, stack.above.indexOf(page) + 1))

/** Returns to the page if it is already open, or else opens it. For pages that link to each other. */
export function goBackToOrOpen(path: typeof LOGIN) {
  const existing = stack.above.findLast(page => page.path === path)
  if (existing) goBackTo(existing)
  else openPage(path)
}

/** Closes the pages of the previous user when another one has signed in. Tabs stay open. */
export function closePagesOfUser(user: string) {
  stack.above = stack.above.filter(page => page.user !== user)
  if (!getTopPage()) closeAllAndOpen(HOME)
}

/** Reloads a tab. The pages above it and the other tabs do not change. */
export function reloadTab(path: TabPath) {
  const old = stack.tabs.find(page => page.path === path)
  if (!old) return
  const page = createPage(path, old.query)
  stack.tabs = stack.tabs.with(stack.tabs.indexOf(old), page)
  if (stack.tab === old) stack.tab = page
}

export const switchTab = (path: TabPath) => showTab(path)

/**
 * Closes the topmost `count` pages. If none would be left, shows the current tab, the `parent` of the first page, or
 * Home.
 */
export function goBack(count = 1) {
  if (count <= countPagesBelow()) stack.above = stack.above.slice(0, stack.above.length - count)
  else if (stack.tab && stack.above.length) stack.above = []
  else if (stack.tab) showTab(HOME)
  else closeAllAndOpen(pages[stack.above[0]!.path].parent ?? HOME)
}

/** Like `goBack`, but starts at this page. If the user has opened others above it, they stay open. */
export function closePages(page: OpenPage, count: number) {
  const index = stack.above.indexOf(page)
  if (page === getTopPage()) goBack(count)
  else if (index >= 0) stack.above = stack.above.filter((_, other) => other <= index - count || other > index)
}

/** Parses an address such as "/pages/…?…" from a link or the server. Returns undefined if there is no such page. */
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

type OpenMode = 'open' | 'replace' | 'restart'

function openTarget(target: ReturnType<typeof parsePageUrl>, mode: OpenMode = 'open') {
  if (!target) return false
  const navigate = { open: openPage, replace: replacePage, restart: closeAllAndOpen }[mode] as (
    path: PagePath,
    query: object,
  ) => void
  navigate(target.path, target.query)
  return true
}

/** Opens a trusted address, from the app itself or its server's menus. */
export const openPageUrl = (address: string, mode?: OpenMode) => openTarget(parsePageUrl(address), mode)

/** Opens an untrusted address. Only the query parameters in the page's `linkQuery` are kept. */
export function followLink(address: string, mode?: OpenMode) {
  const target = parsePageUrl(address)
  if (target)
    target.query = Object.fromEntries(
      Object.entries(target.query).filter(([key]) => pages[target.path].linkQuery?.includes(key)),
    )
  return openTarget(target, mode)
}

/**
 * Opens the page that the URL in the browser's address bar names. The URL is untrusted like any link, unless a script
 * cancels the event "app-address": end-to-end tests do so to open pages with any query. A link cannot run such a
 * script.
 */
function openWebAddress() {
  const isTrusted = !dispatchEvent(new Event('app-address', { cancelable: true }))
  return (isTrusted ? openPageUrl : followLink)(location.hash.slice(1) || HOME, 'restart')
}

/** Returns the URL of a page, without the values that must stay secret. */
export const toPageUrl = ({ path, query }: Pick<OpenPage, 'path' | 'query'>) => {
  const pairs = Object.entries(query).flatMap(([key, value]) =>
    pages[path].secretQuery?.includes(key) ? [] : [`${encodeURIComponent(key)}=${encodeURIComponent(value)}`],
  )
  return pairs.length ? `${path}?${pairs.join('&')}` : path
}

/** Close functions of the open dialogs and sheets. Going back closes the last one first. */
const overlays = shallowReactive<(() => void)[]>([])

export const hasOverlay = computed(() => overlays.length > 0)

/** Registers an open dialog or sheet. Returns a function that unregisters it. */
export function registerOverlay(close: () => void) {
  overlays.push(close)
  return () => {
    const index = overlays.lastIndexOf(close)
    if (index >= 0) overlays.splice(index, 1)
  }
}

const isAtHome = () => !stack.above.length && stack.tab?.path === HOME
const canGoBack = computed(() => overlays.length > 0 || !isAtHome())

/**
 * Handles the back key, the browser's back button and the edge swipe: closes the topmost dialog, or else goes back or,
 * on Home, leaves the app.
 */
export function handleBack() {
  const close = overlays.at(-1)
  if (close) close()
  else if (isAtHome()) void leaveApp()
  else goBack()
}

/**
 * Handles the browser's back button, which only moves through the browser's history: the app keeps one extra entry
 * there while there is something to go back to.
 */
function handleBrowserBack() {
  const FIRST = 'first'
  /** The extra history entry, which makes the back button available. */
  const AHEAD = 'ahead'
  // the history state is kept when the browser reloads the page
  let isAhead = history.state === AHEAD
  let isReturning = false
  if (!isAhead) history.replaceState(FIRST, '')

  const syncHistory = () => {
    // `history.back()` is asynchronous: no entry may be added until it has finished
    if (isReturning || canGoBack.value === isAhead) return
    if (canGoBack.value) {
      isAhead = true
      history.pushState(AHEAD, '')
    } else {
      isReturning = true
      history.back()
    }
  }
  watch(canGoBack, syncHistory, { flush: 'post', immediate: true })

  addEventListener('popstate', ({ state }) => {
    if (state !== FIRST && state !== AHEAD) return
    const isByUser = isAhead && !isReturning
    isAhead = state === AHEAD
    isReturning = false
    if (isByUser && !isAhead) handleBack()
    // a closing dialog is unregistered on the next tick
    void nextTick(syncHistory)
  })
  // an address entered by the user or by a test
  addEventListener('hashchange', () => {
    history.replaceState(FIRST, '')
    isAhead = false
    openWebAddress()
    syncHistory()
  })
}

/** Opens the page in the web address ("/#/pages/…"), or else Home. */
export function startPageStack() {
  if (!location.hash.startsWith('#/pages/') || !openWebAddress()) closeAllAndOpen(HOME)
  handleBrowserBack()
  void onBackKey(handleBack)
}
