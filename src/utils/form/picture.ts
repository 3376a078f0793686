import { isTab } from '@/config/pages'
import { getLostPhoto } from '@/platform/images'
import { usePage } from '@/utils/screen/page'
import { openPageUrl, parsePageUrl, reloadTab, toPageUrl } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'
import { loadStoredInput, unsentInputs } from './form'
import { storedForms } from './storedForms'
import { choosePictures, type KeptPicture } from './uploads'

/**
 * For single pictures outside a form: returns a function that lets the user choose one, which `onChosen` receives. If
 * Android closes the app while the camera is open, the page opens again and `onChosen` receives the photo there.
 */
export function usePicture(onChosen: (picture: File) => unknown) {
  const { page } = usePage()
  const getPlace = () => {
    const address = toPageUrl(page)
    return { user: page.user ?? '', form: `${address}#picture`, field: 'picture', address, pictures: [], input: {} }
  }
  const { user, form } = getPlace()
  const restored = unsentInputs.get(`${user} ${form}`) as { picture?: KeptPicture[] } | undefined
  unsentInputs.delete(`${user} ${form}`)
  if (restored?.picture) void onChosen(restored.picture[0]!.file!)

  return async () => {
    const [picture] = await choosePictures(1, undefined, getPlace())
    if (picture) await onChosen(picture)
  }
}

/**
 * Called at startup: if the app was closed while the camera was open, adds the photo to its form and opens the form's
 * page.
 */
export async function restoreLostPhoto() {
  const place = storage.getItem('photoPlace')
  if (!place) return
  storage.removeItem('photoPlace')
  const { user, form, field, address, pictures, input } = place
  const key = `${user} ${form}`
  // also if the user has closed the camera without a photo
  if (input) unsentInputs.set(key, input)
  const file = await getLostPhoto()
  if (!file) return
  const value: KeptPicture[] = [...pictures, { id: Date.now(), url: '', isSent: false, isRaw: true, file }]
  // in memory, because the phone's storage may be full
  unsentInputs.set(key, { ...(input ?? (await loadStoredInput(user, form))), [field]: value })
  // the form stores the photo only once it is compressed, and Android may close the app again before
  if (!input) void storedForms.put([user, form, field], { field, value })
  if (user !== String(userId.value ?? '')) return
  // a tab that is already open receives the photo only when it is created again
  const path = parsePageUrl(address)?.path
  if (path && isTab(path)) reloadTab(path)
  openPageUrl(address)
}
