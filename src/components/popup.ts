import { computed, ref, useId, watch, type Ref } from 'vue'
import { popups, focusNewContent } from '@/utils/screen/focus'
import { useCloseOnBack } from '@/utils/screen/page'
import { getLastTappedControl, setLastTappedControl } from '@/utils/screen/lastTapped'

/** Slightly longer than Vant's transition. */
const OPENING_MS = 350

/**
 * Adds shared behaviour to a `van-popup`: back navigation closes it, focus moves into it and returns to the opener, and
 * content below is inert. Returns whether it is shown, and the attributes for the popup.
 */
export function usePopup(show: Ref<boolean>, isNonModal = false) {
  const isShown = useCloseOnBack(show)
  const id = useId()
  const hasOpened = ref(false)

  watch(
    isShown,
    (now, _, onCleanup) => {
      if (!now) return
      const opener = getLastTappedControl()
      popups.push({ id, isNonModal, hasOpened })
      const opening = setTimeout(() => (hasOpened.value = true), OPENING_MS)
      focusNewContent()
      onCleanup(() => {
        clearTimeout(opening)
        hasOpened.value = false
        popups.splice(
          popups.findIndex(popup => popup.id === id),
          1,
        )
        setLastTappedControl(opener)
        focusNewContent(opener)
      })
    },
    { immediate: true, flush: 'sync' },
  )
  watch(
    hasOpened,
    (now, _, onCleanup) => {
      const page = isNonModal && now && document.getElementById(id)?.closest('[data-page]')
      if (!page) return
      const covered = [...page.querySelectorAll<HTMLElement>(':scope > header, :scope > main')]
      covered.forEach(part => (part.inert = true))
      onCleanup(() => covered.forEach(part => (part.inert = false)))
    },
    { flush: 'post' },
  )

  const popup = computed(() => ({
    id,
    tabindex: -1,
    inert: popups.some(other => other.id === id) && popups.at(-1)!.id !== id && popups.at(-1)!.hasOpened.value,
    // a tap on the overlay closes the popup, but screen readers use the labelled close button
    overlayProps: { role: undefined, tabindex: undefined } as object,
  }))
  return { isShown, popup }
}
