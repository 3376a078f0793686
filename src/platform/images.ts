import type { Photo } from '@capacitor/camera'
import { isNativeApp } from './system'

export type ImageSource = 'album' | 'camera'

/** Whether access to the camera or the photos was denied. */
export const isPermissionDenied = (error: unknown) =>
  error instanceof Error && /permission|denied|not allowed/i.test(error.message)

/**
 * Lets the user choose pictures or take one. Returns an empty list if the user cancels. Some albums return more than
 * `count`.
 */
export async function pickImages(source: ImageSource, count = 1): Promise<File[]> {
  return isNativeApp ? pickOnPhone(source, count) : pickInBrowser(source, count)
}

async function toFile(path: string, format: string, index = 0) {
  const blob = await (await fetch(path)).blob()
  return new File([blob], `photo-${Date.now()}-${index}.${format}`, { type: blob.type || `image/${format}` })
}

/**
 * Deletes the file of a photo taken with the camera. On Android 12 and older, the plugin requests a storage permission
 * for full paths, but not for paths in the app's own `Directory.External`.
 */
async function deleteCameraFile(path: string) {
  const { Filesystem, Directory } = await import('@capacitor/filesystem')
  const [, pathInFolder] = /\/Android\/data\/[^/]+\/files\/(.+)/.exec(path) ?? []
  await Filesystem.deleteFile(pathInFolder ? { path: pathInFolder, directory: Directory.External } : { path })
}

/** Reads a photo taken with the camera, and deletes its file, which Android would keep until the app is removed. */
async function readCameraPhoto({ webPath, path, format }: Photo) {
  const file = await toFile(webPath!, format)
  if (path) deleteCameraFile(path).catch(error => console.warn('[Camera] Photo not deleted:', error))
  return file
}

async function pickOnPhone(source: ImageSource, count: number) {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    if (source === 'album') {
      const { photos } = await Camera.pickImages({ limit: count, quality: 100 })
      return await Promise.all(photos.map((photo, index) => toFile(photo.webPath, photo.format, index)))
    }
    const photo = await Camera.getPhoto({ source: CameraSource.Camera, resultType: CameraResultType.Uri, quality: 100 })
    return photo.webPath ? [await readCameraPhoto(photo)] : []
  } catch (error) {
    if (error instanceof Error && /cancel/i.test(error.message)) return []
    throw error
  }
}

/** Returns a photo taken while Android had closed the app. The system delivers it after the next start, if at all. */
export async function getLostPhoto(): Promise<File | undefined> {
  const { App } = await import('@capacitor/app')
  const photo = await new Promise<Photo | undefined>(resolve => {
    // results of other plugin calls are delivered here too
    void App.addListener(
      'appRestoredResult',
      ({ pluginId, methodName, data }) => pluginId === 'Camera' && methodName === 'getPhoto' && resolve(data),
    )
    setTimeout(resolve, 10_000)
  })
  return photo?.webPath ? readCameraPhoto(photo) : undefined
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
