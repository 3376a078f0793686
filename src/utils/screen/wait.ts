import { watch } from 'vue'

/**
 * Resolves after a delay. For code outside components: components use `useTimers`, which stops when they are unmounted.
 */
export const wait = (ms: number) => new Promise<void>(resolve => setTimeout(resolve, ms))

/** Resolves when the browser is idle, after one second at the latest. */
export const waitForIdle = () =>
  new Promise<void>(resolve => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 1000 })
    else setTimeout(resolve, 200)
  })

/** Resolves when a condition on reactive state is true, which may be immediately. */
export const waitUntil = (condition: () => boolean) =>
  new Promise<void>(resolve => {
    if (condition()) return resolve()
    const stop = watch(condition, now => {
      if (!now) return
      stop()
      resolve()
    })
  })
