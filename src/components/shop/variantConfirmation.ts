import type { Ref } from 'vue'

/** Milliseconds within which a second tap is ignored as part of a double tap. */
const DOUBLE_TAP_MS = 400

/**
 * For buttons that buy the variant selected in a `VariantSheet`. The returned function opens the sheet on the first
 * tap, and returns true on the next one, when the user has seen the selection.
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
