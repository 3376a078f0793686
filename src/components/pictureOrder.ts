import { computed, onMounted, onUnmounted, ref, shallowReactive, watch, type Ref } from 'vue'

/** Pictures on view that are on their way. */
const awaited = shallowReactive(new Set<symbol>())
const isFree = computed(() => !awaited.size)

const sights = new WeakMap<Element, Ref<boolean>>()
let sight: IntersectionObserver | undefined
/** One for all: what it tells of a new screen comes at once. */
const look = () => (sight ??= new IntersectionObserver(entries => entries.forEach(({ target, isIntersecting }) => (sights.get(target)!.value = isIntersecting))))

/** On a slow line the pictures on view come first: those beneath load once these are there. */
export function usePictureOrder(box: Readonly<Ref<HTMLElement | null>>, isOnItsWay: () => boolean) {
  const me = Symbol()
  // the first of a screen does not wait to be seen
  const isSeen = ref(isFree.value)
  const isDue = ref(isFree.value)
  watch([isSeen, isFree], ([isSeen, isFree]) => (isDue.value ||= isSeen || isFree))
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
    look().unobserve(element)
    awaited.delete(me)
  })
  return isDue
}
