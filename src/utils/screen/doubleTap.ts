import { ref, watch, type Ref } from 'vue'

/** Maximum time between the taps of a double tap. */
const DOUBLE_TAP_MS = 400

/**
 * Calls `then` the given time after the next frame, but not before the user has stopped tapping. Returns a function
 * that cancels it.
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
 * True for a moment after a dialog has opened. It should ignore touches meanwhile, because the second tap of a double
 * tap could hit its buttons or close it.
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
