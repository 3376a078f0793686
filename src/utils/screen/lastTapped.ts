const MAX_LABEL_LENGTH = 30

let name = ''
let control: HTMLElement | undefined
document.addEventListener(
  'click',
  ({ target }) => {
    const tapped = target as Element
    const thing = tapped.closest('button, a')
    const words = (thing?.textContent || thing?.getAttribute('aria-label') || '').trim()
    name = words.length > MAX_LABEL_LENGTH ? '' : words
    // Vant's rows and ticks are no buttons, but can have the focus
    control = tapped.closest<HTMLElement>('button, a, [tabindex="0"]') ?? undefined
  },
  true,
)

/** What the user tapped last, by its words; empty where it has none, or whole sentences. */
export const getLastTappedLabel = () => name
/** The button, link or row that was tapped last. Never a text field: giving it the focus would open the keyboard. iPhones do not focus what is tapped. */
export const getLastTappedControl = () => control
/** What a sheet was opened with counts again once the sheet has closed. */
export const setLastTappedControl = (before?: HTMLElement) => void (control = before)
