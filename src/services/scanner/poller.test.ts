import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Language } from '@/locale/translator'
import { loadStorage } from '@/platform/storage'

/** The server's next responses, the requests it has received, and the simulated compression of photos. */
const server = {
  uploads: [] as {
    tempId: string
    signal: AbortSignal
    progress: (percent: number) => void
    accept: (taskId: string) => void
    fail: (error: unknown) => void
  }[],
  statusRequests: [] as string[],
  compress: async (photo: File) => new File([photo], 'small.jpg', { type: 'image/jpeg' }),
  getStatus: (_taskId: string): unknown => ({ status: 'PROCESSING', progress: 41 }),
}
vi.mock('@/api/scanner', () => ({
  uploadPackage: (_photo: File, tempId: string, { signal, onProgress }: any) =>
    new Promise((accept, fail) => {
      signal.addEventListener('abort', () => fail(new DOMException('Aborted', 'AbortError')))
      server.uploads.push({ tempId, signal, accept, fail, progress: progress => onProgress({ progress }) })
    }),
  deleteProduct: async () => {},
  getTaskStatus: async (taskId: string) => {
    server.statusRequests.push(taskId)
    const data = (await server.getStatus(taskId)) ?? {}
    if (data instanceof Error) throw data
    return { code: 200, data }
  },
}))
vi.mock('@/utils/form/compressImage', () => ({ compressImage: (photo: File) => server.compress(photo) }))

/** Simulates an app start with the stored data. */
async function startApp(language: Language = 'en') {
  vi.resetModules()
  setActivePinia(createPinia())
  const { translator } = await import('@/locale/translator')
  await translator.setLocale(language)
  const { useAppStore } = await import('@/store/app')
  const store = useAppStore()
  store.LOGIN({ token: 'signed in' })
  store.SETUID(1)
  const list = await import('./processingProducts')
  await import('./poller')
  await list.restoringProducts
  return {
    store,
    ...list,
    translator,
    getStates: () =>
      list.processingProducts.value.map(({ status, progress, trouble }) => [
        status,
        progress,
        trouble && translator.t(trouble.title),
      ]),
  }
}
/** Waits for the storage, which fake timers do not control. */
const settle = async () => {
  for (let turn = 0; turn < 10; turn++) await new Promise(resolve => setImmediate(resolve))
}
const advanceTime = async (ms: number) => {
  await settle()
  await vi.advanceTimersByTimeAsync(ms)
  await settle()
}
const photo = () => new File(['photo'], 'package.jpg', { type: 'image/jpeg' })

let app: Awaited<ReturnType<typeof startApp>>
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: new Date('2027-01-01T08:00:00Z') })
  await loadStorage()
  Object.assign(server, { uploads: [], statusRequests: [], getStatus: () => ({ status: 'PROCESSING', progress: 41 }) })
  app = await startApp()
})
afterEach(async () => {
  app.processingProducts.value.forEach(app.removeProcessingProduct)
  await settle()
  vi.useRealTimers()
})

/** Adds a package and uploads its photo, so that the server is analyzing it. */
async function startAnalysis(taskId = 'a') {
  await app.addPackagePhoto(photo())
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  server.uploads.at(-1)!.accept(taskId)
  await settle()
  return product
}

test('a package is uploaded once when the user submits it, and polled until it is completed', async () => {
  await app.addPackagePhoto(photo())
  await advanceTime(60_000)
  expect([app.getStates(), server.uploads.length]).toEqual([[['PENDING', 0, undefined]], 0])
  const [product] = app.processingProducts.value
  void app.submitImage(product!)
  void app.submitImage(product!)
  await settle()
  server.uploads[0]!.progress(40)
  expect(app.getStates()).toEqual([['UPLOADING', 40, undefined]])
  server.uploads[0]!.accept('a')
  await advanceTime(1000)
  expect([app.getStates(), server.statusRequests, server.uploads.length]).toEqual([
    [['ANALYZING', 71, undefined]],
    ['a'],
    1,
  ])
  server.getStatus = () => ({ status: 'SUCCEED', progress: 100 })
  await advanceTime(3000)
  server.getStatus = () => ({ status: 'COMPLETED', productId: 'p' })
  await advanceTime(3000)
  expect(product!.resultId).toBe('p')
  // after a restart, there are no further requests or toasts
  app = await startApp()
  await advanceTime(60_000)
  expect([app.getStates(), server.statusRequests.length]).toEqual([[['COMPLETED', 100, undefined]], 3])
})

test('removing a package aborts its upload, and a late response is ignored', async () => {
  await app.addPackagePhoto(photo())
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  app.removeProcessingProduct(product)
  expect(server.uploads[0]!.signal.aborted).toBe(true)
  server.uploads[0]!.accept('late')
  await advanceTime(10_000)
  expect([app.getStates(), server.statusRequests, (await startApp()).getStates()]).toEqual([[], [], []])
})

test('a failed upload shows the reason, and can be repeated days later', async () => {
  await app.addPackagePhoto(photo())
  void app.submitImage(app.processingProducts.value[0]!)
  await settle()
  server.uploads[0]!.fail('No answer')
  await settle()
  expect(app.processingProducts.value[0]!.trouble).toMatchObject({ reason: 'request.mayHaveArrived' })
  expect(app.getStates()).toEqual([['PENDING', 0, 'Upload failed']])
  await app.translator.setLocale('de')
  expect(app.getStates()).toEqual([['PENDING', 0, 'Hochladen fehlgeschlagen']])
  for (let n = 0; n < 12; n++) await app.addPackagePhoto(photo())
  await advanceTime(3 * 86_400_000)
  app = await startApp()
  const oldest = app.processingProducts.value[12]!
  expect([oldest.status, oldest.photo.size, oldest.image]).toEqual(['PENDING', 5, expect.stringMatching(/^blob:/)])
  void app.submitImage(oldest)
  await settle()
  server.uploads[1]!.accept('a')
  await advanceTime(2000)
  expect(oldest).toMatchObject({ status: 'ANALYZING', progress: 71 })
})

