import { beforeEach, expect, test, vi } from 'vitest'
import { createShareableFile, openShareSheet } from '@/platform/share'
import { showToast } from '@/utils/screen/dialogs'
import { shareNatively } from './share'

vi.mock('@/platform/share', async actual => ({
  ...(await actual<object>()),
  openShareSheet: vi.fn(),
  createShareableFile: vi.fn(),
}))
vi.mock('@/platform/system', async actual => ({
  ...(await actual<object>()),
  getSystemInfo: () => ({ platform: 'android' }),
}))
vi.mock('@/utils/screen/dialogs', async actual => ({ ...(await actual<object>()), showToast: vi.fn() }))

const post = {
  title: 'Sunrise',
  content: 'At four',
  url: 'https://tesmira.example/p/1',
  image: 'https://cdn.example/1.jpg',
  type: 'travel_post',
  id: 1,
}
const getSharedFiles = () => vi.mocked(openShareSheet).mock.calls.map(([{ files }]) => files)

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.mocked(openShareSheet).mockReset()
  vi.mocked(showToast).mockReset()
  vi.mocked(createShareableFile).mockResolvedValue('file:///cache/1.jpg')
})

test('shows the success message only after the phone has shared the post', async () => {
  let finishSharing = () => {}
  vi.mocked(openShareSheet).mockReturnValue(new Promise(resolve => (finishSharing = resolve)))
  const sharing = shareNatively(post)
  await vi.waitFor(() => expect(getSharedFiles()).toEqual([['file:///cache/1.jpg']]))
  expect(showToast).not.toHaveBeenCalled()
  finishSharing()
  expect(await sharing).toBe(true)
  expect(showToast).toHaveBeenCalledOnce()
})

test.each([
  [
    'the share sheet is not opened again after the user cancels',
    [new Error('Share canceled')],
    true,
    [['file:///cache/1.jpg']],
  ],
  [
    'the post is shared without its image if the phone cannot share files',
    [new Error('No app')],
    true,
    [['file:///cache/1.jpg'], undefined],
  ],
  [
    '`shareNatively` returns false if the phone has no share sheet',
    [new Error('No app'), new Error('No app')],
    false,
    [['file:///cache/1.jpg'], undefined],
  ],
])('%s', async (_, errors, expectedResult, expectedFiles) => {
  for (const error of errors) vi.mocked(openShareSheet).mockRejectedValueOnce(error)
  expect(await shareNatively(post)).toBe(expectedResult)
  expect(getSharedFiles()).toEqual(expectedFiles)
  expect(vi.mocked(showToast).mock.calls.length).toBe(expectedResult && expectedFiles.length > 1 ? 1 : 0)
})
