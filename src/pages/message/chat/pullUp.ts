import { ref } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { isAborted } from '@/utils/server/errors'

const FAR = 48
const PAUSE = 1000

/** Fetches new items when the user pulls or scrolls past the end of the list. */
export function usePullUp(isAtEnd: () => boolean, ask: () => Promise<unknown>) {
  /** Height of the space opened by pulling, in pixels. */
  const room = ref(0)
  const asking = ref(false)
  let start: number | undefined
  let last = -PAUSE

  async function pulled() {
    if (asking.value || performance.now() - last < PAUSE) return
    asking.value = true
    await ask().catch(failure => isAborted(failure) || showError(failure))
    asking.value = false
    last = performance.now()
  }

  const listeners = {
    touchstart: ({ touches }: TouchEvent) => void (start = isAtEnd() ? touches[0]?.clientY : undefined),
    touchmove({ touches }: TouchEvent) {
      if (start !== undefined) room.value = Math.max(0, Math.min(FAR, (start - (touches[0]?.clientY ?? start)) / 2))
    },
    touchend() {
      if (room.value === FAR) void pulled()
      room.value = 0
    },
    touchcancel: () => void (room.value = 0),
    wheel: ({ deltaY }: WheelEvent) => void (deltaY > 0 && isAtEnd() && pulled()),
  }
  return { room, asking, listeners }
}
