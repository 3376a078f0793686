import { useTimers } from './page'

const LONG_PRESS_MS = 500
/** A longer movement is a scroll, not a long press. */
const MAX_MOVEMENT_PX = 10

/** Returns event listeners that call `onLongPress` on a long press or a right click. */
export function useLongPress(onLongPress: () => void) {
  const { after } = useTimers()
  let cancel = () => {}
  /**
   * Whether the current press has been handled. If the phone's own delay is longer than `LONG_PRESS_MS`, `contextmenu`
   * follows afterwards.
   */
  let isHandled = false
  let start = { x: 0, y: 0 }
  return {
    pointerdown({ clientX: x, clientY: y }: PointerEvent) {
      cancel()
      start = { x, y }
      isHandled = false
      cancel = after(LONG_PRESS_MS, () => {
        isHandled = true
        onLongPress()
      })
    },
    pointermove: ({ clientX, clientY }: PointerEvent) =>
      void (Math.hypot(clientX - start.x, clientY - start.y) > MAX_MOVEMENT_PX && cancel()),
    pointerup() {
      cancel()
      isHandled = false
    },
    pointercancel: () => cancel(),
    contextmenu(event: Event) {
      event.preventDefault()
      cancel()
      if (!isHandled) onLongPress()
    },
  }
}
