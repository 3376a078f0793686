import { computed, shallowReactive, watch, type Ref } from 'vue'
import { isTab } from '@/config/pages'
import { getTopPage, type OpenPage } from './pageStack'
import { getLastTappedControl } from './lastTapped'

/**
 * The open dialogs and sheets, the uppermost last. One that is `inPlace` leaves a part of its page in reach. What lies
 * beneath becomes inert once one `hasOpened`: browsers then compute the styles of whole pages, which would delay its opening.
 */
export const popups = shallowReactive<{ id: string; isNonModal: boolean; hasOpened: Ref<boolean> }[]>([])
/** The pages cannot be reached, by keys or a screen reader either. */
export const isPageBlocked = computed(() => popups.some(({ isNonModal: isNonModal, hasOpened }) => !isNonModal && hasOpened.value))

/** What each covered page was left by. */
const openers = new WeakMap<OpenPage, HTMLElement>()

/** The user goes by keys: what receives the focus shows it. Typing does not count, for phones have a keyboard of their own. */
let isByKeys = false
document.addEventListener('pointerdown', () => (isByKeys = false), true)
document.addEventListener('keydown', ({ key, target }) => (isByKeys ||= key === 'Tab' || !(target as Element).matches('input, textarea')), true)

/** Pages and sheets that slide in would stay shifted if the browser scrolled to what has the focus. */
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
 * Once what has come to view is drawn, the focus goes to `wanted`, else to the title of the uppermost dialog or page. It
 * stays where it is if it is there already: in a field, for example.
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
  // a page that waits for a sign-in has two frames, one of them hidden
  const layers = popup ? [popup] : [...document.querySelectorAll<HTMLElement>(`[data-page-id="${page?.id}"]:not([aria-busy])`)]
  const place = document.activeElement?.closest<HTMLElement>('[role="dialog"], [data-page-id]')
  if (place && layers.includes(place)) return
  if (wanted && focusOn(wanted)) return
  const find = (selector: string) => layers.flatMap(layer => [...layer.querySelectorAll<HTMLElement>(selector)])
  if (popup) [...find(':scope > h2, :scope > header h2'), popup].some(focusOn)
  // the tab bar stays on view, and keeps the focus
  else if (!page || !isTab(page.path) || !isTabBarTapped()) [...find('h1:not([aria-hidden])'), ...find('header button'), ...layers].some(focusOn)
}

// what has the focus may vanish: a deleted row, a finished step. Rows that a long list drops as it scrolls are off the view.
document.addEventListener('focusout', ({ target, relatedTarget }) => {
  const element = target as HTMLElement
  if (relatedTarget || isDue || !isOnView(element)) return
  requestAnimationFrame(() => isDue || element.getClientRects().length || focusNewContent())
})

function isOnView(element: Element) {
  const { top, bottom } = element.getBoundingClientRect()
  return bottom > 0 && top < innerHeight
}

/** The focus follows the pages: a new one begins at its title, and "back" leads to what had opened the page that was left. */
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
