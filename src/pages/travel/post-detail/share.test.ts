import { beforeEach, expect, test, vi } from 'vitest'
import { createShareableFile, openShareSheet } from '@/platform/share'
import { showToast } from '@/utils/screen/dialogs'
import { shareByPhone } from './share'

vi.mock('@/platform/share', async actual => ({ ...(await actual<object>()), openShareSheet: vi.fn(), createShareableFile: vi.fn() }))
vi.mock('@/platform/system', async actual => ({ ...(await actual<object>()), getSystemInfo: () => ({ platform: 'android' }) }))
vi.mock('@/utils/screen/dialogs', async actual => ({ ...(await actual<object>()), showToast: vi.fn() }))

const post = { title: 'Sunrise', content: 'At four', url: 'https://tesmira.example/p/1', image: 'https://cdn.example/1.jpg', type: 'travel_post', id: 1 }
const offered = () => vi.mocked(openShareSheet).mock.calls.map(([{ files }]) => files)

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.mocked(openShareSheet).mockReset()
  vi.mocked(showToast).mockReset()
  vi.mocked(createShareableFile).mockResolvedValue('file:///cache/1.jpg')
})

test('a post is shared once the phone says so', async () => {
  let answer = () => {}
  vi.mocked(openShareSheet).mockReturnValue(new Promise(resolve => (answer = resolve)))
  const sharing = shareByPhone(post)
  await vi.waitFor(() => expect(offered()).toEqual([['file:///cache/1.jpg']]))
  expect(showToast).not.toHaveBeenCalled()
  answer()
  expect(await sharing).toBe(true)
  expect(showToast).toHaveBeenCalledOnce()
})

test.each([
  ['the user closes the list', [new Error('Share canceled')], true, [['file:///cache/1.jpg']]],
  ['the phone takes no pictures', [new Error('No app')], true, [['file:///cache/1.jpg'], undefined]],
  ['the phone has no list', [new Error('No app'), new Error('No app')], false, [['file:///cache/1.jpg'], undefined]],
])('when %s', async (_, failures, isOver, lists) => {
  for (const failure of failures) vi.mocked(openShareSheet).mockRejectedValueOnce(failure)
  expect(await shareByPhone(post)).toBe(isOver)
  expect(offered()).toEqual(lists)
  expect(vi.mocked(showToast).mock.calls.length).toBe(isOver && lists.length > 1 ? 1 : 0)
})
