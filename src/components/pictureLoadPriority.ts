import { computed, onMounted, onUnmounted, ref, shallowReactive, watch, type Ref } from 'vue'

/** Visible pictures that are still loading. */
const awaited = shallowReactive(new Set<symbol>())
const isFree = computed(() => !awaited.size)

const sights = new WeakMap<Element, Ref<boolean>>()
let sight: IntersectionObserver | undefined
/** A shared observer, so that all pictures of a new screen are reported in a single callback. */
const look = () => (sight ??= new IntersectionObserver(entries => entries.forEach(({ target, isIntersecting }) => (sights.get(target)!.value = isIntersecting))))

/** Returns whether a picture may load. Visible pictures load first; others wait until those are complete. */
export function usePictureLoadPriority(box: Readonly<Ref<HTMLElement | null>>, isOnItsWay: () => boolean) {
  const me = Symbol()
  // the first pictures of a screen load without waiting for the observer
  const isSeen = ref(isFree.value)
  const isDue = ref(isFree.value)
  let hasLeft = false
  watch([isSeen, isFree], ([isSeen, isFree], [wasSeen]) => {
    hasLeft = !isSeen && (hasLeft || wasSeen)
    // cancels pictures that were scrolled past before they had loaded
    isDue.value = isSeen || isFree || (isDue.value && !(hasLeft && isOnItsWay()))
  })
  watch(
    () => isSeen.value && isOnItsWay(),
    now => (now ? awaited.add(me) : awaited.delete(me)),
    { immediate: true, flush: 'sync' },
  )

  let element: HTMLElement
  onMounted(() => {
    element = box.value!
    sights.set(element, isSeen)
    look().observe(element)
  })
  onUnmounted(() => {
    // browsers continue loading a removed image unless its `src` is removed
    if (isOnItsWay()) element.querySelector('img')?.removeAttribute('src')
    look().unobserve(element)
    awaited.delete(me)
  })
  return isDue
}
