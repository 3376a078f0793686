import { isPhone } from './system'

/** Rejects if the phone or the browser denies access. */
export async function copyText(text: string) {
  if (!isPhone) return navigator.clipboard.writeText(text)
  const { Clipboard } = await import('@capacitor/clipboard')
  await Clipboard.write({ string: text })
}
