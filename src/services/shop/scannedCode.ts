/** Parses a query string such as "id=7&spread=3". */
export const getUrlParams = (text: string): Record<string, string> => Object.fromEntries(new URLSearchParams(text))

/**
 * Reads the parameters of a scanned QR code: the id of the product, and of the user who has shared it (`spread`, or
 * `pid` in older codes).
 */
export const formatMpQrCodeData = ({ id, spread, pid }: Record<string, string>) => ({ id, spread: spread ?? pid })
