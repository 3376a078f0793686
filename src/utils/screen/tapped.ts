const LONG = 30

let name = ''
document.addEventListener(
  'click',
  ({ target }) => {
    const thing = (target as Element).closest('button, a')
    const words = (thing?.textContent || thing?.getAttribute('aria-label') || '').trim()
    name = words.length > LONG ? '' : words
  },
  true,
)

/** What the user tapped last, by its words; empty where it has none, or whole sentences. */
export const lastTapped = () => name
