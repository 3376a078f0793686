import { ref } from 'vue'
import { useScroller } from './scroller'

/** Duration of a smooth scroll, during which the current section is not updated. */
const SCROLL_DURATION_MS = 700
/** A section becomes the current one when it is at most this far from the top. */
const REACHED_DISTANCE_PX = 12

/**
 * Returns the index of the section that is at the top of a page, and a function that scrolls to another. `getDistance`
 * returns how many pixels the page must scroll to reach a section.
 */
export function useSections(getCount: () => number, getDistance: (index: number, view: HTMLElement) => number) {
  const current = ref(0)
  let scrollingUntil = 0

  const scroller = useScroller(getCount, view => {
    if (performance.now() < scrollingUntil) return
    // at the top of the page, the first section is always the current one, so nothing is measured
    const isAtStart = view.scrollTop <= 0
    const isAtEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 2
    let reached = isAtStart ? 0 : Math.max(0, getCount() - 1)
    if (!isAtEnd) while (reached && getDistance(reached, view) > REACHED_DISTANCE_PX) reached--
    current.value = reached
  })

  function scrollToSection(index: number) {
    const view = scroller.value!
    current.value = index
    scrollingUntil = performance.now() + SCROLL_DURATION_MS
    view.scrollTo({ top: index ? view.scrollTop + getDistance(index, view) : 0, behavior: 'smooth' })
  }
  return { current, show: scrollToSection }
}
