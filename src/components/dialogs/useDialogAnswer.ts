import { onMounted, ref } from 'vue'

/**
 * The state of a dialog that closes when the user answers, and emits the answer after its closing transition. If it is
 * closed in another way, it emits `defaultAnswer`.
 */
export function useDialogAnswer<T>(emit: (event: 'answer', value: T) => void, defaultAnswer: NoInfer<T>) {
  const show = ref(false)
  // opened only after mounting: otherwise there is no opening transition, and the image preview ignores its start
  // position
  onMounted(() => (show.value = true))
  let currentAnswer: T = defaultAnswer
  return {
    show,
    answer(newAnswer: T) {
      currentAnswer = newAnswer
      show.value = false
    },
    /** Call this on the event `closed`, after the closing transition. */
    emitAnswer: () => emit('answer', currentAnswer),
  }
}
