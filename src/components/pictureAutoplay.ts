import { computed, provide, reactive, ref, watch, type InjectionKey, type Ref } from 'vue'
import { hasVisibleFocus } from '@/utils/screen/focus'
import { usePage } from '@/utils/screen/page'
import { hasOverlay } from '@/utils/screen/pageStack'

/**
 * Whether a component is in a carousel, which decides when its pictures are loaded. With `loading="lazy"`, browsers load
 * the next one only when it begins to move into view.
 */
export const CAROUSEL_KEY: InjectionKey<true> = Symbol('carousel')

/**
 * Controls when a carousel loads its pictures and advances automatically. The next picture is loaded only after the
 * current one, and the carousel advances only while the current picture is loaded and its page is visible, without a
 * dialog or sheet above it. It also stands still while a keyboard user has the focus on a picture, which Enter would
 * open. Bind `focusListeners` to the carousel.
 */
export function usePictureAutoplay(currentIndex: Ref<number>) {
  provide(CAROUSEL_KEY, true)
  const { isVisible } = usePage()
  const isFocused = ref(false)
  const loadedIndexes = reactive(new Set<number>())
  const isLoaded = computed(() => loadedIndexes.has(currentIndex.value))
  /** Pictures that may be loaded. */
  const allowedIndexes = reactive(new Set<number>())
  watch(
    [currentIndex, isLoaded],
    ([index, isLoaded]) => void allowedIndexes.add(index).add(isLoaded ? index + 1 : index),
    { immediate: true, flush: 'sync' },
  )
  return {
    /** Call this on the `load` and `error` events of a picture. */
    markLoaded: (index: number) => void loadedIndexes.add(index),
    /** Call this on the `loadedmetadata` event of a video: the next picture is loaded, but nothing advances. */
    allowNext: (index: number) => void allowedIndexes.add(index + 1),
    canLoad: (index: number) => allowedIndexes.has(index),
    canAdvance: computed(() => isVisible.value && !hasOverlay.value && isLoaded.value && !isFocused.value),
    focusListeners: {
      focusin: ({ target }: FocusEvent) => void (isFocused.value = hasVisibleFocus(target as Element)),
      focusout: () => void (isFocused.value = false),
    },
  }
}
