import { onMounted, ref } from 'vue'

/** A dialog that leaves the view before it answers. */
export function useDialogAnswer<T>(emit: (event: 'answer', value: T) => void, whenClosed: NoInfer<T>) {
  const show = ref(false)
  // not from the beginning: then it would neither slide in nor, for pictures, know where to start
  onMounted(() => (show.value = true))
  let value: T = whenClosed
  return {
    show,
    answer(chosen: T) {
      value = chosen
      show.value = false
    },
    /** To be called when the dialog has left. */
    emitAnswer: () => emit('answer', value),
  }
}
