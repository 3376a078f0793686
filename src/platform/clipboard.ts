import { isNativeApp } from './system'

/** Copies a text to the clipboard. Rejects if the phone or the browser denies access. */
export async function copyText(text: string) {
  if (!isNativeApp) return navigator.clipboard.writeText(text)
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: text })
}
