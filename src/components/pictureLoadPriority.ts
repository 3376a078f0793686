import { computed, onMounted, onUnmounted, ref, shallowReactive, watch, type Ref } from 'vue'

/** Visible pictures that are still loading. */
const pendingPictures = shallowReactive(new Set<symbol>())
const isIdle = computed(() => !pendingPictures.size)

const visibilityByElement = new WeakMap<Element, Ref<boolean>>()
let observer: IntersectionObserver | undefined
/** A shared observer, so that all pictures of a new screen are reported in a single callback. */
const getObserver = () =>
  (observer ??= new IntersectionObserver(entries => entries.forEach(({ target, isIntersecting }) => (visibilityByElement.get(target)!.value = isIntersecting))))

/** Returns whether a picture may load. Visible pictures load first; others wait until those are complete. */
export function usePictureLoadPriority(box: Readonly<Ref<HTMLElement | null>>, isPending: () => boolean) {
  const id = Symbol()
  // the first pictures of a screen load without waiting for the observer
  const isSeen = ref(isIdle.value)
  const isDue = ref(isIdle.value)
  let hasLeft = false
  watch([isSeen, isIdle], ([isSeen, isIdle], [wasSeen]) => {
    hasLeft = !isSeen && (hasLeft || wasSeen)
    // cancels pictures that were scrolled past before they had loaded
    isDue.value = isSeen || isIdle || (isDue.value && !(hasLeft && isPending()))
  })
  watch(
    () => isSeen.value && isPending(),
    now => (now ? pendingPictures.add(id) : pendingPictures.delete(id)),
    { immediate: true, flush: 'sync' },
  )

  let element: HTMLElement
  onMounted(() => {
    element = box.value!
    visibilityByElement.set(element, isSeen)
    getObserver().observe(element)
  })
  onUnmounted(() => {
    // browsers continue loading a removed image unless its `src` is removed
    if (isPending()) element.querySelector('img')?.removeAttribute('src')
    getObserver().unobserve(element)
    pendingPictures.delete(id)
  })
  return isDue
}
