import { effectScope } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { pickImages } from '@/platform/images'
import { openAppSettings } from '@/platform/opener'
import { openDialogs, shownToast } from '@/utils/screen/dialogs'
import { userId } from '@/utils/server/session'
import { choosePictures, useUploads, type SendPicture, type UseUploadsOptions } from './uploads'

vi.mock('@/platform/images', async actual => ({ ...(await actual<object>()), pickImages: vi.fn() }))
vi.mock('@/platform/opener', () => ({ openAppSettings: vi.fn() }))

/** Running uploads by file name, settled by the test. */
let runningUploads: Record<
  string,
  { answer: (url: string) => void; refuse: (text: string) => void; signal?: AbortSignal }
>
const send: SendPicture = ({ name }, { signal }) =>
  new Promise((answer, refuse) => {
    runningUploads[name] = { answer, refuse, signal }
    signal?.addEventListener('abort', () => refuse(new DOMException('', 'AbortError')))
  })

const form = (options: Partial<UseUploadsOptions> = {}) =>
  effectScope().run(() => useUploads({ max: 4, prepare: async file => file, ...options }))!
const choose = (...names: string[]) =>
  vi.mocked(pickImages).mockResolvedValue(names.map(name => new File([name], name)))
const flushPromises = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  runningUploads = {}
  shownToast.value = undefined
})

test('chosen pictures are uploaded immediately: a failed upload can be retried, and a running one removed', async () => {
  const uploads = form({ send })
  choose('a', 'b', 'c')
  const picked = uploads.pick('album')
  await flushPromises()
  runningUploads.a!.refuse('Too large')
  runningUploads.b!.answer('/b')
  await flushPromises()
  expect(shownToast.value?.text).toBe('Too large')
  expect(uploads.pictures.map(({ state }) => state)).toEqual(['failed', 'sent', 'sending'])

  shownToast.value = undefined
  uploads.remove(uploads.pictures[2]!)
  await picked
  expect(runningUploads.c!.signal?.aborted).toBe(true)
  expect(shownToast.value).toBeUndefined()

  const again = uploads.retry(uploads.pictures[0]!)
  runningUploads.a!.answer('/a')
  await again
  expect(uploads.urls).toEqual(['/a', '/b'])
  expect([uploads.busy, uploads.freeSlots]).toEqual([false, 2])
})

test('`sendAll` uploads all pictures together, and only the failed ones when called again', async () => {
  const uploads = form()
  choose('a', 'b')
  await uploads.pick('camera')
  expect(runningUploads).toEqual({})

  const first = uploads.sendAll(send)
  await flushPromises()
  runningUploads.b!.refuse('No network')
  runningUploads.a!.answer('/a')
  await expect(first).rejects.toBe('No network')

  runningUploads = {}
  const second = uploads.sendAll(send)
  await flushPromises()
  expect(Object.keys(runningUploads)).toEqual(['b'])
  runningUploads.b!.answer('/b')
  await second
  expect(uploads.urls).toEqual(['/a', '/b'])
})

test('`sendAll` waits for pictures that are still being compressed', async () => {
  let finishCompressing = () => {}
  const uploads = form({
    prepare: () => new Promise(resolve => (finishCompressing = () => resolve(new File(['b'], 'compressed')))),
  })
  choose('original')
  void uploads.pick('album')
  await flushPromises()
  void uploads.sendAll(send)
  await flushPromises()
  expect(runningUploads).toEqual({})
  finishCompressing()
  await flushPromises()
  expect(Object.keys(runningUploads)).toEqual(['compressed'])
})

test('`sendAll` waits for retried pictures, even after the screen has closed', async () => {
  const scope = effectScope()
  const uploads = scope.run(() => useUploads({ max: 2, prepare: async file => file }))!
  choose('a', 'b', 'c')
  await uploads.pick('album')
  expect(shownToast.value?.text).toBe('Maximum upload 2 images')
  const first = uploads.sendAll(send)
  await flushPromises()
  runningUploads.a!.refuse('No network')
  runningUploads.b!.answer('')
  await expect(first).rejects.toBe('No network')

  void uploads.retry(uploads.pictures[0]!)
  let sent = false
  const all = uploads.keepUntilDone(uploads.sendAll(send)).then(() => (sent = true))
  scope.stop()
  await flushPromises()
  expect([sent, runningUploads.a!.signal?.aborted]).toEqual([false, false])
  runningUploads.a!.answer('')
  await all
  await flushPromises()
  expect(uploads.pictures).toEqual([])
})

