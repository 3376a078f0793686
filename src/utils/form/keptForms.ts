import { lostPhoto } from '@/platform/images'
import { storageWritten } from '@/platform/storage'
import { isPhone } from '@/platform/system'
import { openAddress } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { inputStore } from '@/utils/storage/userInput'
import type { KeptPicture } from './uploads'

/** What long forms keep on the phone, by user, form and field: see `useForm`. */
export const keptForms = inputStore<{ field: string; value: unknown }>('forms')

/** The pictures of such a form, and the address of its page. */
export interface PhotoPlace {
  user: string
  form: string
  field: string
  address: string
}

/** Android may close the app behind the camera: the phone notes where the photo belongs until it is there. */
export async function noting<T>(place: PhotoPlace | undefined, take: () => Promise<T>): Promise<T> {
  if (!isPhone || !place) return take()
  storage.setItem('photoPlace', place)
  await storageWritten()
  return take().finally(() => storage.removeItem('photoPlace'))
}

/** For the start of the app: a photo that it was closed behind goes into its form, and the user back to that. */
export async function bringLostPhoto() {
  const place = storage.getItem('photoPlace')
  if (!place) return
  storage.removeItem('photoPlace')
  const file = await lostPhoto()
  if (!file) return
  const current = String(userId.value ?? '')
  const { user = current, form, field, address } = place
  const pictures = ((await keptForms.get([user, form, field]))?.value ?? []) as KeptPicture[]
  await keptForms.put([user, form, field], { field, value: [...pictures, { id: Date.now(), url: '', isSent: false, isRaw: true, file }] })
  if (user === current) openAddress(address)
}
