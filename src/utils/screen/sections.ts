import { ref } from 'vue'
import { useScroller } from './scroller'

/** Duration of a smooth scroll, during which the current section is not updated. */
const SCROLL_DURATION_MS = 700
/** Distance at which a section counts as reached. */
const REACHED_DISTANCE_PX = 12

/**
 * Tracks the current section of a page and scrolls to others. `distanceTo` returns how many pixels the page must scroll
 * to reach a section.
 */
export function useSections(count: () => number, distanceTo: (index: number, view: HTMLElement) => number) {
  const current = ref(0)
  let scrollingUntil = 0

  const scroller = useScroller(count, view => {
    if (performance.now() < scrollingUntil) return
    // avoids measuring at the start of the page
    const isAtStart = view.scrollTop <= 0
    const isAtEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 2
    let reached = isAtStart ? 0 : Math.max(0, count() - 1)
    if (!isAtEnd) while (reached && distanceTo(reached, view) > REACHED_DISTANCE_PX) reached--
    current.value = reached
  })

  function show(index: number) {
    const view = scroller.value!
    current.value = index
    scrollingUntil = performance.now() + SCROLL_DURATION_MS
    view.scrollTo({ top: index ? view.scrollTop + distanceTo(index, view) : 0, behavior: 'smooth' })
  }
  return { current, show }
}
