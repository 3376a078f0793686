import { computed, onScopeDispose, reactive, ref } from 'vue'
import { t } from '@/locale/translator'
import { isPermissionDenied, pickImages, type ImageSource } from '@/platform/images'
import { openAppSettings } from '@/platform/opener'
import { compressImage } from './compressImage'
import { trackPhotoPlace, type PhotoPlace } from './storedForms'
import { showActionSheet, showModal, showToast } from '@/utils/screen/dialogs'
import { getErrorMessage, isAborted } from '@/utils/server/errors'
import { getUserAbortSignal } from '@/utils/server/session'
import type { UploadOptions } from '@/utils/server/upload'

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

/** A picture as stored with a form. Contains the file until the uploaded picture has a URL. */
export interface KeptPicture extends Pick<Picture, 'id' | 'url'> {
  isSent: boolean
  file?: File
  /** Whether `file` has not been compressed yet. */
  isRaw?: boolean
}

/** A function that uploads one picture. Resolves with its URL, if the server returns one. */
export type SendPicture = (file: File, options: Pick<UploadOptions, 'onProgress' | 'signal'>) => Promise<string | void>

export interface UseUploadsOptions {
  /** Maximum number of pictures. If `max` is 1, a new picture replaces the old one once it is ready. */
  max: number
  /** Uploads each picture as soon as it is chosen. Without it, pictures are uploaded by `sendAll`. */
  send?: SendPicture
  /** Processes a picture before the upload, by default by compressing it. If this fails, the picture is removed. */
  prepare?: (file: File) => Promise<File>
}

/** What `useUploads` returns. */
export type Uploads = ReturnType<typeof useUploads>

let isChoosingSource = false

async function chooseSource() {
  // ignores a double tap
  if (isChoosingSource) return undefined
  isChoosingSource = true
  const choice = await showActionSheet([
    { text: t('dialog.image.camera'), value: 'camera' },
    { text: t('dialog.image.album'), value: 'album' },
  ])
  isChoosingSource = false
  return choice as ImageSource | undefined
}

/**
 * Lets the user choose pictures from the album or take one. Returns an empty array if they cancel or an error occurs.
 * Screens call it through `useUploads` or `usePicture`, which keep the photo if Android closes the app meanwhile.
 */
export async function choosePictures(
  count: number,
  source?: ImageSource,
  place?: PhotoPlace,
  showRejection: (reason: string) => void = showToast,
): Promise<File[]> {
  const chosenSource = source ?? (await chooseSource())
  if (!chosenSource) return []
  try {
    const chosen = await trackPhotoPlace(chosenSource === 'camera' ? place : undefined, () =>
      pickImages(chosenSource, count),
    )
    // some album apps also offer other files
    const pictures = chosen.filter(({ type }) => !type || type.startsWith('image/'))
    if (pictures.length < chosen.length) showRejection(t('commons.picturesOnly'))
    return pictures
  } catch (error) {
    console.warn('[Uploads] No picture came:', error)
    const deniedText = chosenSource === 'camera' ? 'productscan.noCameraPermission' : 'errors.permissionDenied'
    if (!isPermissionDenied(error)) showToast(t('feedback.uploadError'))
    else if (await showModal({ content: t(deniedText), confirmText: t('common.goToSettings') })) await openAppSettings()
    return []
  }
}

/** Ids increase, so that a newer picture can replace older ones. Restored pictures keep their ids. */
let lastId = Date.now()

/**
 * Manages the pictures of a form. Each is uploaded separately and can be retried; removing one aborts its upload.
 * Displayed by `UploadTiles`.
 */
