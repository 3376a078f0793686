import { beforeEach, expect, test, vi } from 'vitest'
import { copyText } from '@/platform/clipboard'
import { isAppInstalled, openExternally } from '@/platform/opener'
import {
  loadSharePlugin,
  shareWithApp,
  openShareSheet,
  getShareProviders,
  type ShareProvider,
  type ShareRequest,
} from '@/platform/share'
import { getSystemInfo, type SystemInfo } from '@/platform/system'
import { openDialogs, shownToast } from '@/utils/screen/dialogs'
import { executeShare } from './channels'
import type { ShareData } from './shareData'

vi.mock('@/platform/clipboard', () => ({ copyText: vi.fn() }))
vi.mock('@/platform/opener', () => ({ openExternally: vi.fn(), isAppInstalled: vi.fn() }))
vi.mock('@/platform/system', () => ({ isNativeApp: false, getSystemInfo: vi.fn() }))
vi.mock('@/platform/share', () => ({
  loadSharePlugin: vi.fn(),
  shareWithApp: vi.fn(),
  openShareSheet: vi.fn(),
  getShareProviders: vi.fn(),
  SHARE_PLUGIN: 'Plugin',
}))

const shareData: ShareData = {
  title: 'Istanbul & more',
  content: 'Six days',
  url: 'https://tesmira.example/s/1',
  image: 'https://tesmira.example/1.jpg',
  type: 'link',
}
const encodedUrl = encodeURIComponent(shareData.url)

const getOpenedUrls = () => vi.mocked(openExternally).mock.calls.map(([url]) => url)
const getShareRequests = () => vi.mocked(shareWithApp).mock.calls.map(([request]) => request)
const mockPlatform = (platform: string) =>
  void vi.mocked(getSystemInfo).mockReturnValue({ platform, language: 'en-US' } as SystemInfo)
const mockProviders = (...providers: ShareProvider[]) => void vi.mocked(getShareProviders).mockResolvedValue(providers)
/** Waits for the results that other apps report. */
const waitForResults = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  vi.resetAllMocks()
  for (const method of ['log', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  vi.mocked(openExternally).mockResolvedValue(true)
  vi.mocked(shareWithApp).mockResolvedValue()
  mockPlatform('ios')
  mockProviders()
  shownToast.value = undefined
  openDialogs.length = 0
})

test.each([
  ['whatsapp', `/send?text=Istanbul%20%26%20more%0A%0ASix%20days%0A%0A${encodedUrl}`],
  ['telegram', `/share/url?url=${encodedUrl}&text=Istanbul%20%26%20more%0A%0ASix%20days`],
  ['facebook', `/sharer/sharer.php?u=${encodedUrl}`],
  ['twitter', `/intent/tweet?text=Istanbul%20%26%20more%20-%20Six%20days&url=${encodedUrl}`],
  ['linkedin', `/sharing/share-offsite/?url=${encodedUrl}`],
  ['threads', `/intent/post?text=Istanbul%20%26%20more%0A%0ASix%20days%0A%0A${encodedUrl}`],
  ['snapchat', `/share?link=${encodedUrl}`],
])('sharing to %s opens its web page, and throws if that fails', async (id, expectedPath) => {
  expect(await executeShare(id, shareData)).toBe(true)
  expect(getOpenedUrls()[0]!.replace(/^https:\/\/[^/]+/, '')).toBe(expectedPath)
  vi.mocked(openExternally).mockResolvedValue(false)
  await expect(executeShare(id, shareData)).rejects.toThrow()
})

test('copying includes title, text and link, and fails without a link or access to the clipboard', async () => {
  expect(await executeShare('copy', shareData)).toBe(true)
  expect(copyText).toHaveBeenCalledWith('Istanbul & more\nSix days\nhttps://tesmira.example/s/1')
  vi.mocked(copyText).mockRejectedValue(new Error('NotAllowed'))
  expect(await executeShare('copy', shareData)).toBe(false)
  expect(shownToast.value?.text).toBe('Copy failed')
  expect(await executeShare('copy', { ...shareData, url: '' })).toBe(false)
  expect(shownToast.value?.text).toBe('No link to copy')
  expect(await executeShare('instagram', shareData)).toBe(false)
  expect(shownToast.value?.text).toBe('Copy failed')
})

test('the link is copied if the phone’s share menu fails, but not if the user closes it', async () => {
  vi.mocked(openShareSheet).mockRejectedValue(new Error('Share canceled'))
  expect(await executeShare('more', shareData)).toBe(false)
  await waitForResults()
  expect(copyText).not.toHaveBeenCalled()
  expect(shownToast.value).toBeUndefined()
  vi.mocked(openShareSheet).mockResolvedValue()
  await executeShare('more', shareData)
  await waitForResults()
  expect(shownToast.value?.text).toBe('Shared successfully')
  vi.mocked(openShareSheet).mockRejectedValue(new Error('Share API not available in this browser'))
  await executeShare('no-such-app', shareData)
  await waitForResults()
  expect(shownToast.value?.text).toBe('Link copied')
})

