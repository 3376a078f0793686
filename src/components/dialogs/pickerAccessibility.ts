import { useTemplateRef, watch } from 'vue'

const OPTION_SELECTOR = '[role="button"]'

/**
 * Makes a Vant picker with the `ref` "picker" usable by keyboard and screen readers: each column has a label, Tab
 * focuses only its selected option, and the arrow keys change the selection.
 */
export function usePickerAccessibility(getColumnName: (index: number) => string | undefined) {
  const picker = useTemplateRef<{ $el: HTMLElement }>('picker')

  /** Sets the attributes on the elements, because Vant has no props for them. */
  function setAttributes(root: HTMLElement) {
    root.querySelectorAll('.van-picker-column').forEach((column, index) => {
      column.role = 'group'
      column.ariaLabel = getColumnName(index) ?? ''
      column.firstElementChild!.role = 'none'
      for (const option of column.querySelectorAll<HTMLElement>(OPTION_SELECTOR)) {
        const isSelected = option.matches('.van-picker-column__item--selected')
        option.ariaPressed = String(isSelected)
        option.tabIndex = isSelected ? 0 : -1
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

  watch(picker, (instance, _, onCleanup) => {
    if (!instance) return
    const root = instance.$el
    setAttributes(root)
    // Vant replaces the options when another month is selected, and moves the class of the selected one
    const changes = new MutationObserver(() => setAttributes(root))
    changes.observe(root, { subtree: true, childList: true, attributeFilter: ['class'] })
    root.addEventListener('keydown', handleKeydown)
    onCleanup(() => changes.disconnect())
  })
}
