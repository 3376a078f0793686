import { computed, reactive, watch, type Ref } from 'vue'
import { usePage } from '@/utils/screen/page'
import { isOverlaid } from '@/utils/screen/pageStack'

/**
 * For pictures that turn by themselves: each loads after the one before it, and is on view for its time once it is there.
 * Nothing turns that nobody sees.
 */
export function usePictureTurn(shown: Ref<number>) {
  const { isOnView } = usePage()
  const there = reactive(new Set<number>())
  /** What the user has turned to stays. */
  const seen = reactive(new Set<number>())
  watch(shown, index => void seen.add(index), { immediate: true, flush: 'sync' })
  return {
    /** Bound to a box around them: the pictures themselves do not tell it. */
    arrived: (index: number) => void there.add(index),
    isDue: (index: number) => seen.has(index) || there.has(index) || there.has(index - 1),
    mayTurn: computed(() => isOnView.value && !isOverlaid.value && there.has(shown.value)),
  }
}