export function useUploads({
  max,
  send,
  prepare = file => compressImage(file, { width: 1600, height: 1600 }),
}: UseUploadsOptions) {
  const pictures = ref<Picture[]>([])
  const freeSlots = computed(() => max - pictures.value.length)
  const files = new Map<number, File>()
  const runningUploads = new Map<number, { abort: () => void; end: Promise<void> }>()
  let sendPicture = send
  let adding: Promise<unknown> = Promise.resolve()
  let getPhotoPlace: (() => PhotoPlace) | undefined
  const userSignal = getUserAbortSignal()

  /** Why the last chosen picture could not be added to the form. */
  const errorMessage = ref('')
  function showRejection(reason: string) {
    errorMessage.value = reason
    showToast(reason)
  }

  const isInForm = (picture: Picture) => pictures.value.some(({ id }) => id === picture.id)

  /** Returns the older pictures that this one replaces: a form with a single picture has room for one only. */
  const getReplacedPictures = (picture: Picture) =>
    max === 1 ? pictures.value.filter(({ id }) => id < picture.id) : []

  async function sendAndUpdateState(picture: Picture, signal: AbortSignal) {
    Object.assign(picture, { state: 'sending', progress: 0 })
    try {
      userSignal?.throwIfAborted()
      const onProgress = ({ progress }: { progress: number }) => (picture.progress = progress)
      picture.url = (await sendPicture!(files.get(picture.id)!, { onProgress, signal })) || ''
      Object.assign(picture, { state: 'sent', progress: 100 })
      getReplacedPictures(picture).forEach(remove)
    } catch (error) {
      picture.state = 'failed'
      throw error
    } finally {
      runningUploads.delete(picture.id)
    }
  }

  function uploadPicture(picture: Picture) {
    const running = runningUploads.get(picture.id)
    if (running) return running.end
    const controller = new AbortController()
    const end = sendAndUpdateState(picture, controller.signal)
    runningUploads.set(picture.id, { abort: () => controller.abort(), end })
    return end
  }

  const tryUpload = (picture: Picture) =>
    uploadPicture(picture).catch(error => {
      if (isAborted(error)) return
      if (getReplacedPictures(picture).length) remove(picture)
      showToast(getErrorMessage(error))
    })

  function add(file: File) {
    files.set(++lastId, file)
    pictures.value.push({ id: lastId, src: '', url: '', state: 'preparing', progress: 0 })
    return preparePicture(pictures.value.at(-1)!, file)
  }

  async function preparePicture(picture: Picture, file: File) {
    try {
      const prepared = await prepare(file)
      if (!isInForm(picture)) return
      files.set(picture.id, prepared)
      Object.assign(picture, { src: URL.createObjectURL(prepared), state: 'ready' })
    } catch (error) {
      console.warn('[Uploads] A picture could not be prepared:', error)
      remove(picture)
      return showRejection(t('commons.compressFailed'))
    }
    if (send) await tryUpload(picture)
    else getReplacedPictures(picture).forEach(remove)
  }

  /** Resumes preparing or uploading a restored picture. Removes it if its file can no longer be read. */
  async function resume(picture: Picture) {
    const file = files.get(picture.id)
    if (picture.state === 'preparing' && file) return preparePicture(picture, file)
    const isReadable = await file
      ?.slice(0, 1)
      .arrayBuffer()
      .catch(() => undefined)
    if (!isReadable) remove(picture)
    else if (send && isInForm(picture)) await tryUpload(picture)
  }

  function remove(picture: Picture) {
    runningUploads.get(picture.id)?.abort()
    files.delete(picture.id)
    if (picture.src.startsWith('blob:')) URL.revokeObjectURL(picture.src)
    pictures.value = pictures.value.filter(({ id }) => id !== picture.id)
  }

  const clear = () => [...pictures.value].forEach(remove)
  /** The submission of the form, which needs the pictures even after the page has closed. */
  let submission: Promise<unknown> = Promise.resolve()
  onScopeDispose(async () => {
    // the form is disposed at the same time and may still call `keepUntilDone`
    await null
    await submission
    clear()
  })

  return reactive({
    pictures,
    freeSlots,
    errorMessage,
    /** Whether a picture is still being prepared or uploaded: the form should not be sent yet. */
    busy: computed(() =>
      pictures.value.some(({ state }) => state === 'preparing' || state === 'sending' || (send && state === 'ready')),
    ),
    /** The URLs of the uploaded pictures, in order. */
    urls: computed(() => pictures.value.flatMap(({ url }) => url || [])),

    /** Lets the user choose pictures, and also the source if it is not given. */
    async pick(source?: ImageSource) {
      const countFreeSlots = () => (max === 1 ? 1 : freeSlots.value)
      if (countFreeSlots() <= 0) return
      errorMessage.value = ''
      const chosen = await choosePictures(countFreeSlots(), source, getPhotoPlace?.(), showRejection)
      // some album apps ignore the limit
      if (chosen.length > countFreeSlots()) showToast(t('restaurantAdd.maxUploadImages', { count: max }))
      adding = Promise.all([adding, ...chosen.slice(0, countFreeSlots()).map(add)])
      await adding
    },
    remove,
    clear,
    /** Sets where a photo is stored if the app is closed while the camera is open. */
    setPhotoPlace: (getPlace: () => PhotoPlace) => void (getPhotoPlace = getPlace),
    /** Retries a failed upload. */
    retry: tryUpload,
    /** Retries all failed uploads. Also resolves if they fail again. */
    retryFailed: () => Promise.allSettled(pictures.value.filter(({ state }) => state === 'failed').map(uploadPicture)),
    /** Keeps the pictures until the promise settles, even if the user leaves the page. Returns the promise. */
    keepUntilDone<T>(promise: Promise<T>) {
      submission = promise.catch(() => {})
      return promise
    },
    /**
     * Uploads all pictures that have not been uploaded. If any fail, throws the first error after all have finished;
     * another call uploads only the remaining ones.
     */
    async sendAll(newSend: SendPicture) {
      sendPicture = newSend
      await adding
      const ends = await Promise.allSettled(pictures.value.filter(({ state }) => state !== 'sent').map(uploadPicture))
      const failed = ends.find(end => end.status === 'rejected')
      if (failed) throw failed.reason
    },
    /** The pictures as stored with a form. */
    snapshot: computed<KeptPicture[]>(() =>
      pictures.value.map(({ id, url, state }) => ({
        id,
        url,
        isSent: state === 'sent',
        isRaw: state === 'preparing',
        file: url ? undefined : files.get(id),
      })),
    ),
    /** Replaces all pictures with stored ones, or with the URLs of a draft or an existing record. */
    restore(storedPictures: readonly (string | KeptPicture)[]) {
      clear()
      for (const stored of storedPictures) {
        const { id, url, isSent, isRaw, file } =
          typeof stored === 'string' ? { id: ++lastId, url: stored, isSent: true } : stored
        lastId = Math.max(lastId, id)
        if (file) files.set(id, file)
        const src = isRaw ? '' : file ? URL.createObjectURL(file) : url
        pictures.value.push({
          id,
          src,
          url,
          state: isRaw ? 'preparing' : isSent ? 'sent' : 'ready',
          progress: isSent ? 100 : 0,
        })
      }
      adding = Promise.all([adding, ...pictures.value.filter(({ state }) => state !== 'sent').map(resume)])
    },
  })
}
