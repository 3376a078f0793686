import { useTemplateRef, watch } from 'vue'

const OPTION = '[role="button"]'

/**
 * Makes the wheels of a Vant picker, which has the `ref` "picker", usable by keys and screen readers: each wheel has a name,
 * Tab reaches its chosen option alone, and arrow keys choose a neighbour.
 */
export function usePickerAccessibility(nameOf: (index: number) => string | undefined) {
  const picker = useTemplateRef<{ $el: HTMLElement }>('picker')

  /** From outside, for Vant has no properties for it. */
  function describe(root: HTMLElement) {
    root.querySelectorAll('.van-picker-column').forEach((wheel, index) => {
      wheel.role = 'group'
      wheel.ariaLabel = nameOf(index) ?? ''
      wheel.firstElementChild!.role = 'none'
      for (const option of wheel.querySelectorAll<HTMLElement>(OPTION)) {
        const isChosen = option.matches('.van-picker-column__item--selected')
        option.ariaPressed = String(isChosen)
        option.tabIndex = isChosen ? 0 : -1
      }
    })
  }

  function turn(event: KeyboardEvent) {
    const option = (event.target as Element).closest(OPTION)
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
    // another month has other days, and a finger may turn the wheels as well
    const changes = new MutationObserver(() => describe(root))
    changes.observe(root, { subtree: true, childList: true, attributeFilter: ['class'] })
    root.addEventListener('keydown', turn)
    onCleanup(() => changes.disconnect())
  })
}
