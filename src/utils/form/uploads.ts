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

/** One picture of a form, from the choice to its place on the server. */
export interface Picture {
  id: number
  /** What a tile shows; empty while the picture is being made smaller. */
  src: string
  /** The address that the upload gave. */
  url: string
  state: 'preparing' | 'ready' | 'sending' | 'sent' | 'failed'
  /** The share sent, in percent. */
  progress: number
}

/** A picture as a form keeps it: the file itself until it has an address. */
export interface KeptPicture extends Pick<Picture, 'id' | 'url'> {
  isSent: boolean
  file?: File
  /** The file is as the album gave it. */
  isRaw?: boolean
}

/** Sends one picture; the options go to the upload client as they are. The answer is its address, where there is one. */
export type SendPicture = (file: File, options: Pick<UploadOptions, 'onProgress' | 'signal' | 'retryKey'>) => Promise<string | void>

export interface UploadsOptions {
  /** Where there is room for one, the next takes its place as soon as it is there. */
  max: number
  /** Sends each picture as soon as it is chosen. Without it they wait for `sendAll`. */
  send?: SendPicture
  /** What is done to a picture before it is sent. A picture for which this fails is left out. */
  prepare?: (file: File) => Promise<File>
}

export type Uploads = ReturnType<typeof useUploads>

let isAsking = false

async function askSource() {
  // the second tap of two
  if (isAsking) return undefined
  isAsking = true
  const choice = await showActionSheet([
    { text: t('dialog.image.camera'), value: 'camera' },
    { text: t('dialog.image.album'), value: 'album' },
  ])
  isAsking = false
  return choice as ImageSource | undefined
}

/** Pictures from the album or the camera, as the user likes; none when they change their mind or nothing came. */
export async function choosePictures(count: number, source?: ImageSource, say: (refusal: string) => void = showToast, place?: PhotoPlace): Promise<File[]> {
  const from = source ?? (await askSource())
  if (!from) return []
  try {
    const chosen = await trackPhotoPlace(from === 'camera' ? place : undefined, () => pickImages(from, count))
    // some albums offer every file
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

/** Rises with each picture: later ones take the place of earlier ones. Kept pictures bring theirs along. */
let lastId = Date.now()

/**
 * The pictures of a form. Each goes up on its own, can fail and be tried again; one taken away while it is
 * on its way is given up. `UploadTiles` shows them.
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

  /** What was chosen last and cannot be taken, in words. */
  const errorMessage = ref('')
  function refuse(text: string) {
    errorMessage.value = text
    showToast(text)
  }

  const isKept = (picture: Picture) => pictures.value.some(({ id }) => id === picture.id)

  /** The pictures whose place this one takes. */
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

  /** Goes on with a picture that was kept. Its file may be gone from the phone by now. */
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
    // the form of these pictures closes at the same time, and may need them longer
    await null
    await work
    clear()
  })

  return reactive({
    pictures,
    freeSlots: freeSlots,
    errorMessage: errorMessage,
    /** Something is not ready yet: a form should wait before it is sent. */
    busy: computed(() => pictures.value.some(({ state }) => state === 'preparing' || state === 'sending' || (send && state === 'ready'))),
    /** The addresses of what has gone up, in order. */
    urls: computed(() => pictures.value.flatMap(({ url }) => url || [])),

    /** Lets the user choose; asks where from, unless it is given. */
    async pick(source?: ImageSource) {
      const free = () => (max === 1 ? 1 : freeSlots.value)
      if (free() <= 0) return
      errorMessage.value = ''
      const chosen = await choosePictures(free(), source, refuse, place)
      // the albums of some phones let the user choose more than they were asked for
      if (chosen.length > free()) showToast(t('restaurantAdd.maxUploadImages', { count: max }))
      adding = Promise.all([adding, ...chosen.slice(0, free()).map(add)])
      await adding
    },
    remove,
    clear,
    /** The form that they belong to outlives the app: so does a photo that is being taken. */
    setPhotoPlace: (where: PhotoPlace) => void (place = where),
    /** Another try for one that failed. */
    retry: trySending,
    /** The pictures stay until this work has ended, also when the user leaves the screen meanwhile. */
    keepUntilDone<T>(sending: Promise<T>) {
      work = sending.catch(() => {})
      return sending
    },
    /**
     * Sends what has not gone up yet. It fails with the first failure, when all have ended;
     * called again, it sends only what is missing.
     */
    async sendAll(how: SendPicture) {
      road = how
      await adding
      const ends = await Promise.allSettled(pictures.value.filter(({ state }) => state !== 'sent').map(sendOne))
      const failed = ends.find(end => end.status === 'rejected')
      if (failed) throw failed.reason
    },
    /** What a form keeps of them. */
    snapshot: computed<KeptPicture[]>(() =>
      pictures.value.map(({ id, url, state }) => ({ id, url, isSent: state === 'sent', isRaw: state === 'preparing', file: url ? undefined : files.get(id) })),
    ),
    /** Takes the place of what is there: kept pictures, and addresses that a draft or an edited record names. */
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
