import type { Ref } from 'vue'

/** Milliseconds for which another tap counts as part of a double tap and is ignored. */
const DOUBLE_TAP_MS = 400

/**
 * Makes sure that users see the selected variant before they buy it. Returns a function for the "Buy" button: on the
 * first tap it opens the `VariantSheet` and returns false; on the next tap, with the sheet open, it returns true.
 */
export function useVariantConfirmation(show: Ref<boolean>) {
  let openedAt = -DOUBLE_TAP_MS
  return () => {
    const now = performance.now()
    if (show.value) return now - openedAt > DOUBLE_TAP_MS
    openedAt = now
    show.value = true
    return false
  }
}
