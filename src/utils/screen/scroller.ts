import { inject, onMounted, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'

/** The scroll container that a component belongs to. */
export const SCROLLER_KEY: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroller')

/**
 * Calls `onScrollOrResize` when the surrounding scroll container scrolls or its content changes size, but not while it
 * is hidden. Returns the container. `content` is a watch source that changes when elements may have been added to it.
 */
export function useScroller(content: () => unknown, onScrollOrResize: (scroller: HTMLElement) => void) {
  const scroller = inject(SCROLLER_KEY, ref(null))
  const notify = () => {
    if (scroller.value?.clientHeight) onScrollOrResize(scroller.value)
  }
  // after the frame is painted, so that updates do not delay it
  const resizeObserver = new ResizeObserver(() => requestAnimationFrame(() => setTimeout(notify)))
  onScopeDispose(() => resizeObserver.disconnect())
  // after mounting: the component itself may have been added to the container just now, and must be observed too
  onMounted(() =>
    watch(
      [scroller, content],
      ([element], _, onCleanup) => {
        if (!element) return
        element.addEventListener('scroll', notify, { passive: true })
        for (const child of element.children) resizeObserver.observe(child)
        onCleanup(() => {
          element.removeEventListener('scroll', notify)
          resizeObserver.disconnect()
        })
      },
      { immediate: true, flush: 'post' },
    ),
  )
  return scroller
}

/** Whether the top of the content has been scrolled away. For `content`, see `useScroller`. */
export function useIsScrolled(content: () => unknown) {
  const isScrolled = ref(false)
  useScroller(content, ({ scrollTop }) => (isScrolled.value = scrollTop > 40))
  return isScrolled
}
