import { inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'

/** The element that scrolls the content a component stands in. */
export const SCROLLER: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroller')

/**
 * Calls when the page scrolls and when anything in it changes its size; never while it is covered.
 * `content` tells when something may have been added to the page.
 */
export function useScroller(content: () => unknown, moved: (scroller: HTMLElement) => void) {
  const scroller = inject(SCROLLER, ref(null))
  const look = () => {
    if (scroller.value?.clientHeight) moved(scroller.value)
  }
  // once the picture is there: what is drawn in answer would hold it up
  const sizes = new ResizeObserver(() => requestAnimationFrame(() => setTimeout(look)))
  onScopeDispose(() => sizes.disconnect())
  // once it stands there itself: it may be what the page gains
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
