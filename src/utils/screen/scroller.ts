import { inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'

/** The scroll container of a component. */
export const SCROLLER: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroller')

/**
 * Calls `onMove` when the page scrolls or its content changes size, but not while it is covered. `content` is a watch
 * source that changes when elements may have been added to the page.
 */
export function useScroller(content: () => unknown, onMove: (scroller: HTMLElement) => void) {
  const scroller = inject(SCROLLER, ref(null))
  const notify = () => {
    if (scroller.value?.clientHeight) onMove(scroller.value)
  }
  // after the frame is painted, so that updates do not delay it
  const sizes = new ResizeObserver(() => requestAnimationFrame(() => setTimeout(notify)))
  onScopeDispose(() => sizes.disconnect())
  // after mounting, because the component itself may be the new content
  onMounted(() =>
    watch(
      [scroller, content],
      ([element], _, onCleanup) => {
        if (!element) return
        element.addEventListener('scroll', notify, { passive: true })
        for (const child of element.children) sizes.observe(child)
        onCleanup(() => {
          element.removeEventListener('scroll', notify)
          sizes.disconnect()
        })
      },
      { immediate: true, flush: 'post' },
    ),
  )
  return scroller
}
