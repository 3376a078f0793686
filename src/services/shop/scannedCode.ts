/** Parses a query string such as "id=7&spread=3". */
export const getUrlParams = (text: string): Record<string, string> => Object.fromEntries(new URLSearchParams(text))

/** Returns what a scanned QR code contains: the id of the product, and of the user who has shared it (`spread`). */
export const formatMpQrCodeData = ({ id, spread, pid }: Record<string, string>) => ({ id, spread: spread ?? pid })
