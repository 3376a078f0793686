import { ref } from 'vue'
import { showError } from '@/utils/screen/dialogs'
import { isAborted } from '@/utils/server/errors'

const MAX_PULL_PX = 48
const MIN_REFETCH_INTERVAL_MS = 1000

/**
 * Calls `refetch` when the user pulls up or scrolls past the end of a list. `listeners` are for the list's element,
 * `pullDistance` and `isRefetching` for the loading indicator below it.
 */
export function usePullUpToRefresh(isAtEnd: () => boolean, refetch: () => Promise<unknown>) {
  /** How far the user is pulling, in pixels. */
  const pullDistance = ref(0)
  const isRefetching = ref(false)
  /** Vertical position where the touch began; undefined if the list was not at its end. */
  let touchStartY: number | undefined
  let lastRefetchTime = -MIN_REFETCH_INTERVAL_MS

  async function refetchOnPull() {
    if (isRefetching.value || performance.now() - lastRefetchTime < MIN_REFETCH_INTERVAL_MS) return
    isRefetching.value = true
    await refetch().catch(error => isAborted(error) || showError(error))
    isRefetching.value = false
    lastRefetchTime = performance.now()
  }

  const listeners = {
    touchstart: ({ touches }: TouchEvent) => void (touchStartY = isAtEnd() ? touches[0]?.clientY : undefined),
    touchmove({ touches }: TouchEvent) {
      if (touchStartY !== undefined)
        pullDistance.value = Math.max(
          0,
          Math.min(MAX_PULL_PX, (touchStartY - (touches[0]?.clientY ?? touchStartY)) / 2),
        )
    },
    touchend() {
      if (pullDistance.value === MAX_PULL_PX) void refetchOnPull()
      pullDistance.value = 0
    },
    touchcancel: () => void (pullDistance.value = 0),
    wheel: ({ deltaY }: WheelEvent) => void (deltaY > 0 && isAtEnd() && refetchOnPull()),
  }
  return { pullDistance, isRefetching, listeners }
}
