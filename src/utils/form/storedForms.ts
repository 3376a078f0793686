import { waitForPendingWrites } from '@/platform/storage'
import { isNativeApp } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { getInputStore } from '@/utils/storage/userInput'
import type { KeptPicture } from './uploads'

/** The input of long forms, stored on the device by user, form and field: see `persist` in `FormOptions`. */
export const storedForms = getInputStore<{ field: string; value: unknown }>('forms')

/** Identifies the picture field that a photo belongs to, and the address of its page. */
export interface PhotoPlace {
  user: string
  form: string
  field: string
  address: string
  /** The pictures that the field already has. Those of a draft are not in `storedForms`. */
  pictures: readonly KeptPicture[]
  /** All unsent input of a form that is not in `storedForms`. */
  input?: Record<string, unknown>
}

/**
 * Takes a photo for a picture field. Android may close the app while the camera is open, so the field is stored until
 * the photo is taken.
 */
export async function trackPhotoPlace<T>(place: PhotoPlace | undefined, takePhoto: () => Promise<T>): Promise<T> {
  if (!isNativeApp || !place) return takePhoto()
  storage.setItem('photoPlace', place)
  await waitForPendingWrites()
  return takePhoto().finally(() => storage.removeItem('photoPlace'))
}
