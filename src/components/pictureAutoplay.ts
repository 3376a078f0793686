import { computed, reactive, watch, type Ref } from 'vue'
import { usePage } from '@/utils/screen/page'
import { hasOverlay } from '@/utils/screen/pageStack'

/**
 * For pictures that turn by themselves: each loads after the one before it, and is on view for its time once it is there.
 * Nothing turns that nobody sees.
 */
export function usePictureAutoplay(shown: Ref<number>) {
  const { isVisible: isVisible } = usePage()
  const there = reactive(new Set<number>())
  const isThere = computed(() => there.has(shown.value))
  const due = reactive(new Set<number>())
  watch([shown, isThere], ([index, isThere]) => void due.add(index).add(isThere ? index + 1 : index), { immediate: true, flush: 'sync' })
  return {
    /** For the load event of what stands around a picture. */
    markLoaded: (index: number) => void there.add(index),
    canLoad: (index: number) => due.has(index),
    canAdvance: computed(() => isVisible.value && !hasOverlay.value && isThere.value),
  }
}
