/** As much as a title bar shows in whole. */
const LONG = 40

/** The site that an address belongs to, empty where it names none. Of a long one the end stays: only that tells whose it is. */
export function siteOf(address: string) {
  try {
    const { hostname } = new URL(address)
    return hostname.length > LONG ? `\u200e…${hostname.slice(-LONG)}` : hostname
  } catch {
    return ''
  }
}
