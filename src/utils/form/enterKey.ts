/**
 * Handles `keydown.enter` in a form: moves to the next field if the key is labelled "next", or else closes the
 * keyboard.
 */
export function handleEnterKey(event: KeyboardEvent) {
  const field = event.target
  if (!(field instanceof HTMLInputElement) || event.isComposing) return
  const fields = [...(event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>('input, textarea')]
  if (field.enterKeyHint === 'next') {
    // the key would also begin a new line in the next field
    event.preventDefault()
    fields[fields.indexOf(field) + 1]?.focus()
  } else field.blur()
}
