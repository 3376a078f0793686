/**
 * Returns which part could not be displayed because of an error: code that did not load, or a component whose setup or
 * rendering failed. Returns undefined for errors elsewhere, such as in event handlers. `errorInfo` is the last argument
 * of Vue's error handler: a text in development, a URL that ends with the error's number in production.
 */
export function getFailedPart(errorInfo: string) {
  if (/(setup function|render function|component update|#runtime-(0|1|15))$/.test(errorInfo)) return 'component'
  return /(async component loader|#runtime-13)$/.test(errorInfo) ? 'code' : undefined
}
