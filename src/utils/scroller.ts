import { inject, onScopeDispose, ref, watch, type InjectionKey, type Ref } from 'vue'

/** The element that scrolls the content a component stands in. */
export const SCROLLER: InjectionKey<Readonly<Ref<HTMLElement | null>>> = Symbol('scroller')

const NEAR = 600

/** Calls when the end of the content is near: on scrolling, and again whenever `state` changes and it still is. */
export function useNearEnd(state: () => unknown, near: () => void) {
  const scroller = inject(SCROLLER, ref(null))
  const check = () => {
    const element = scroller.value
    // a covered screen has no height, and asks for nothing
    if (element?.clientHeight && element.scrollHeight - element.scrollTop - element.clientHeight < NEAR) near()
  }
  let stop = () => {}
  watch(
    scroller,
    element => {
      stop()
      element?.addEventListener('scroll', check, { passive: true })
      stop = () => element?.removeEventListener('scroll', check)
    },
    { immediate: true },
  )
  onScopeDispose(() => stop())
  // a virtual list knows its height a frame after its rows are drawn
  watch(state, () => requestAnimationFrame(() => requestAnimationFrame(check)), { flush: 'post' })
  return scroller
}
