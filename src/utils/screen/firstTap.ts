import { ref, watch, type Ref } from 'vue'

/** Milliseconds in which the second tap of two comes. */
const DOUBLE_TAP = 400

/**
 * True while a dialog has only just opened: a double tap that opened it falls on its buttons, or beside it, and means
 * neither. Until then it is not to be touched.
 */
export function useJustOpened(isShown: Ref<boolean>) {
  const isNew = ref(false)
  watch(
    isShown,
    (now, _, onCleanup) => {
      isNew.value = now
      const timer = setTimeout(() => (isNew.value = false), DOUBLE_TAP)
      onCleanup(() => clearTimeout(timer))
    },
    { immediate: true, flush: 'sync' },
  )
  return isNew
}
