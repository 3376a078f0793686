import { getSystemInfo } from './system'

const isTextField = (element: Element | null): element is HTMLElement =>
  element instanceof HTMLElement && element.matches('input, textarea, [contenteditable]')

/** Keeps the focused field visible when the keyboard reduces the height of the page. */
export async function keepFocusedFieldVisible() {
  let previousHeight = innerHeight
  addEventListener('resize', () => {
    const hasShrunk = innerHeight < previousHeight
    previousHeight = innerHeight
    const field = document.activeElement
    if (hasShrunk && isTextField(field)) field.scrollIntoView({ block: 'nearest' })
  })
  if (getSystemInfo().platform !== 'ios') return
  // the plugin hides the bar above the keyboard, but the numeric keyboard of iPhones can only be closed with it
  const { Keyboard } = await import('@capacitor/keyboard')
  await Keyboard.setAccessoryBarVisible({ isVisible: true })
}
