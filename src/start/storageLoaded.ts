import { loadStorage } from '@/platform/storage'

/** Resolves when the storage is loaded. Loading begins before the rest of the first package runs, to save time. */
export const storageLoaded = loadStorage()
