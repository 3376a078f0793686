import { computed, ref, useId, watch, type Ref } from 'vue'
import { popups, focusNewContent } from '@/utils/screen/focus'
import { useCloseOnBack } from '@/utils/screen/page'
import { getLastTappedControl, setLastTappedControl } from '@/utils/screen/lastTapped'

/** Milliseconds until a popup has opened: slightly longer than Vant's transition. */
const OPENING_DURATION_MS = 350

/**
 * The behaviour that all popups share: the back button closes them, the focus moves into them and afterwards back to
 * the control that opened them, and the content below is inert; with `isNonModal`, the page's footer stays usable.
 * Returns whether the popup is shown, and attributes for its `van-popup`.
 */
export function usePopup(show: Ref<boolean>, isNonModal = false) {
  const isShown = useCloseOnBack(show)
  const id = useId()
  const hasOpened = ref(false)

  watch(
    isShown,
    (isNowShown, _, onCleanup) => {
      if (!isNowShown) return
      const opener = getLastTappedControl()
      popups.push({ id, isNonModal, hasOpened })
      const openingTimer = setTimeout(() => (hasOpened.value = true), OPENING_DURATION_MS)
      focusNewContent()
      onCleanup(() => {
        clearTimeout(openingTimer)
        hasOpened.value = false
        popups.splice(
          popups.findIndex(popup => popup.id === id),
          1,
        )
        // a button outside of a non-modal popup has closed it, and keeps the focus
        const control = getLastTappedControl()
        const nextControl = isNonModal && control && !document.getElementById(id)?.contains(control) ? control : opener
        setLastTappedControl(nextControl)
        focusNewContent(nextControl)
      })
    },
    { immediate: true, flush: 'sync' },
  )
  watch(
    hasOpened,
    (isOpen, _, onCleanup) => {
      // a popup inside a page is non-modal: it covers the header and the content of its page, but not the footer
      const page = isNonModal && isOpen && document.getElementById(id)?.closest('[data-page]')
      if (!page) return
      const coveredParts = [...page.querySelectorAll<HTMLElement>(':scope > header, :scope > main')]
      coveredParts.forEach(part => (part.inert = true))
      onCleanup(() => coveredParts.forEach(part => (part.inert = false)))
    },
    { flush: 'post' },
  )

  const popup = computed(() => ({
    id,
    tabindex: -1,
    inert: popups.some(other => other.id === id) && popups.at(-1)!.id !== id && popups.at(-1)!.hasOpened.value,
    // hides the overlay from screen readers: others tap it to close the popup, but screen reader users have the close
    // button
    overlayProps: { role: undefined, tabindex: undefined } as object,
  }))
  return { isShown, popup }
}
