import { computed, reactive, watch, type Ref } from 'vue'
import { usePage } from '@/utils/screen/page'
import { hasOverlay } from '@/utils/screen/pageStack'

/** Controls automatic carousels: pictures load one after another, and each is shown for its full time after it has loaded. Pauses while the page is covered. */
export function usePictureAutoplay(shown: Ref<number>) {
  const { isVisible } = usePage()
  const loadedIndexes = reactive(new Set<number>())
  const isLoaded = computed(() => loadedIndexes.has(shown.value))
  const dueIndexes = reactive(new Set<number>())
  watch([shown, isLoaded], ([index, isLoaded]) => void dueIndexes.add(index).add(isLoaded ? index + 1 : index), { immediate: true, flush: 'sync' })
  return {
    /** Call this on the load event of a picture. */
    markLoaded: (index: number) => void loadedIndexes.add(index),
    canLoad: (index: number) => dueIndexes.has(index),
    canAdvance: computed(() => isVisible.value && !hasOverlay.value && isLoaded.value),
  }
}
