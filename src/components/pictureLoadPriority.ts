import { computed, onMounted, onUnmounted, ref, shallowReactive, watch, type Ref } from 'vue'

/** Identifies the visible pictures that are still loading. */
const pendingPictures = shallowReactive(new Set<symbol>())
const isIdle = computed(() => !pendingPictures.size)

const visibilityByElement = new WeakMap<Element, Ref<boolean>>()
let observer: IntersectionObserver | undefined
/** Returns the observer that all pictures share, so that those of a new screen are reported in a single callback. */
const getObserver = () =>
  (observer ??= new IntersectionObserver(entries =>
    entries.forEach(({ target, isIntersecting }) => (visibilityByElement.get(target)!.value = isIntersecting)),
  ))

/**
 * Returns a ref that tells whether a picture may be loaded. Visible pictures are loaded first; others wait until those
 * are complete.
 */
export function usePictureLoadPriority(container: Readonly<Ref<HTMLElement | null>>, isPending: () => boolean) {
  const id = Symbol()
  // while no other picture is loading, a new one counts as visible at once, without waiting for the observer
  const isVisible = ref(isIdle.value)
  const canLoad = ref(isIdle.value)
  /** Whether the picture was visible before and has been scrolled out of view. */
  let isScrolledAway = false
  watch([isVisible, isIdle], ([isVisible, isIdle], [wasVisible]) => {
    isScrolledAway = !isVisible && (isScrolledAway || wasVisible)
    // a picture that was scrolled out of view before it had loaded must wait again
    canLoad.value = isVisible || isIdle || (canLoad.value && !(isScrolledAway && isPending()))
  })
  watch(
    () => isVisible.value && isPending(),
    isLoading => (isLoading ? pendingPictures.add(id) : pendingPictures.delete(id)),
    { immediate: true, flush: 'sync' },
  )

  let element: HTMLElement
  onMounted(() => {
    element = container.value!
    visibilityByElement.set(element, isVisible)
    getObserver().observe(element)
  })
  onUnmounted(() => {
    // browsers continue loading a removed image unless its `src` is removed
    if (isPending()) element.querySelector('img')?.removeAttribute('src')
    getObserver().unobserve(element)
    pendingPictures.delete(id)
  })
  return canLoad
}
