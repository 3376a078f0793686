import { watch } from 'vue'

/** For what belongs to no screen; a screen's own delays end with it: see `useTimers`. */
export const wait = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** When the screen has drawn what it has, and waits for more itself. */
export const waitForIdle = () =>
  new Promise<void>(resolve => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 1000 })
    else setTimeout(resolve, 200)
  })

/** Settles when this is the case, which may be now. */
export const waitUntil = (condition: () => boolean) =>
  new Promise<void>(resolve => {
    if (condition()) return resolve()
    const stop = watch(condition, now => {
      if (!now) return
      stop()
      resolve()
    })
  })
