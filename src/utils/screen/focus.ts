import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isTab } from '@/config/pages'
import { getTopPage, type OpenPage } from './pageStack'
import { getLastTappedControl } from './lastTapped'

/**
 * The open dialogs and sheets, the topmost last. If one is `isNonModal`, part of its page stays usable. Pages become
 * inert only once a popup `hasOpened`: the browser then recalculates the styles of whole pages, which would delay the
 * opening.
 */
export const popups = shallowReactive<{ id: string; isNonModal: boolean; hasOpened: Ref<boolean> }[]>([])
/** Whether the pages are inert because a modal popup is open. */
export const isPageBlocked = computed(() => popups.some(({ isNonModal: isNonModal, hasOpened }) => !isNonModal && hasOpened.value))

/** The control that was tapped last before each page was covered. */
const openers = new WeakMap<OpenPage, HTMLElement>()

/**
 * Whether the user navigates by keyboard, so that focus rings are shown. Typing in a field does not count, because
 * phones have an on-screen keyboard.
 */
let isByKeys = false
document.addEventListener('pointerdown', () => (isByKeys = false), true)
document.addEventListener('keydown', ({ key, target }) => (isByKeys ||= key === 'Tab' || !(target as Element).matches('input, textarea')), true)

/**
 * Focuses an element without scrolling to it, which would leave pages and sheets shifted after their opening animation.
 * Returns whether it has the focus.
 */
function focusOn(element: HTMLElement) {
  if (!element.matches('button, a, [tabindex]')) element.tabIndex = -1
  if (!isByKeys) {
    element.dataset.noRing = ''
    element.addEventListener('blur', () => delete element.dataset.noRing, { once: true })
  }
  element.focus({ preventScroll: true })
  return document.activeElement === element
}

let isDue = false
let stop = () => {}
/**
 * After the next frame, moves the focus to `wanted`, or else to the title of the topmost dialog or page. A focus that
 * is already inside it, for example in a field, stays.
 */
export function focusNewContent(wanted?: HTMLElement | null) {
  stop()
  isDue = true
  let timer: ReturnType<typeof setTimeout> | undefined
  const frame = requestAnimationFrame(() => (timer = setTimeout(() => settle(wanted))))
  stop = () => {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}

const isTabBarTapped = () => Boolean(getLastTappedControl()?.closest('nav'))

function settle(wanted?: HTMLElement | null) {
  isDue = false
  const page = getTopPage()
  const popup = popups.length ? document.getElementById(popups.at(-1)!.id) : undefined
  // a page that requires a sign-in has two frames, one of them hidden
  const layers = popup ? [popup] : [...document.querySelectorAll<HTMLElement>(`[data-page-id="${page?.id}"]:not([aria-busy])`)]
  const place = document.activeElement?.closest<HTMLElement>('[role="dialog"], [data-page-id]')
  if (place && layers.includes(place)) return
  if (wanted && focusOn(wanted)) return
  const find = (selector: string) => layers.flatMap(layer => [...layer.querySelectorAll<HTMLElement>(selector)])
  if (popup) [...find(':scope > h2, :scope > header h2'), popup].some(focusOn)
  // the tab bar stays visible and keeps the focus
  else if (!page || !isTab(page.path) || !isTabBarTapped()) [...find('h1:not([aria-hidden])'), ...find('header button'), ...layers].some(focusOn)
}

// the focused element may be removed, such as a deleted row. Rows that a virtual list removes while scrolling are outside the viewport.
document.addEventListener('focusout', ({ target, relatedTarget }) => {
  const element = target as HTMLElement
  if (relatedTarget || isDue || !isOnView(element)) return
  requestAnimationFrame(() => isDue || element.getClientRects().length || focusNewContent())
})

function isOnView(element: Element) {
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
    (now, before) => {
      const control = getLastTappedControl()
      if (before && control) openers.set(before, control)
      focusNewContent(now && !isTabBarTapped() ? openers.get(now) : undefined)
    },
    { flush: 'sync' },
  )
}