test('the phone’s share menu gets title, text and link; on Android all in the text, because apps ignore the title', async () => {
  vi.mocked(openShareSheet).mockResolvedValue()
  await executeShare('more', shareData)
  mockPlatform('android')
  await executeShare('more', shareData)
  const { title, content, url } = shareData
  expect(vi.mocked(openShareSheet).mock.calls).toEqual([
    [{ title, text: content, url }],
    [{ title, text: `${title}\n\n${content}\n\n${url}` }],
  ])
})

test('if WeChat is not installed, the user is asked to install it', async () => {
  await expect(executeShare('wechat', shareData)).rejects.toThrow('WeChat cannot be reached')
  expect(openDialogs).toHaveLength(1)
  openDialogs[0]!.answer(true as never)
  await waitForResults()
  expect(getOpenedUrls()[0]).toContain('wechat')
  expect(shareWithApp).not.toHaveBeenCalled()
})

test('WeChat gets a link with title and text, which are shortened for Moments', async () => {
  mockProviders('weixin')
  await executeShare('wechat', { ...shareData, image: '' })
  await executeShare('wechat_moment', { ...shareData, title: 'x'.repeat(40), content: 'y'.repeat(90) })
  const linkRequest = { provider: 'weixin', type: 0, href: shareData.url }
  expect(getShareRequests()).toEqual([
    {
      ...linkRequest,
      scene: 'WXSceneSession',
      title: shareData.title,
      summary: shareData.content,
      imageUrl: '/static/share/wechat-share-thumb.png',
    },
    {
      ...linkRequest,
      scene: 'WXSceneTimeline',
      title: `${'x'.repeat(30)}...`,
      summary: `${'y'.repeat(80)}...`,
      imageUrl: shareData.image,
    },
  ])
})

test.each([
  [{ code: '-2' }, 'Sharing was cancelled', false],
  [{ errCode: -3 }, 'It could not be sent', true],
  [{ errMsg: 'share:fail cancel' }, 'Share cancelled', false],
  [{ code: -9 }, 'Share failed, please try again', true],
])(
  'after the WeChat error %j, the toast is "%s" and the link is shared instead of the picture: %j',
  async (error, expectedToast, sharesLink) => {
    mockProviders('weixin')
    vi.mocked(shareWithApp).mockRejectedValue(error)
    await executeShare('wechat', { ...shareData, type: 'image' })
    await waitForResults()
    expect(shownToast.value?.text).toBe(expectedToast)
    expect(getShareRequests()).toEqual([
      { provider: 'weixin', scene: 'WXSceneSession', type: 2, imageUrl: shareData.image },
      ...(sharesLink
        ? [
            expect.objectContaining({
              type: 0,
              href: shareData.url,
              imageUrl: '/static/share/wechat-share-thumb.png',
            } satisfies Partial<ShareRequest>),
          ]
        : []),
    ])
  },
)

test('sharing to TikTok tries the share service, then the plugin, then copies the text and opens TikTok', async () => {
  mockProviders('douyin')
  expect(await executeShare('tiktok', shareData)).toBe(true)
  expect(getShareRequests()).toEqual([expect.objectContaining({ provider: 'douyin', type: 0, href: shareData.url })])
  expect(loadSharePlugin).not.toHaveBeenCalled()

  mockProviders()
  const share = vi.fn().mockResolvedValue({ code: 200 })
  vi.mocked(loadSharePlugin).mockReturnValue({ plugin: { share } })
  expect(await executeShare('tiktok', shareData)).toBe(true)
  expect(copyText).not.toHaveBeenCalled()

  share.mockResolvedValue({ code: 500, message: 'busy' })
  expect(await executeShare('tiktok', shareData)).toBe(false)
  expect(copyText).toHaveBeenCalledWith('Istanbul & more\n\nSix days\n\nhttps://tesmira.example/s/1')
  expect(getOpenedUrls()).toEqual(['https://www.tiktok.com'])
  expect(shownToast.value?.text).toBe('Content copied, you can paste in TikTok')

  vi.mocked(isAppInstalled).mockResolvedValue(true)
  vi.mocked(openExternally)
    .mockReset()
    .mockImplementation(async url => url === 'snssdk1233://')
  await executeShare('tiktok', shareData)
  expect(getOpenedUrls()).toEqual(['tiktok://', 'snssdk1233://'])
})
