const MAX_LABEL_LENGTH = 30

let lastLabel = ''
let lastControl: HTMLElement | undefined
document.addEventListener(
  'click',
  ({ target }) => {
    const tapped = target as Element
    const button = tapped.closest('button, a')
    const label = (button?.textContent || button?.getAttribute('aria-label') || '').trim()
    lastLabel = label.length > MAX_LABEL_LENGTH ? '' : label
    // Vant's cells and checkboxes are not buttons, but can be focused
    lastControl = tapped.closest<HTMLElement>('button, a, [tabindex="0"]') ?? undefined
  },
  true,
)

/** Returns the label of the button or link that the last tap hit; empty if there was none, or if the label is long. */
export const getLastTappedLabel = () => lastLabel
/**
 * Returns the button, link or row that the last tap hit, to focus it later: iOS does not focus tapped elements. Never a
 * text field, because focusing it would open the keyboard.
 */
export const getLastTappedControl = () => lastControl
/** Called when a dialog or sheet has closed, to restore the control that was tapped last before it opened. */
export const setLastTappedControl = (control?: HTMLElement) => void (lastControl = control)
