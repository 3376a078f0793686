import { computed, ref, useId, watch, type Ref } from 'vue'
import { popups, settleFocus } from '@/utils/screen/focus'
import { useBackCloses } from '@/utils/screen/page'
import { lastControl, restoreControl } from '@/utils/screen/tapped'

/** A little longer than Vant's transition. */
const OPENING_MS = 350

/**
 * For every `van-popup`: going back closes it, the focus moves into it and afterwards back to what was tapped, and what lies
 * beneath cannot be reached. Returns whether it shows, and the attributes for the popup.
 */
export function usePopup(show: Ref<boolean>, inPlace = false) {
  const isShown = useBackCloses(show)
  const id = useId()
  const hasOpened = ref(false)

  watch(
    isShown,
    (now, _, onCleanup) => {
      if (!now) return
      const opener = lastControl()
      popups.push({ id, inPlace, hasOpened })
      const opening = setTimeout(() => (hasOpened.value = true), OPENING_MS)
      settleFocus()
      onCleanup(() => {
        clearTimeout(opening)
        hasOpened.value = false
        popups.splice(
          popups.findIndex(popup => popup.id === id),
          1,
        )
        restoreControl(opener)
        settleFocus(opener)
      })
    },
    { immediate: true, flush: 'sync' },
  )
  watch(
    hasOpened,
    (now, _, onCleanup) => {
      const page = inPlace && now && document.getElementById(id)?.closest('[data-page]')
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
    inert: popups.some(one => one.id === id) && popups.at(-1)!.id !== id && popups.at(-1)!.hasOpened.value,
    // a tap beside it closes it, but those who hear the screen have a button with a name for that
    overlayProps: { role: undefined, tabindex: undefined } as object,
  }))
  return { isShown, popup }
}
