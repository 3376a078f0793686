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

const mockVersion = (data: unknown) => vi.mocked(send).mockResolvedValue({ status: 200, body: { code: 200, data } })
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
])('%o is offered: %s', async (record, offered) => {
  mockVersion(record)
  expect((await check()) !== undefined).toBe(offered)
  expect(storage.getItem('lastVersionCheck')).toBeTruthy()
})

test('an update can wait, a forced one cannot', async () => {
  mockVersion(NEWER)
  const dialog = await check()
  expect(dialog?.options).toMatchObject({ content: 'Faster maps', showCancel: true })
  dialog?.answer(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(openExternally).not.toHaveBeenCalled()

  // a dialog that cannot be rendered would block the app at every start
  mockVersion({ ...NEWER, updateDescription: { en: 'Faster maps' }, forceUpdate: true })
  const forced = await check()
  expect(forced?.options).toMatchObject({ content: 'This version brings improvements and bug fixes.', showCancel: false })
  forced?.answer(false)
  await vi.advanceTimersByTimeAsync(2999)
  expect(openExternally).toHaveBeenCalledWith(NEWER.downloadUrl, expect.anything())
  expect(exitApp).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(exitApp).toHaveBeenCalled()
})

test('an address that does not open leaves the app running, and says so', async () => {
  mockVersion({ ...NEWER, downloadUrl: 'javascript:alert(1)' })
  vi.mocked(openExternally).mockResolvedValue(false)
  const dialog = await check()
  dialog?.answer(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(shownToast.value?.text).toBe('Something went wrong, please try again later')
  await vi.advanceTimersByTimeAsync(5000)
  expect(exitApp).not.toHaveBeenCalled()
})

test('one check a day, whatever happens to the clock; a failed one does not count', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.mocked(send).mockRejectedValueOnce(new Error('busy'))
  const daily = new VersionChecker()
  await daily.checkVersion()
  mockVersion({})
  await daily.checkVersion()
  await daily.checkVersion()
  expect(send).toHaveBeenCalledTimes(2)
  await daily.checkVersion(true)
  expect(send).toHaveBeenCalledTimes(3)
  vi.setSystemTime(new Date('2026-01-01T08:00:00Z'))
  await daily.checkVersion()
  expect(send).toHaveBeenCalledTimes(4)
})
