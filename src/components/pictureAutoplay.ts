import { computed, reactive, watch, type Ref } from 'vue'
import { usePage } from '@/utils/screen/page'
import { hasOverlay } from '@/utils/screen/pageStack'

/** Controls automatic carousels: pictures load one after another, and each is shown for its full time after it has loaded. Pauses while the page is covered. */
export function usePictureAutoplay(shown: Ref<number>) {
  const { isVisible: isVisible } = usePage()
  const there = reactive(new Set<number>())
  const isThere = computed(() => there.has(shown.value))
  const due = reactive(new Set<number>())
  watch([shown, isThere], ([index, isThere]) => void due.add(index).add(isThere ? index + 1 : index), { immediate: true, flush: 'sync' })
  return {
    /** Call this on the load event of a picture. */
    markLoaded: (index: number) => void there.add(index),
    canLoad: (index: number) => due.has(index),
    canAdvance: computed(() => isVisible.value && !hasOverlay.value && isThere.value),
  }
}
