import { useTimers } from './page'

const LONG_PRESS_MS = 500
/** A finger that moves further scrolls. */
const MAX_MOVEMENT_PX = 10

/** Listeners for what answers to a finger held on it, or to the second button of a mouse. */
export function useLongPress(pressed: () => void) {
  const { after } = useTimers()
  let cancel = () => {}
  let start = { x: 0, y: 0 }
  return {
    pointerdown({ clientX: x, clientY: y }: PointerEvent) {
      cancel()
      start = { x, y }
      cancel = after(LONG_PRESS_MS, pressed)
    },
    pointermove: ({ clientX, clientY }: PointerEvent) => void (Math.hypot(clientX - start.x, clientY - start.y) > MAX_MOVEMENT_PX && cancel()),
    pointerup: () => cancel(),
    pointercancel: () => cancel(),
    contextmenu(event: Event) {
      event.preventDefault()
      cancel()
      pressed()
    },
  }
}
