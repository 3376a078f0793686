import type { AlbumRecord } from '@/config/stored/travel'
import { list, number, or, record, text, type Reader } from '@/utils/server/read'
import { readRecord, storage, writeRecord } from '@/utils/storage/cache'

export const HOUR = 3_600_000

const album: Reader<AlbumRecord> = record({ productCode: or(text, ''), productTitle: or(text, ''), images: list(text) }, { timestamp: number })
const buildKey = (code: string) => `album_${code}` as const

/** Returns the cached photos of a tour, unless they are older than `maxAge` milliseconds. */
export function getStoredAlbum(code: string, maxAge: number) {
  const known = readRecord(buildKey(code), album)
  return known && !(Math.abs(Date.now() - known.timestamp!) > maxAge) ? known : undefined
}

export const storeAlbum = (productCode: string, productTitle: string, images: string[]) =>
  writeRecord(buildKey(productCode), { productCode, productTitle, images, timestamp: Date.now() })

/** Removes cached photos that are older than an hour. */
export const clearStaleAlbum = (code: string) => getStoredAlbum(code, HOUR) ?? storage.removeItem(buildKey(code))
