import { getSystemInfo } from './system'

/** What a keyboard comes up for. */
const isTypedInto = (element: Element | null): element is HTMLElement => element instanceof HTMLElement && element.matches('input, textarea, [contenteditable]')

/** On phones the keyboard makes the page lower: what is typed into stays on view. */
export async function makeRoomForKeyboard() {
  let height = innerHeight
  addEventListener('resize', () => {
    const isLower = innerHeight < height
    height = innerHeight
    const field = document.activeElement
    if (isLower && isTypedInto(field)) field.scrollIntoView({ block: 'nearest' })
  })
  if (getSystemInfo().platform !== 'ios') return
  // the plugin hides the bar above the keyboard; without it nothing puts an iPhone's keyboard for numbers away
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: true })
}
