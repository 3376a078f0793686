import { getLostPhoto } from '@/platform/images'
import { waitForPendingWrites } from '@/platform/storage'
import { isPhone } from '@/platform/system'
import { openPageUrl } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { getInputStore } from '@/utils/storage/userInput'
import type { KeptPicture } from './uploads'

/** What long forms keep on the phone, by user, form and field: see `useForm`. */
export const storedForms = getInputStore<{ field: string; value: unknown }>('forms')

/** The pictures of such a form, and the address of its page. */
export interface PhotoPlace {
  user: string
  form: string
  field: string
  address: string
}

/** Android may close the app behind the camera: the phone notes where the photo belongs until it is there. */
export async function trackPhotoPlace<T>(place: PhotoPlace | undefined, take: () => Promise<T>): Promise<T> {
  if (!isPhone || !place) return take()
  storage.setItem('photoPlace', place)
  await waitForPendingWrites()
  return take().finally(() => storage.removeItem('photoPlace'))
}

/** For the start of the app: a photo that it was closed behind goes into its form, and the user back to that. */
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
