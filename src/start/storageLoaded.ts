import { loadStorage } from '@/platform/storage'

/** Asked for before the rest of the start package runs, so that the disk answers in the meantime. */
export const storageLoaded = loadStorage()
