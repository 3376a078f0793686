import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isTab } from '@/config/pages'
import { getTopPage, type OpenPage } from './pageStack'
import { getLastTappedControl } from './lastTapped'

/**
 * The open dialogs and sheets, the topmost last. A popup makes all pages inert or, if it `isNonModal`, only the part of
 * its page that it covers. This happens once the popup `hasOpened`: the browser then recalculates the styles of whole
 * pages, which would delay the opening.
 */
export const popups = shallowReactive<{ id: string; isNonModal: boolean; hasOpened: Ref<boolean> }[]>([])
/** Whether the pages are inert because a modal popup is open. */
export const isPageBlocked = computed(() => popups.some(({ isNonModal, hasOpened }) => !isNonModal && hasOpened.value))

/** The control that was tapped last before each page was covered. It gets the focus when the page is uncovered. */
const openers = new WeakMap<OpenPage, HTMLElement | undefined>()

/**
 * Whether the user navigates by keyboard, so that focus rings are shown. Typing in a field does not count, because
 * phones have an on-screen keyboard.
 */
let isKeyboardUser = false
document.addEventListener('pointerdown', () => (isKeyboardUser = false), true)
document.addEventListener(
  'keydown',
  ({ key, target }) => (isKeyboardUser ||= key === 'Tab' || !(target as Element).matches('input, textarea')),
  true,
)

/**
 * Focuses an element without scrolling to it, which would leave pages and sheets shifted after their opening animation.
 * The next Tab then leads to the first control inside or after it. Returns whether it has the focus.
 */
export function focusElement(element: HTMLElement) {
  if (!element.matches('button, a, [tabindex]')) element.tabIndex = -1
  if (!isKeyboardUser) {
    element.dataset.noRing = ''
    element.addEventListener('blur', () => delete element.dataset.noRing, { once: true })
  }
  element.focus({ preventScroll: true })
  const hasFocus = document.activeElement === element
  if (!hasFocus) delete element.dataset.noRing
  return hasFocus
}

/** Whether an element has the focus of a keyboard user. Others cannot see which element has it. */
export const hasVisibleFocus = (element: Element) => element.matches(':focus-visible:not([data-no-ring])')

let isFocusPending = false
let cancelPendingFocus = () => {}
/**
 * After the next frame, moves the focus to `preferred`, or else to the title of the topmost dialog or page. A focus
 * that is already inside it, for example in a field, stays.
 */
export function focusNewContent(preferred?: HTMLElement | null) {
  cancelPendingFocus()
  isFocusPending = true
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => (timer = setTimeout(() => moveFocus(preferred))))
  cancelPendingFocus = () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}

const isTabBarTapped = () => Boolean(getLastTappedControl()?.closest('[data-tab]'))

function moveFocus(preferred?: HTMLElement | null) {
  isFocusPending = false
  const page = getTopPage()
  const popup = popups.length ? document.getElementById(popups.at(-1)!.id) : undefined
  // after a sign-out, a page can have two layers: its hidden screen, and the invitation to sign in. `aria-busy` marks
  // the placeholder of a screen that is still loading.
  const layers = popup
    ? [popup]
    : [...document.querySelectorAll<HTMLElement>(`[data-page-id="${page?.id}"]:not([aria-busy])`)]
  const focusedLayer = document.activeElement?.closest<HTMLElement>('[role="dialog"], [data-page-id]')
  if (focusedLayer && layers.includes(focusedLayer)) return
  if (preferred && focusElement(preferred)) return
  const find = (selector: string) => layers.flatMap(layer => [...layer.querySelectorAll<HTMLElement>(selector)])
  if (popup) [...find(':scope > h2, :scope > header h2'), popup].some(focusElement)
  // the tab bar stays visible and keeps the focus
  else if (!page || !isTab(page.path) || !isTabBarTapped()) {
    const focusTitle = () => [...find('h1:not([aria-hidden])'), ...find('h2')].some(focusElement)
    if (focusTitle()) return
    ;[...find('header button'), ...layers].some(focusElement)
    cancelPendingFocus = waitForTitle(layers, focusTitle)
  }
}

/**
 * Focuses a title that is loaded later than its page, unless the user has moved the focus. Returns a function that
 * stops waiting for it.
 */
function waitForTitle(layers: readonly HTMLElement[], focusTitle: () => boolean) {
  const focused = document.activeElement
  const observer = new MutationObserver(
    () => (document.activeElement !== focused || focusTitle()) && observer.disconnect(),
  )
  layers.forEach(layer => observer.observe(layer, { childList: true, subtree: true }))
  return () => observer.disconnect()
}

// the focused element may be removed, such as a deleted row. Rows that a virtual list removes while scrolling are
// outside the viewport.
document.addEventListener('focusout', ({ target, relatedTarget }) => {
  const element = target as HTMLElement
  if (relatedTarget || isFocusPending || !isInViewport(element)) return
  requestAnimationFrame(() => isFocusPending || element.getClientRects().length || focusNewContent())
})

function isInViewport(element: Element) {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

/**
 * Moves the focus when the page changes: to the title of a new page or, after going back, to the control that opened
 * the closed page.
 */
export function startFocusManagement() {
  watch(
    getTopPage,
    (page, previousPage) => {
      const control = getLastTappedControl()
      // a tab that was left through the tab bar has no opener
      if (previousPage && control) openers.set(previousPage, isTabBarTapped() ? undefined : control)
      focusNewContent(page && !isTabBarTapped() ? openers.get(page) : undefined)
    },
    { flush: 'sync' },
  )
}
