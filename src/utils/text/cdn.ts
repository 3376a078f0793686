import { config } from '@/config/app'

const baseUrl = config.TRAVEL_CDN
const host = baseUrl.replace(/^\w+:\/\//, '')

const plain = (address: string) => address.replace(/[?#].*/s, '')

/** Whether a URL points to the object store itself. Such URLs are slow and expire. */
export const isObjectStoreUrl = (address: string) =>
  address.startsWith('http') && !address.includes(host) && (address.includes('.s3.') || Boolean(config.TRAVEL_STORE_CN && address.includes(config.TRAVEL_STORE_CN)))

function keyOf(address: string) {
  const upload = address.indexOf('/dev/uploads/')
  if (upload >= 0) return address.slice(upload + 1).replace(/\?.*/s, '')
  const path = address.split('.s3.')[1]?.replace(/^[^/]*\/?/, '')
  return path || plain(/\.com(?:\.cn)?\/(.+)/s.exec(address)?.[1] ?? '')
}

/** Returns the CDN URL for an object's URL or key; other URLs remain unchanged. */
export function buildCdnUrl(address?: string | null) {
  if (!address) return ''
  if (!address.startsWith('http')) return `${baseUrl}/${plain(address.replace(/^\//, ''))}`
  if (!isObjectStoreUrl(address)) return address
  const key = keyOf(address)
  if (key) return `${baseUrl}/${key}`
  // logged without its query, which may contain a signature
  console.warn('[CDN] Could not extract key from S3 URL:', plain(address))
  return address
}

/** @public */
export default { baseUrl, buildCdnUrl }
