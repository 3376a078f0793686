/** Parses a query string such as "id=7&spread=3". */
export const getUrlParams = (text: string): Record<string, string> => Object.fromEntries(new URLSearchParams(text))

/** Returns the ids of the item and the referrer from a scanned code. */
export const formatMpQrCodeData = ({ id, spread, pid }: Record<string, string>) => ({ id, spread: spread ?? pid })