test('a picture that cannot be read is removed, and an error is shown', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const uploads = form({ prepare: () => Promise.reject(new Error()) })
  choose('broken')
  await uploads.pick('album')
  expect(uploads.pictures).toEqual([])
  expect(shownToast.value?.text).toMatch(/could not be processed/)
})

test('a single picture is replaced by the next one, but only once that is uploaded', async () => {
  const logo = form({ max: 1, send })
  const settle = async (name: string, respond: (call: (typeof runningUploads)[string]) => void) => {
    choose(name)
    const picked = logo.pick('album')
    await flushPromises()
    const meanwhile = [...logo.urls]
    respond(runningUploads[name]!)
    await picked
    return [meanwhile, logo.urls, logo.pictures.length]
  }
  expect(await settle('a', ({ answer }) => answer('/a'))).toEqual([[], ['/a'], 1])
  expect(await settle('b', ({ refuse }) => refuse('Too dark'))).toEqual([['/a'], ['/a'], 1])
  expect(shownToast.value?.text).toBe('Too dark')
  expect(await settle('c', ({ answer }) => answer('/c'))).toEqual([['/a'], ['/c'], 1])

  const waiting = form({ max: 1 })
  // stored while the device's clock was ahead
  waiting.restore([{ id: Date.now() + 86_400_000, url: '/old', isSent: true }])
  for (const name of ['a', 'b']) {
    choose(name)
    await waiting.pick('album')
  }
  expect(await Promise.all(waiting.snapshot.map(({ file }) => file!.text()))).toEqual(['b'])
})

test('restored pictures resume their upload; those whose file cannot be read are removed', async () => {
  const first = form({ send, prepare: () => new Promise(() => {}) })
  choose('raw')
  void first.pick('album')
  await flushPromises()
  expect(first.snapshot).toMatchObject([{ isRaw: true, isSent: false }])

  const gone = new File(['gone'], 'gone')
  gone.slice = () =>
    ({ arrayBuffer: () => Promise.reject(new DOMException('', 'NotReadableError')) }) as unknown as Blob
  const again = form({ send })
  again.restore([
    ...first.snapshot,
    { id: 1, url: '', isSent: false, file: gone },
    { id: 2, url: '', isSent: false },
    { id: 3, url: '/c', isSent: true },
    { id: 4, url: '', isSent: false, file: new File(['d'], 'd') },
  ])
  expect(again.busy).toBe(true)
  await flushPromises()
  expect(again.pictures.map(({ state }) => state)).toEqual(['sending', 'sent', 'sending'])
  runningUploads.raw!.answer('/raw')
  runningUploads.d!.answer('/d')
  await flushPromises()
  expect([again.urls, again.busy]).toEqual([['/raw', '/c', '/d'], false])
})

test('photos are not uploaded after another user has signed in', async () => {
  userId.value = 1
  const uploads = form()
  choose('a')
  await uploads.pick('album')
  userId.value = 2
  await expect(uploads.sendAll(send)).rejects.toThrow('Another user')
  expect(runningUploads).toEqual({})
  userId.value = undefined
})

test('files from the album that are not pictures are ignored', async () => {
  const files = [
    new File([''], 'menu.pdf', { type: 'application/pdf' }),
    new File([''], 'a.jpg', { type: 'image/jpeg' }),
    new File([''], 'b.heic'),
  ]
  vi.mocked(pickImages).mockResolvedValue(files)
  expect(await choosePictures(3, 'album')).toEqual(files.slice(1))
  expect(shownToast.value?.text).toMatch('Please choose a picture')
})

test.each(['camera', 'album'] as const)(
  'if access to the %s is denied, a dialog opens the app’s settings',
  async source => {
    vi.mocked(pickImages).mockRejectedValue(
      new Error(`User denied access to ${source === 'album' ? 'photos' : source}`),
    )
    const chosen = choosePictures(1, source)
    await flushPromises()
    openDialogs.shift()!.answer(true as never)
    expect(await chosen).toEqual([])
    expect(openAppSettings).toHaveBeenCalled()
    vi.mocked(openAppSettings).mockClear()
  },
)

test('a double tap opens the choice of camera or album only once', async () => {
  choose('a')
  const chosen = Promise.all([choosePictures(1), choosePictures(1)])
  expect(openDialogs).toHaveLength(1)
  openDialogs[0]!.answer('album' as never)
  expect((await chosen).map(({ length }) => length)).toEqual([1, 0])
})
