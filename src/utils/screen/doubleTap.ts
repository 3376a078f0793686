import { ref, watch, type Ref } from 'vue'

/** Maximum time between the taps of a double tap. */
const DOUBLE_TAP_MS = 400

/**
 * Calls `callback` the given time after the next frame or, if the user taps meanwhile, `DOUBLE_TAP_MS` after the last
 * tap. Returns a function that cancels the call.
 */
export function runAfterLastTap(delayMs: number, callback: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined
  const restartTimer = (timeoutMs: number) => {
    clearTimeout(timer)
    timer = setTimeout(() => {
      stop()
      callback()
    }, timeoutMs)
  }
  const handleTap = () => restartTimer(DOUBLE_TAP_MS)
  const frame = requestAnimationFrame(() => restartTimer(delayMs))
  document.addEventListener('pointerdown', handleTap, true)
  function stop() {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    document.removeEventListener('pointerdown', handleTap, true)
  }
  return stop
}

/**
 * Returns a ref that is true for a moment after a dialog has opened. The dialog should ignore touches meanwhile,
 * because the second tap of a double tap could hit its buttons or close it.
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
