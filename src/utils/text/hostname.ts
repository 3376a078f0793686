/** The longest text that fits into a title bar. */
const MAX_HOSTNAME_LENGTH = 40

/**
 * Returns the hostname of a URL, or an empty text if it has none. Long names are cut at the beginning, because the end
 * shows who owns the site.
 */
export function getShortHostname(address: string) {
  try {
    const { hostname } = new URL(address)
    return hostname.length > MAX_HOSTNAME_LENGTH ? `\u200e…${hostname.slice(-MAX_HOSTNAME_LENGTH)}` : hostname
  } catch {
    return ''
  }
}
