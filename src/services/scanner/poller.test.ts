import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadStorage } from '@/platform/storage'

/** The server's next responses, and the requests it has received. */
const server = {
  uploads: [] as { tempId: string; signal: AbortSignal; progress: (percent: number) => void; accept: (taskId: string) => void; fail: (why: unknown) => void }[],
  asked: [] as string[],
  makesSmall: async (photo: File) => new File([photo], 'small.jpg', { type: 'image/jpeg' }),
  says: (_taskId: string): unknown => ({ status: 'PROCESSING', progress: 41 }),
}
vi.mock('@/api/scanner', () => ({
  uploadPackage: (_photo: File, tempId: string, { signal, onProgress }: any) =>
    new Promise((accept, fail) => {
      signal.addEventListener('abort', () => fail(new DOMException('Aborted', 'AbortError')))
      server.uploads.push({ tempId, signal, accept, fail, progress: progress => onProgress({ progress }) })
    }),
  deleteProduct: async () => {},
  getTaskStatus: async (taskId: string) => {
    server.asked.push(taskId)
    const data = (await server.says(taskId)) ?? {}
    if (data instanceof Error) throw data
    return { code: 200, data }
  },
}))
vi.mock('@/utils/form/compressImage', () => ({ compressImage: (photo: File) => server.makesSmall(photo) }))

/** Simulates an app start with the stored data. */
async function start() {
  vi.resetModules()
  setActivePinia(createPinia())
  const { useAppStore } = await import('@/store/app')
  const store = useAppStore()
  store.LOGIN({ token: 'signed in' })
  store.SETUID(1)
  const list = await import('./processingProducts')
  await import('./poller')
  await list.restoringProducts
  return { store, ...list, shown: () => list.processingProducts.value.map(({ status, progress, trouble }) => [status, progress, trouble?.title]) }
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

let app: Awaited<ReturnType<typeof start>>
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], now: new Date('2027-01-01T08:00:00Z') })
  await loadStorage()
  Object.assign(server, { uploads: [], asked: [], says: () => ({ status: 'PROCESSING', progress: 41 }) })
  app = await start()
})
afterEach(async () => {
  app.processingProducts.value.forEach(app.removeProcessingProduct)
  await settle()
  vi.useRealTimers()
})

/** Adds a package that the server is analyzing. */
async function running(taskId = 'a') {
  await app.addPackagePhoto(photo())
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  server.uploads.at(-1)!.accept(taskId)
  await settle()
  return product
}

test('a package waits for its user, is sent once, and is followed to its end', async () => {
  await app.addPackagePhoto(photo())
  await advanceTime(60_000)
  expect([app.shown(), server.uploads.length]).toEqual([[['PENDING', 0, undefined]], 0])
  const [product] = app.processingProducts.value
  void app.submitImage(product!)
  void app.submitImage(product!)
  await settle()
  server.uploads[0]!.progress(40)
  expect(app.shown()).toEqual([['UPLOADING', 40, undefined]])
  server.uploads[0]!.accept('a')
  await advanceTime(1000)
  expect([app.shown(), server.asked, server.uploads.length]).toEqual([[['ANALYZING', 71, undefined]], ['a'], 1])
  server.says = () => ({ status: 'SUCCEED', progress: 100 })
  await advanceTime(3000)
  server.says = () => ({ status: 'COMPLETED', productId: 'p' })
  await advanceTime(3000)
  expect(product!.resultId).toBe('p')
  // after a restart, there are no further requests or toasts
  app = await start()
  await advanceTime(60_000)
  expect([app.shown(), server.asked.length]).toEqual([[['COMPLETED', 100, undefined]], 3])
})

test('a cancelled upload is given up, and its late outcome changes nothing', async () => {
  await app.addPackagePhoto(photo())
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  app.removeProcessingProduct(product)
  expect(server.uploads[0]!.signal.aborted).toBe(true)
  server.uploads[0]!.accept('late')
  await advanceTime(10_000)
  expect([app.shown(), server.asked, (await start()).shown()]).toEqual([[], [], []])
})

test('a failed upload waits again and says why, however old the photo is and however many are newer', async () => {
  await app.addPackagePhoto(photo())
  void app.submitImage(app.processingProducts.value[0]!)
  await settle()
  server.uploads[0]!.fail('No network')
  await settle()
  expect(app.processingProducts.value[0]!.trouble).toEqual({ title: 'Upload failed', reason: 'No network' })
  for (let n = 0; n < 12; n++) await app.addPackagePhoto(photo())
  await advanceTime(3 * 86_400_000)
  app = await start()
  const oldest = app.processingProducts.value[12]!
  expect([oldest.status, oldest.photo.size, oldest.image]).toEqual(['PENDING', 5, expect.stringMatching(/^blob:/)])
  void app.submitImage(oldest)
  await settle()
  server.uploads[1]!.accept('a')
  await advanceTime(2000)
  expect(oldest).toMatchObject({ status: 'ANALYZING', progress: 71 })
})

