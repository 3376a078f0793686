import { computed, onMounted, onUnmounted, ref, shallowReactive, watch, type Ref } from 'vue'

/** Pictures on view that are on their way. */
const awaited = shallowReactive(new Set<symbol>())
const isFree = computed(() => !awaited.size)

const sights = new WeakMap<Element, Ref<boolean>>()
let sight: IntersectionObserver | undefined
/** One for all: what it tells of a new screen comes at once. */
const look = () => (sight ??= new IntersectionObserver(entries => entries.forEach(({ target, isIntersecting }) => (sights.get(target)!.value = isIntersecting))))

/** On a slow line the pictures on view come first: all others load once these are there. */
export function usePictureLoadPriority(box: Readonly<Ref<HTMLElement | null>>, isOnItsWay: () => boolean) {
  const me = Symbol()
  // the first of a screen does not wait to be seen
  const isSeen = ref(isFree.value)
  const isDue = ref(isFree.value)
  let hasLeft = false
  watch([isSeen, isFree], ([isSeen, isFree], [wasSeen]) => {
    hasLeft = !isSeen && (hasLeft || wasSeen)
    // one that was passed in a quick scroll makes room for those on view, unless it has arrived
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
    // browsers go on loading for an element that is gone, unless its address is gone too
    if (isOnItsWay()) element.querySelector('img')?.removeAttribute('src')
    look().unobserve(element)
    awaited.delete(me)
  })
  return isDue
}