test('a photo is kept if the app is closed during its compression, and compressed after the restart', async () => {
  const { compress } = server
  server.compress = () => new Promise(() => {})
  void app.addPackagePhoto(photo())
  await settle()
  server.compress = compress
  app = await startApp()
  await settle()
  expect(app.processingProducts.value).toMatchObject([
    { status: 'PENDING', photo: { name: 'small.jpg' }, image: expect.stringMatching(/^blob:/) },
  ])
})

test('a completed scan that is deleted disappears from the list', async () => {
  const product = await startAnalysis()
  server.getStatus = () => ({ status: 'COMPLETED', productId: 'p' })
  await advanceTime(1000)
  expect(product.status).toBe('COMPLETED')
  const { deleteScan } = await import('./deleteScan')
  await deleteScan('p')
  expect(app.getStates()).toEqual([])
})

test('after a restart, uploads have failed and analyses continue, but not for another user', async () => {
  await startAnalysis()
  await advanceTime(10)
  await app.addPackagePhoto(photo())
  void app.submitImage(app.processingProducts.value[0]!)
  await settle()
  app.store.LOGOUT()
  app = await startApp('de')
  expect(app.getStates()).toEqual([
    ['PENDING', 0, 'Hochladen fehlgeschlagen'],
    ['ANALYZING', 100, undefined],
  ])
  await advanceTime(1000)
  expect(server.statusRequests).toEqual(['a'])
  app.store.SETUID(2)
  await settle()
  expect([app.getStates(), (await startApp()).getStates()]).toEqual([[], []])
})

test('packages wait for their user after a sign-out, and nothing is shown or sent meanwhile', async () => {
  const { shownToast } = await import('@/utils/screen/dialogs')
  const { signOut } = await import('@/services/account/signOut')
  await startAnalysis()
  await app.addPackagePhoto(photo())
  void app.submitImage(app.processingProducts.value[0]!)
  await settle()
  shownToast.value = undefined
  signOut()
  await advanceTime(0)
  server.uploads.at(-1)!.accept('b')
  await advanceTime(60_000)
  expect([shownToast.value, server.statusRequests]).toEqual([undefined, []])
  app = await startApp()
  expect(app.getStates()).toEqual([
    ['ANALYZING', 100, undefined],
    ['ANALYZING', 100, undefined],
  ])
  // "Delete my data"
  const { clearUserData } = await import('@/utils/storage/personal')
  clearUserData()
  await settle()
  expect([app.getStates(), (await startApp()).getStates()]).toEqual([[], []])
})

test('network errors do not end an analysis, but the third refused status request does', async () => {
  const product = await startAnalysis()
  const { RefusedError } = await import('@/utils/server/errors')
  server.getStatus = () => new Error('No network')
  await advanceTime(10 * 60_000)
  server.getStatus = () => new RefusedError('Busy')
  await advanceTime(6000)
  expect(product.status).toBe('ANALYZING')
  server.getStatus = () => ({ status: 'PENDING' })
  await advanceTime(3000)
  server.getStatus = () => new RefusedError('Busy')
  await advanceTime(3000)
  expect(product).toMatchObject({
    status: 'PENDING',
    trouble: { title: 'productscan.statusCheckFailed', message: 'Busy' },
  })
  server.statusRequests = []
  await advanceTime(60_000)
  expect(server.statusRequests).toEqual([])
})

test('polling stops when the session expires, and continues after the next sign-in', async () => {
  const product = await startAnalysis()
  server.getStatus = () => {
    app.store.LOGOUT()
    return { code: 410000, message: 'Please sign in again' }
  }
  await advanceTime(60_000)
  expect(server.statusRequests).toHaveLength(1)
  server.getStatus = () => ({ status: 'COMPLETED' })
  app.store.SETUID(1)
  app.store.LOGIN({ token: 'again' })
  await advanceTime(1000)
  expect(product).toMatchObject({ status: 'COMPLETED', resultId: 'a' })
})

test('an analysis times out half an hour after the upload, however old the photo is', async () => {
  await app.addPackagePhoto(photo())
  await advanceTime(3_600_000)
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  server.uploads[0]!.accept('a')
  await advanceTime(29 * 60_000)
  expect(product.status).toBe('ANALYZING')
  await advanceTime(63_000)
  expect(app.getStates()).toEqual([['PENDING', 0, 'Processing timeout']])
})

test('a failed analysis shows the reason from the server', async () => {
  const product = await startAnalysis()
  server.getStatus = () => ({ status: 'FAILED', result: { errorMessage: 'Blurred' } })
  await advanceTime(1000)
  expect(product).toMatchObject({
    status: 'FAILED',
    trouble: { title: 'productscan.analysisFailed', message: 'Blurred' },
  })
})

test('at most three analyses are polled at the same time, the oldest first', async () => {
  for (const taskId of ['a', 'b', 'c', 'd']) {
    await startAnalysis(taskId)
    await advanceTime(10)
  }
  const responses: (() => void)[] = []
  server.getStatus = () => new Promise<void>(resolve => responses.push(resolve))
  await advanceTime(30_000)
  expect(server.statusRequests).toEqual(['a', 'b', 'c'])
  responses.forEach(respond => respond())
  await advanceTime(0)
  expect(server.statusRequests).toEqual(['a', 'b', 'c', 'd'])
})
