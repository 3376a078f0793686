import { ref } from 'vue'
import { useScroller } from './scroller'

/** While the page moves to a section, those on its way are not told. */
const SCROLL_DURATION_MS = 700
/** Pixels short of its place at which a section counts as reached. */
const REACHED_DISTANCE_PX = 12

/**
 * A page of several sections: which one is being read, and the way to each. `distanceTo` says how many pixels the page
 * has to scroll until a section is in its place.
 */
export function useSections(count: () => number, distanceTo: (index: number, view: HTMLElement) => number) {
  const current = ref(0)
  let movesUntil = 0

  const scroller = useScroller(count, view => {
    if (performance.now() < movesUntil) return
    // nothing needs to be measured where every page begins
    const isAtStart = view.scrollTop <= 0
    const isAtEnd = view.scrollTop + view.clientHeight >= view.scrollHeight - 2
    let reached = isAtStart ? 0 : Math.max(0, count() - 1)
    if (!isAtEnd) while (reached && distanceTo(reached, view) > REACHED_DISTANCE_PX) reached--
    current.value = reached
  })

  function show(index: number) {
    const view = scroller.value!
    current.value = index
    movesUntil = performance.now() + SCROLL_DURATION_MS
    view.scrollTo({ top: index ? view.scrollTop + distanceTo(index, view) : 0, behavior: 'smooth' })
  }
  return { current, show }
}
