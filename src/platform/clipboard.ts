import { isPhone } from './system'

/** Fails where the phone or the browser refuses. */
export async function copyText(text: string) {
  if (!isPhone) return navigator.clipboard.writeText(text)
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: text })
}
