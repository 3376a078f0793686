/**
 * Handles `keydown.enter` in a form: moves to the next field if the key is labelled "next" and there is one, or else
 * closes the keyboard. A `<form>` is submitted instead, by the browser. In a text area, the key begins a new line
 * unless it has a label.
 */
export function handleEnterKey(event: KeyboardEvent) {
  const field = event.target
  const hasAction =
    field instanceof HTMLInputElement || (field instanceof HTMLTextAreaElement && field.enterKeyHint !== '')
  // 229: Enter only confirms a word, as in Chinese. `isComposing` would also be true for "Next" on Android.
  if (!hasAction || event.keyCode === 229) return
  // only `TextField`s: the calling code in front of a phone number is usually filled in already
  const fields = [
    ...(event.currentTarget as HTMLElement).querySelectorAll<HTMLElement>('.input > :is(input, textarea)'),
  ]
  const nextField = field.enterKeyHint === 'next' && fields[fields.indexOf(field) + 1]
  if (nextField) {
    // the key would also begin a new line in the next field
    event.preventDefault()
    nextField.focus()
  } else if (!field.form) field.blur()
}
