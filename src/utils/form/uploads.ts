import { computed, onScopeDispose, reactive, ref } from 'vue'
import { t } from '@/locale/translator'
import { isPermissionDenied, pickImages, type ImageSource } from '@/platform/images'
import { openAppSettings } from '@/platform/opener'
import { compressImage, compressForSlowNetwork } from './compressImage'
import { trackPhotoPlace, type PhotoPlace } from './storedForms'
import { showActionSheet, showModal, showToast } from '@/utils/screen/dialogs'
import { getErrorMessage, isAborted } from '@/utils/server/errors'
import { getUserAbortSignal } from '@/utils/server/session'
import { hasTimedOut, type UploadOptions } from '@/utils/server/upload'

/** A picture of a form, with the state of its upload. */
export interface Picture {
  id: number
  /** The image URL to display; empty while the picture is being compressed. */
  src: string
  /** The URL returned by the upload. */
  url: string
  state: 'preparing' | 'ready' | 'sending' | 'sent' | 'failed'
  /** Upload progress in percent. */
  progress: number
}

/** A picture as stored with a form: includes the file until it has a URL. */
export interface KeptPicture extends Pick<Picture, 'id' | 'url'> {
  isSent: boolean
  file?: File
  /** The file has not been compressed yet. */
  isRaw?: boolean
}

/** Uploads one picture and returns its URL, if it has one. The options are passed to the upload client. */
export type SendPicture = (file: File, options: Pick<UploadOptions, 'onProgress' | 'signal' | 'retryKey'>) => Promise<string | void>

export interface UploadsOptions {
  /** Maximum number of pictures. If it is 1, a new picture replaces the old one once it is ready. */
  max: number
  /** Uploads each picture as soon as it is chosen. Without it, pictures are uploaded by `sendAll`. */
  send?: SendPicture
  /** Processes a picture before the upload, by default by compressing it. If this fails, the picture is removed. */
  prepare?: (file: File) => Promise<File>
}

export type Uploads = ReturnType<typeof useUploads>

let isAsking = false

async function askSource() {
  // ignores a double tap
  if (isAsking) return undefined
  isAsking = true
  const choice = await showActionSheet([
    { text: t('dialog.image.camera'), value: 'camera' },
    { text: t('dialog.image.album'), value: 'album' },
  ])
  isAsking = false
  return choice as ImageSource | undefined
}

/** Lets the user choose pictures from the album or take one. Returns an empty array if they cancel or an error occurs. */
export async function choosePictures(count: number, source?: ImageSource, say: (refusal: string) => void = showToast, place?: PhotoPlace): Promise<File[]> {
  const from = source ?? (await askSource())
  if (!from) return []
  try {
    const chosen = await trackPhotoPlace(from === 'camera' ? place : undefined, () => pickImages(from, count))
    // some album apps also offer other files
    const pictures = chosen.filter(({ type }) => !type || type.startsWith('image/'))
    if (pictures.length < chosen.length) say(t('commons.picturesOnly'))
    return pictures
  } catch (error) {
    console.warn('[Uploads] No picture came:', error)
    const missing = from === 'camera' ? 'productscan.noCameraPermission' : 'errors.permissionDenied'
    if (!isPermissionDenied(error)) showToast(t('feedback.uploadError'))
    else if (await showModal({ content: t(missing), confirmText: t('common.goToSettings') })) await openAppSettings()
    return []
  }
}

/** Ids increase, so that a newer picture can replace older ones. Restored pictures keep their ids. */
let lastId = Date.now()

/**
 * Manages the pictures of a form. Each is uploaded separately and can be retried; removing one aborts its upload.
 * Displayed by `UploadTiles`.
 */
