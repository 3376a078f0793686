import { ref } from 'vue'

/** A dialog that leaves the view before it answers. */
export function useAnswer<T>(emit: (event: 'answer', value: T) => void, whenClosed: NoInfer<T>) {
  const show = ref(true)
  let value: T = whenClosed
  return {
    show,
    answer(chosen: T) {
      value = chosen
      show.value = false
    },
    /** To be called when the dialog has left. */
    left: () => emit('answer', value),
  }
}
