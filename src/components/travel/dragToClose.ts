import { ref } from 'vue'
import { getSystemInfo } from '@/platform/system'

/**
 * Lets the user close a sheet by dragging it down. Returns the `listeners` for the sheet, and the `offset` by which to
 * move it.
 */
export function useDragToClose(close: () => void) {
  const CLOSE_DISTANCE_PX = getSystemInfo().platform === 'ios' ? 80 : 100
  /** Pixels by which the sheet has been dragged down. */
  const offset = ref(0)
  const isDragged = ref(false)
  let start = 0

  function handleTouchEnd() {
    isDragged.value = false
    if (offset.value >= CLOSE_DISTANCE_PX) close()
    else offset.value = 0
  }

  const listeners = {
    touchstart({ touches }: TouchEvent) {
      isDragged.value = true
      start = touches[0]!.clientY
    },
    touchmove: ({ touches }: TouchEvent) => void (offset.value = Math.max(0, touches[0]!.clientY - start)),
    touchend: handleTouchEnd,
    touchcancel: handleTouchEnd,
  }
  return { offset, isDragged, listeners }
}
