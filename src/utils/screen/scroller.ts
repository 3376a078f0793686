import { inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'

/** The scroll container of a component. */
export const SCROLLER: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroller')

/**
 * Calls `moved` when the page scrolls or its content changes size, but not while it is covered. `content` is a watch
 * source that changes when elements may have been added to the page.
 */
export function useScroller(content: () => unknown, moved: (scroller: HTMLElement) => void) {
  const scroller = inject(SCROLLER, ref(null))
  const look = () => {
    if (scroller.value?.clientHeight) moved(scroller.value)
  }
  // after the frame is painted, so that updates do not delay it
  const sizes = new ResizeObserver(() => requestAnimationFrame(() => setTimeout(look)))
  onScopeDispose(() => sizes.disconnect())
  // after mounting, because the component itself may be the new content
  onMounted(() =>
    watch(
      [scroller, content],
      ([element], _, onCleanup) => {
        if (!element) return
        element.addEventListener('scroll', look, { passive: true })
        for (const child of element.children) sizes.observe(child)
        onCleanup(() => {
          element.removeEventListener('scroll', look)
          sizes.disconnect()
        })
      },
      { immediate: true, flush: 'post' },
    ),
  )
  return scroller
}
