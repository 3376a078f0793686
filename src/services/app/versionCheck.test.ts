import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { exitApp } from '@/platform/backKey'
import { send } from '@/platform/http'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import { openDialogs, shownToast } from '@/utils/screen/dialogs'
import { VersionChecker } from './versionCheck'

vi.mock('@/platform/http', async actual => ({ ...(await actual<object>()), send: vi.fn() }))
vi.mock('@/platform/opener', () => ({ openExternally: vi.fn() }))
vi.mock('@/platform/backKey', () => ({ exitApp: vi.fn() }))
vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: false }))

const mockRelease = (data: unknown) => vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 200, data } })
const NEWER = { latestVersionCode: 100700, updateDescription: 'Faster maps', downloadUrl: 'https://store.example/app' }

async function check(options = { checkInterval: 0 }) {
  await new VersionChecker(options).checkVersion()
  await vi.advanceTimersByTimeAsync(1000)
  const [dialog] = openDialogs.splice(0)
  return dialog?.kind === 'modal' ? dialog : undefined
}

beforeEach(() => {
  vi.useFakeTimers({ now: new Date('2027-01-01T08:00:00Z') })
  vi.clearAllMocks()
  vi.mocked(getSystemInfo).mockReturnValue({ platform: 'android' } as ReturnType<typeof getSystemInfo>)
  vi.mocked(openExternally).mockResolvedValue(true)
  storage.removeItem('lastVersionCheck')
})
afterEach(() => void vi.useRealTimers())

test.each<[unknown, boolean]>([
  [{ latestVersionCode: 100601 }, true],
  [{ latestVersionCode: '100700' }, true],
  [{ latestVersionCode: 100600 }, false],
  [{ latestVersionCode: 'soon' }, false],
  [{}, false],
])('the release %o is offered as an update: %s', async (release, isOffered) => {
  mockRelease(release)
  expect((await check()) !== undefined).toBe(isOffered)
  expect(storage.getItem('lastVersionCheck')).toBeTruthy()
})

test('an optional update can be postponed, a forced one cannot', async () => {
  mockRelease(NEWER)
  const dialog = await check()
  expect(dialog?.options).toMatchObject({ content: 'Faster maps', showCancel: true })
  dialog?.answer(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(openExternally).not.toHaveBeenCalled()

  // a dialog that cannot be rendered would block the app at every start
  mockRelease({ ...NEWER, updateDescription: { en: 'Faster maps' }, forceUpdate: true })
  const forced = await check()
  expect(forced?.options).toMatchObject({
    content: 'This version brings improvements and bug fixes.',
    showCancel: false,
  })
  forced?.answer(false)
  await vi.advanceTimersByTimeAsync(2999)
  expect(openExternally).toHaveBeenCalledWith(NEWER.downloadUrl, expect.anything())
  expect(exitApp).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(exitApp).toHaveBeenCalled()
})

test('if the download URL cannot be opened, an error is shown and the app stays open', async () => {
  mockRelease({ ...NEWER, downloadUrl: 'javascript:alert(1)' })
  vi.mocked(openExternally).mockResolvedValue(false)
  const dialog = await check()
  dialog?.answer(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(shownToast.value?.text).toBe('Something went wrong, please try again later')
  await vi.advanceTimersByTimeAsync(5000)
  expect(exitApp).not.toHaveBeenCalled()
})

test('updates are checked once a day, and again after a failure or if the clock is set back', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(send).mockRejectedValueOnce(new Error('busy'))
  const checker = new VersionChecker()
  await checker.checkVersion()
  mockRelease({})
  await checker.checkVersion()
  await checker.checkVersion()
  expect(send).toHaveBeenCalledTimes(2)
  await checker.checkVersion(true)
  expect(send).toHaveBeenCalledTimes(3)
  vi.setSystemTime(new Date('2026-01-01T08:00:00Z'))
  await checker.checkVersion()
  expect(send).toHaveBeenCalledTimes(4)
})
