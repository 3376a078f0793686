import { config } from '@/config/app'

/** A picture as the server names it: whole, without its scheme, or beneath the server's own address. */
export function pictureAddress(given?: string | null) {
  const address = given ?? ''
  if (address.startsWith('//')) return `https:${address}`
  return address.startsWith('/') && !address.startsWith('/static/') ? `${config.HTTP_REQUEST_URL}${address}` : address
}
