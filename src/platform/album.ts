import { toDataUrl } from './files'
import { isNativeApp, getSystemInfo } from './system'

const ALBUM_NAME = 'Tesmira'

/** Saves a picture to the phone's photos. In a browser, downloads it as a file with this name. */
export async function savePicture(picture: Blob, name: string) {
  if (!isNativeApp) return download(picture, name)
  const { Media } = await import('@capacitor-community/media')
  const path = await toDataUrl(picture)
  // Android can only save to an album. Without `fileName`, the plugin creates a unique name, so that no file is
  // overwritten
  await Media.savePhoto(
    getSystemInfo().platform === 'android' ? { path, albumIdentifier: await getAppAlbum() } : { path },
  )
}

async function getAppAlbum() {
  const { Media } = await import('@capacitor-community/media')
  const { path } = await Media.getAlbumsPath()
  const findAlbum = async () =>
    (await Media.getAlbums()).albums.find(({ name, identifier }) => name === ALBUM_NAME && identifier.startsWith(path))
      ?.identifier
  const existingAlbum = await findAlbum()
  if (existingAlbum) return existingAlbum
  await Media.createAlbum({ name: ALBUM_NAME })
  return findAlbum()
}

function download(picture: Blob, name: string) {
  const link = Object.assign(document.createElement('a'), { href: URL.createObjectURL(picture), download: name })
  link.click()
  setTimeout(() => URL.revokeObjectURL(link.href), 60_000)
}
