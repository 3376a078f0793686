/** As much as a title bar shows in whole. */
const MAX_HOSTNAME_LENGTH = 40

/** The site that an address belongs to, empty where it names none. Of a long one the end stays: only that tells whose it is. */
export function getShortHostname(address: string) {
  try {
    const { hostname } = new URL(address)
    return hostname.length > MAX_HOSTNAME_LENGTH ? `\u200e…${hostname.slice(-MAX_HOSTNAME_LENGTH)}` : hostname
  } catch {
    return ''
  }
}