test('a photo outlives an app that is closed at once, and is still made smaller before it is sent', async () => {
  const { makesSmall } = server
  server.makesSmall = () => new Promise(() => {})
  void app.addPackagePhoto(photo())
  await settle()
  server.makesSmall = makesSmall
  app = await start()
  await settle()
  expect(app.processingProducts.value).toMatchObject([{ status: 'PENDING', photo: { name: 'small.jpg' }, image: expect.stringMatching(/^blob:/) }])
})

test('a scan that was deleted right after its end leaves the list', async () => {
  const product = await running()
  server.says = () => ({ status: 'COMPLETED', productId: 'p' })
  await advanceTime(1000)
  expect(product.status).toBe('COMPLETED')
  const { deleteScan } = await import('./deleteScan')
  await deleteScan('p')
  expect(app.shown()).toEqual([])
})

test('an upload that the app did not survive waits again, an analysis is followed on, and another user finds neither', async () => {
  await running()
  await advanceTime(10)
  await app.addPackagePhoto(photo())
  void app.submitImage(app.processingProducts.value[0]!)
  await settle()
  // as after compressing the photo once more for a slow network
  void app.storeProcessingProduct(app.processingProducts.value[0]!)
  await settle()
  app.store.LOGOUT()
  app = await start()
  expect(app.shown()).toEqual([
    ['PENDING', 0, undefined],
    ['ANALYZING', 100, undefined],
  ])
  await advanceTime(1000)
  expect(server.asked).toEqual(['a'])
  app.store.SETUID(2)
  await settle()
  expect([app.shown(), (await start()).shown()]).toEqual([[], []])
})

test('without network a scan runs on; the third refusal by the server ends it, and the photo waits', async () => {
  const product = await running()
  const { RefusedError } = await import('@/utils/server/errors')
  server.says = () => new Error('No network')
  await advanceTime(10 * 60_000)
  server.says = () => new RefusedError('Busy')
  await advanceTime(6000)
  expect(product.status).toBe('ANALYZING')
  server.says = () => ({ status: 'PENDING' })
  await advanceTime(3000)
  server.says = () => new RefusedError('Busy')
  await advanceTime(3000)
  expect(product).toMatchObject({ status: 'PENDING', trouble: { title: 'Status check failed', reason: 'Busy' } })
  server.asked = []
  await advanceTime(60_000)
  expect(server.asked).toEqual([])
})

test('questions rest from the end of a sign-in until the next one', async () => {
  const product = await running()
  server.says = () => {
    app.store.LOGOUT()
    return { code: 410000, message: 'Please sign in again' }
  }
  await advanceTime(60_000)
  expect(server.asked).toHaveLength(1)
  server.says = () => ({ status: 'COMPLETED' })
  app.store.SETUID(1)
  app.store.LOGIN({ token: 'again' })
  await advanceTime(1000)
  expect(product).toMatchObject({ status: 'COMPLETED', resultId: 'a' })
})

test('the half hour begins with the upload, and only a scan that still runs then is given up', async () => {
  await app.addPackagePhoto(photo())
  await advanceTime(3_600_000)
  const product = app.processingProducts.value[0]!
  void app.submitImage(product)
  await settle()
  server.uploads[0]!.accept('a')
  await advanceTime(29 * 60_000)
  expect(product.status).toBe('ANALYZING')
  await advanceTime(63_000)
  expect(product).toMatchObject({ status: 'PENDING', trouble: { title: 'Processing timeout' } })
})

test('a photo that the server cannot read fails with its reason', async () => {
  const product = await running()
  server.says = () => ({ status: 'FAILED', result: { errorMessage: 'Blurred' } })
  await advanceTime(1000)
  expect(product).toMatchObject({ status: 'FAILED', trouble: { title: 'Analysis failed', reason: 'Blurred' } })
})

test('of many scans three are asked for at a time, the oldest first, and none twice at once', async () => {
  for (const taskId of ['a', 'b', 'c', 'd']) {
    await running(taskId)
    await advanceTime(10)
  }
  const answers: (() => void)[] = []
  server.says = () => new Promise<void>(resolve => answers.push(resolve))
  await advanceTime(30_000)
  expect(server.asked).toEqual(['a', 'b', 'c'])
  answers.forEach(answer => answer())
  await advanceTime(0)
  expect(server.asked).toEqual(['a', 'b', 'c', 'd'])
})
