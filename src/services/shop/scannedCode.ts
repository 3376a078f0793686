/** "id=7&spread=3" as a record. */
export const getUrlParams = (text: string): Record<string, string> => Object.fromEntries(new URLSearchParams(text))

/** The item and the referrer that a scanned code names. */
export const formatMpQrCodeData = ({ id, spread, pid }: Record<string, string>) => ({ id, spread: spread ?? pid })
