import type { AlbumRecord } from '@/config/stored/travel'
import { list, number, withDefault, record, text, type Schema } from '@/utils/server/read'
import { readRecord, storage, writeRecord } from '@/utils/storage/cache'

export const HOUR_MS = 3_600_000

const albumSchema: Schema<AlbumRecord> = record(
  { productCode: withDefault(text, ''), productTitle: withDefault(text, ''), images: list(text) },
  { timestamp: number },
)
const buildKey = (code: string) => `album_${code}` as const

/** Returns the stored photos of a tour, unless they are older than `maxAge` milliseconds. */
export function getCachedAlbum(code: string, maxAge: number) {
  const cachedAlbum = readRecord(buildKey(code), albumSchema)
  return cachedAlbum && !(Math.abs(Date.now() - cachedAlbum.timestamp!) > maxAge) ? cachedAlbum : undefined
}

/** Stores the photos of a tour, which the album shows without loading the tour again. */
export const cacheAlbum = (productCode: string, productTitle: string, images: string[]) =>
  writeRecord(buildKey(productCode), { productCode, productTitle, images, timestamp: Date.now() })

/** Deletes the stored photos of a tour if they are older than an hour. */
export const clearExpiredAlbum = (code: string) => getCachedAlbum(code, HOUR_MS) ?? storage.removeItem(buildKey(code))