export function useUploads({ max, send, prepare = file => compressImage(file, { width: 1600, height: 1600 }) }: UploadsOptions) {
  const pictures = ref<Picture[]>([])
  const freeSlots = computed(() => max - pictures.value.length)
  const files = new Map<number, File>()
  const calls = new Map<number, { giveUp: () => void; end: Promise<void> }>()
  let road = send
  let adding: Promise<unknown> = Promise.resolve()
  let place: PhotoPlace | undefined
  const user = getUserAbortSignal()

  /** Why the last chosen picture was rejected. */
  const errorMessage = ref('')
  function refuse(text: string) {
    errorMessage.value = text
    showToast(text)
  }

  const isKept = (picture: Picture) => pictures.value.some(({ id }) => id === picture.id)

  /** The older pictures that this one replaces. */
  const replacedBy = (picture: Picture) => (max === 1 ? pictures.value.filter(({ id }) => id < picture.id) : [])

  async function call(picture: Picture, signal: AbortSignal) {
    Object.assign(picture, { state: 'sending', progress: 0 })
    try {
      user?.throwIfAborted()
      const onProgress = ({ progress }: { progress: number }) => (picture.progress = progress)
      const file = files.get(picture.id)!
      if (hasTimedOut(file)) files.set(picture.id, await compressForSlowNetwork(file))
      picture.url = (await road!(files.get(picture.id)!, { onProgress, signal, retryKey: String(picture.id) })) || ''
      Object.assign(picture, { state: 'sent', progress: 100 })
      replacedBy(picture).forEach(remove)
    } catch (failure) {
      picture.state = 'failed'
      throw failure
    } finally {
      calls.delete(picture.id)
    }
  }

  function sendOne(picture: Picture) {
    const running = calls.get(picture.id)
    if (running) return running.end
    const control = new AbortController()
    const end = call(picture, control.signal)
    calls.set(picture.id, { giveUp: () => control.abort(), end })
    return end
  }

  const trySending = (picture: Picture) =>
    sendOne(picture).catch(failure => {
      if (isAborted(failure)) return
      if (replacedBy(picture).length) remove(picture)
      showToast(getErrorMessage(failure))
    })

  function add(file: File) {
    files.set(++lastId, file)
    pictures.value.push({ id: lastId, src: '', url: '', state: 'preparing', progress: 0 })
    return makeReady(pictures.value.at(-1)!, file)
  }

  async function makeReady(picture: Picture, file: File) {
    try {
      const prepared = await prepare(file)
      if (!isKept(picture)) return
      files.set(picture.id, prepared)
      Object.assign(picture, { src: URL.createObjectURL(prepared), state: 'ready' })
    } catch (error) {
      console.warn('[Uploads] A picture could not be prepared:', error)
      remove(picture)
      return refuse(t('commons.compressFailed'))
    }
    if (send) await trySending(picture)
    else replacedBy(picture).forEach(remove)
  }

  /** Continues with a restored picture. Removes it if its file no longer exists on the device. */
  async function resume(picture: Picture) {
    const file = files.get(picture.id)
    if (picture.state === 'preparing' && file) return makeReady(picture, file)
    const isThere = await file
      ?.slice(0, 1)
      .arrayBuffer()
      .catch(() => undefined)
    if (!isThere) remove(picture)
    else if (send && isKept(picture)) await trySending(picture)
  }

  function remove(picture: Picture) {
    calls.get(picture.id)?.giveUp()
    files.delete(picture.id)
    if (picture.src.startsWith('blob:')) URL.revokeObjectURL(picture.src)
    pictures.value = pictures.value.filter(({ id }) => id !== picture.id)
  }

  const clear = () => [...pictures.value].forEach(remove)
  let work: Promise<unknown> = Promise.resolve()
  onScopeDispose(async () => {
    // the form is disposed at the same time and may still call `keepUntilDone`
    await null
    await work
    clear()
  })

  return reactive({
    pictures,
    freeSlots: freeSlots,
    errorMessage: errorMessage,
    /** Whether a picture is still being prepared or uploaded: the form should not be sent yet. */
    busy: computed(() => pictures.value.some(({ state }) => state === 'preparing' || state === 'sending' || (send && state === 'ready'))),
    /** The URLs of the uploaded pictures, in order. */
    urls: computed(() => pictures.value.flatMap(({ url }) => url || [])),

    /** Lets the user choose pictures, and also the source if it is not given. */
    async pick(source?: ImageSource) {
      const free = () => (max === 1 ? 1 : freeSlots.value)
      if (free() <= 0) return
      errorMessage.value = ''
      const chosen = await choosePictures(free(), source, refuse, place)
      // some album apps ignore the limit
      if (chosen.length > free()) showToast(t('restaurantAdd.maxUploadImages', { count: max }))
      adding = Promise.all([adding, ...chosen.slice(0, free()).map(add)])
      await adding
    },
    remove,
    clear,
    /** Sets where a photo is stored if the app is closed while the camera is open. */
    setPhotoPlace: (where: PhotoPlace) => void (place = where),
    /** Retries a failed upload. */
    retry: trySending,
    /** Keeps the pictures until this promise settles, even if the user leaves the page. */
    keepUntilDone<T>(sending: Promise<T>) {
      work = sending.catch(() => {})
      return sending
    },
    /**
     * Uploads all pictures that have not been uploaded. If any fail, throws the first error after all have finished;
     * another call uploads only the remaining ones.
     */
    async sendAll(how: SendPicture) {
      road = how
      await adding
      const ends = await Promise.allSettled(pictures.value.filter(({ state }) => state !== 'sent').map(sendOne))
      const failed = ends.find(end => end.status === 'rejected')
      if (failed) throw failed.reason
    },
    /** The pictures as stored with a form. */
    snapshot: computed<KeptPicture[]>(() =>
      pictures.value.map(({ id, url, state }) => ({ id, url, isSent: state === 'sent', isRaw: state === 'preparing', file: url ? undefined : files.get(id) })),
    ),
    /** Replaces all pictures with stored ones, or with the URLs of a draft or an existing record. */
    restore(kept: readonly (string | KeptPicture)[]) {
      clear()
      for (const each of kept) {
        const { id, url, isSent, isRaw, file } = typeof each === 'string' ? { id: ++lastId, url: each, isSent: true } : each
        lastId = Math.max(lastId, id)
        if (file) files.set(id, file)
        const src = isRaw ? '' : file ? URL.createObjectURL(file) : url
        pictures.value.push({ id, src, url, state: isRaw ? 'preparing' : isSent ? 'sent' : 'ready', progress: isSent ? 100 : 0 })
      }
      adding = Promise.all([adding, ...pictures.value.filter(({ state }) => state !== 'sent').map(resume)])
    },
  })
}
