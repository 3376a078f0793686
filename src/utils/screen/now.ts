import { computed, ref, watch } from 'vue'
import { getServerTime } from '../server/clock'
import { usePage } from './page'

const SECOND = 1000
const MINUTE = 60
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR

/** Changes with each second, for as long as somebody looks. */
const second = ref(0)
let viewers = 0
let timer: ReturnType<typeof setTimeout> | undefined

function tick() {
  timer = setTimeout(
    () => {
      second.value++
      tick()
    },
    SECOND - (getServerTime() % SECOND),
  )
}

/**
 * The server's time in milliseconds, second by second. One clock serves all screens; for a covered one it stands still.
 * What reacts to the end of a sale compares with it in a `computed`, and is drawn again at that moment alone.
 */
export function useNow() {
  const { isVisible: isVisible } = usePage()
  watch(
    isVisible,
    (isShown, _, onCleanup) => {
      if (!isShown) return
      if (!viewers++) tick()
      onCleanup(() => --viewers || clearTimeout(timer))
    },
    { immediate: true, flush: 'sync' },
  )
  return computed<number>(last => {
    if (!isVisible.value && last !== undefined) return last
    void second.value
    return Math.floor(getServerTime() / SECOND) * SECOND
  })
}

/** What is left until a moment, for people: whole days apart where they are asked for, else as hours of the clock. */
export function getTimeLeft(end: number, now: number, withDays = false) {
  const left = Math.max(0, Math.ceil((end - now) / SECOND))
  const days = withDays ? Math.floor(left / DAY) : 0
  const parts = [Math.floor((left - days * DAY) / HOUR), Math.floor((left % HOUR) / MINUTE), left % MINUTE]
  return { days, clock: parts.map(part => String(part).padStart(2, '0')) }
}
