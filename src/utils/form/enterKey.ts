/** The keyboard's own button: "next" goes to the next field, "done" puts the keyboard away. For the keydown of "Enter" in a form. */
export function handleEnterKey(event: KeyboardEvent) {
  const field = event.target
  if (!(field instanceof HTMLInputElement) || event.isComposing) return
  const fields = [...(event.currentTarget as HTMLElement).querySelectorAll('input')]
  if (field.enterKeyHint === 'next') fields[fields.indexOf(field) + 1]?.focus()
  else field.blur()
}
