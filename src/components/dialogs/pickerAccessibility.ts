import { useTemplateRef, watch } from 'vue'

const OPTION_SELECTOR = '[role="button"]'

/**
 * Makes a Vant picker with the `ref` "picker" usable by keyboard and screen readers: each column has a label, Tab focuses
 * only its selected option, and the arrow keys change the selection.
 */
export function usePickerAccessibility(getName: (index: number) => string | undefined) {
  const picker = useTemplateRef<{ $el: HTMLElement }>('picker')

  /** Sets the attributes on the elements, because Vant has no props for them. */
  function describe(root: HTMLElement) {
    root.querySelectorAll('.van-picker-column').forEach((wheel, index) => {
      wheel.role = 'group'
      wheel.ariaLabel = getName(index) ?? ''
      wheel.firstElementChild!.role = 'none'
      for (const option of wheel.querySelectorAll<HTMLElement>(OPTION_SELECTOR)) {
        const isChosen = option.matches('.van-picker-column__item--selected')
        option.ariaPressed = String(isChosen)
        option.tabIndex = isChosen ? 0 : -1
      }
    })
  }

  function handleKeydown(event: KeyboardEvent) {
    const option = (event.target as Element).closest(OPTION_SELECTOR)
    const next = { ArrowUp: option?.previousElementSibling, ArrowDown: option?.nextElementSibling }[event.key]
    if (!(next instanceof HTMLElement)) return
    event.preventDefault()
    next.click()
    next.focus({ preventScroll: true })
  }

  watch(picker, (now, _, onCleanup) => {
    if (!now) return
    const root = now.$el
    describe(root)
    // options change with the month, and the selection by touch
    const changes = new MutationObserver(() => describe(root))
    changes.observe(root, { subtree: true, childList: true, attributeFilter: ['class'] })
    root.addEventListener('keydown', handleKeydown)
    onCleanup(() => changes.disconnect())
  })
}
