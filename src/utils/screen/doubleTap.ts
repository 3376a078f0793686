import { ref, watch, type Ref } from 'vue'

/** Milliseconds in which the second tap of two comes. */
const DOUBLE_TAP_MS = 400

/**
 * Calls back so long after what has just come to view was drawn, and not before the user has stopped tapping: an impatient
 * thumb, or a slow phone, brings more than the second tap of two.
 */
export function runAfterLastTap(ms: number, then: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const wait = (pause: number) => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      stop()
      then()
    }, pause)
  }
  const tapped = () => wait(DOUBLE_TAP_MS)
  const frame = requestAnimationFrame(() => wait(ms))
  document.addEventListener('pointerdown', tapped, true)
  function stop() {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    document.removeEventListener('pointerdown', tapped, true)
  }
  return stop
}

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
      if (now) onCleanup(runAfterLastTap(DOUBLE_TAP_MS, () => (isNew.value = false)))
    },
    { immediate: true, flush: 'sync' },
  )
  return isNew
}
