import { onMounted, ref } from 'vue'

/** Manages a dialog that emits its answer after its closing transition. */
export function useDialogAnswer<T>(emit: (event: 'answer', value: T) => void, whenClosed: NoInfer<T>) {
  const show = ref(false)
  // shown only after mounting: otherwise there is no opening transition, and the image preview ignores its start position
  onMounted(() => (show.value = true))
  let value: T = whenClosed
  return {
    show,
    answer(chosen: T) {
      value = chosen
      show.value = false
    },
    /** Call this after the closing transition. */
    emitAnswer: () => emit('answer', value),
  }
}
