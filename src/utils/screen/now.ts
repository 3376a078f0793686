import { computed, ref, watch } from 'vue'
import { getServerTime } from '../server/clock'
import { usePage } from './page'

const SECOND_MS = 1000
const MINUTE_SECONDS = 60
const HOUR_SECONDS = 60 * MINUTE_SECONDS
const DAY_SECONDS = 24 * HOUR_SECONDS

/** Incremented every second while a visible page uses `useNow`. */
const tickCount = ref(0)
let clockUserCount = 0
let timer: ReturnType<typeof setTimeout> | undefined

function tick() {
  timer = setTimeout(
    () => {
      tickCount.value++
      tick()
    },
    SECOND_MS - (getServerTime() % SECOND_MS),
  )
}

/**
 * Returns the server's time in milliseconds, updated every second while the page is visible. To react to a moment such
 * as the end of a sale, compare with it in a `computed`: the component then renders again only when the result changes.
 */
export function useNow() {
  const { isVisible } = usePage()
  watch(
    isVisible,
    (isShown, _, onCleanup) => {
      if (!isShown) return
      if (!clockUserCount++) tick()
      onCleanup(() => --clockUserCount || clearTimeout(timer))
    },
    { immediate: true, flush: 'sync' },
  )
  return computed<number>(previousTime => {
    if (!isVisible.value && previousTime !== undefined) return previousTime
    void tickCount.value
    return Math.floor(getServerTime() / SECOND_MS) * SECOND_MS
  })
}

/** Returns the remaining time as hours, minutes and seconds, with the days separate if `withDays` is set. */
export function getTimeLeft(end: number, now: number, withDays = false) {
  const secondsLeft = Math.max(0, Math.ceil((end - now) / SECOND_MS))
  const days = withDays ? Math.floor(secondsLeft / DAY_SECONDS) : 0
  const parts = [
    Math.floor((secondsLeft - days * DAY_SECONDS) / HOUR_SECONDS),
    Math.floor((secondsLeft % HOUR_SECONDS) / MINUTE_SECONDS),
    secondsLeft % MINUTE_SECONDS,
  ]
  return { days, clock: parts.map(part => String(part).padStart(2, '0')) }
}
