import { ref } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { isAborted } from '@/utils/server/errors'

const MAX_PULL_PX = 48
const MIN_INTERVAL_MS = 1000

/** Fetches new items when the user pulls or scrolls past the end of the list. */
export function usePullUp(isAtEnd: () => boolean, refetch: () => Promise<unknown>) {
  /** Height of the space opened by pulling, in pixels. */
  const room = ref(0)
  const asking = ref(false)
  let start: number | undefined
  let lastRequestTime = -MIN_INTERVAL_MS

  async function refetchOnPull() {
    if (asking.value || performance.now() - lastRequestTime < MIN_INTERVAL_MS) return
    asking.value = true
    await refetch().catch(error => isAborted(error) || showError(error))
    asking.value = false
    lastRequestTime = performance.now()
  }

  const listeners = {
    touchstart: ({ touches }: TouchEvent) => void (start = isAtEnd() ? touches[0]?.clientY : undefined),
    touchmove({ touches }: TouchEvent) {
      if (start !== undefined) room.value = Math.max(0, Math.min(MAX_PULL_PX, (start - (touches[0]?.clientY ?? start)) / 2))
    },
    touchend() {
      if (room.value === MAX_PULL_PX) void refetchOnPull()
      room.value = 0
    },
    touchcancel: () => void (room.value = 0),
    wheel: ({ deltaY }: WheelEvent) => void (deltaY > 0 && isAtEnd() && refetchOnPull()),
  }
  return { room, asking, listeners }
}
