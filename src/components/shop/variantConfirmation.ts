import type { Ref } from 'vue'

/** Milliseconds within which two taps are one that was meant. */
const DOUBLE_TAP = 400

/**
 * For buttons that act on what a `VariantSheet` shows: the first tap opens it, the next one acts. The answer tells whether
 * the user has seen what they are about to buy.
 */
export function useVariantConfirmation(show: Ref<boolean>) {
  let openedAt = -DOUBLE_TAP
  return () => {
    const now = performance.now()
    if (show.value) return now - openedAt > DOUBLE_TAP
    openedAt = now
    show.value = true
    return false
  }
}
