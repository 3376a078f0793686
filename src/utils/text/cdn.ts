import { config } from '@/config/app'

const baseUrl = config.TRAVEL_CDN
const host = baseUrl.replace(/^\w+:\/\//, '')

const removeQuery = (address: string) => address.replace(/[?#].*/s, '')

/** Whether a URL points to the object store itself. Such URLs are slow and expire. */
export const isObjectStoreUrl = (address: string) =>
  address.startsWith('http') &&
  !address.includes(host) &&
  (address.includes('.s3.') || Boolean(config.TRAVEL_STORE_CN && address.includes(config.TRAVEL_STORE_CN)))

function getObjectKey(address: string) {
  const uploadsIndex = address.indexOf('/dev/uploads/')
  if (uploadsIndex >= 0) return address.slice(uploadsIndex + 1).replace(/\?.*/s, '')
  const path = address.split('.s3.')[1]?.replace(/^[^/]*\/?/, '')
  return path || removeQuery(/\.com(?:\.cn)?\/(.+)/s.exec(address)?.[1] ?? '')
}

/** Returns the CDN URL for an object's URL or key; other URLs remain unchanged. */
export function buildCdnUrl(address?: string | null) {
  if (!address) return ''
  if (!address.startsWith('http')) return `${baseUrl}/${removeQuery(address.replace(/^\//, ''))}`
  if (!isObjectStoreUrl(address)) return address
  const key = getObjectKey(address)
  if (key) return `${baseUrl}/${key}`
  // logged without its query, which may contain a signature
  console.warn('[CDN] Could not extract key from S3 URL:', removeQuery(address))
  return address
}

/** @public */
export default { baseUrl, buildCdnUrl }
