import { getLostPhoto } from '@/platform/images'
import { waitForPendingWrites } from '@/platform/storage'
import { isNativeApp } from '@/platform/system'
import { openPageUrl } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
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

/**
 * Called at startup: if the app was closed while the camera was open, adds the photo to its form and opens the form's
 * page.
 */
export async function restoreLostPhoto() {
  const place = storage.getItem('photoPlace')
  if (!place) return
  storage.removeItem('photoPlace')
  const file = await getLostPhoto()
  if (!file) return
  const currentUser = String(userId.value ?? '')
  const { user = currentUser, form, field, address, pictures } = place
  await storedForms.put([user, form, field], {
    field,
    value: [...pictures, { id: Date.now(), url: '', isSent: false, isRaw: true, file }],
  })
  if (user === currentUser) openPageUrl(address)
}
