import { getLostPhoto } from '@/platform/images'
import { waitForPendingWrites } from '@/platform/storage'
import { isPhone } from '@/platform/system'
import { openPageUrl } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { getInputStore } from '@/utils/storage/userInput'
import type { KeptPicture } from './uploads'

/** Input of long forms stored on the device, by user, form and field: see `useForm`. */
export const storedForms = getInputStore<{ field: string; value: unknown }>('forms')

/** Identifies the picture field that a photo belongs to, and the address of its page. */
export interface PhotoPlace {
  user: string
  form: string
  field: string
  address: string
}

/** Android may close the app while the camera is open, so the photo's destination is stored until the photo is taken. */
export async function trackPhotoPlace<T>(place: PhotoPlace | undefined, take: () => Promise<T>): Promise<T> {
  if (!isPhone || !place) return take()
  storage.setItem('photoPlace', place)
  await waitForPendingWrites()
  return take().finally(() => storage.removeItem('photoPlace'))
}

/** Called at startup: if the app was closed while the camera was open, adds the photo to its form and opens that page. */
export async function restoreLostPhoto() {
  const place = storage.getItem('photoPlace')
  if (!place) return
  storage.removeItem('photoPlace')
  const file = await getLostPhoto()
  if (!file) return
  const current = String(userId.value ?? '')
  const { user = current, form, field, address } = place
  const pictures = ((await storedForms.get([user, form, field]))?.value ?? []) as KeptPicture[]
  await storedForms.put([user, form, field], { field, value: [...pictures, { id: Date.now(), url: '', isSent: false, isRaw: true, file }] })
  if (user === current) openPageUrl(address)
}
