import { isPhone } from './system'

export type ImageSource = 'album' | 'camera'

/** The user, or the system in their name, does not let the app use the camera or the photos. */
export const isPermissionDenied = (error: unknown) => error instanceof Error && /permission|denied|not allowed/i.test(error.message)

/** Lets the user choose pictures or take one; an empty list when the user changes their mind. Not every album keeps to the count. */
export async function pickImages(source: ImageSource, count = 1): Promise<File[]> {
  return isPhone ? pickOnPhone(source, count) : pickInBrowser(source, count)
}

async function asFile(path: string, format: string, index = 0) {
  const blob = await (await fetch(path)).blob()
  return new File([blob], `photo-${Date.now()}-${index}.${format}`, { type: blob.type || `image/${format}` })
}

async function pickOnPhone(source: ImageSource, count: number) {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (source === 'album') {
      const { photos } = await Camera.pickImages({ limit: count, quality: 100 })
      return await Promise.all(photos.map((photo, index) => asFile(photo.webPath, photo.format, index)))
    }
    const photo = await Camera.getPhoto({ source: CameraSource.Camera, resultType: CameraResultType.Uri, quality: 100 })
    return photo.webPath ? [await asFile(photo.webPath, photo.format)] : []
  } catch (error) {
    if (error instanceof Error && /cancel/i.test(error.message)) return []
    throw error
  }
}

/** A photo that the camera took while Android had closed the app; the phone hands it to the next start, soon or not at all. */
export async function getLostPhoto(): Promise<File | undefined> {
  const { App } = await import('@capacitor/app')
  const photo = await new Promise<{ webPath?: string; format: string } | undefined>(resolve => {
    // other calls that nobody waits for any more end here too
    void App.addListener('appRestoredResult', ({ pluginId, methodName, data }) => pluginId === 'Camera' && methodName === 'getPhoto' && resolve(data))
    setTimeout(resolve, 10_000)
  })
  return photo?.webPath ? asFile(photo.webPath, photo.format) : undefined
}

const pickInBrowser = (source: ImageSource, count: number) =>
  new Promise<File[]>(resolve => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = 'image/*'
    input.multiple = count > 1 && source === 'album'
    if (source === 'camera') input.capture = 'environment'
    input.onchange = () => resolve([...(input.files ?? [])])
    input.oncancel = () => resolve([])
    input.click()
  })
