import { beforeEach, expect, test, vi } from 'vitest'
import { copyText } from '@/platform/clipboard'
import { isAppInstalled, openExternally } from '@/platform/opener'
import { loadSharePlugin, shareWithApp, openShareSheet, getShareProviders, type ShareProvider, type ShareRequest } from '@/platform/share'
import { openDialogs, shownToast } from '@/utils/screen/dialogs'
import { executeShare } from './channels'
import type { ShareData } from './shareData'

vi.mock('@/platform/clipboard', () => ({ copyText: vi.fn() }))
vi.mock('@/platform/opener', () => ({ openExternally: vi.fn(), isAppInstalled: vi.fn() }))
vi.mock('@/platform/share', () => ({ loadSharePlugin: vi.fn(), shareWithApp: vi.fn(), openShareSheet: vi.fn(), getShareProviders: vi.fn(), SHARE_PLUGIN: 'Plugin' }))

const tour: ShareData = { title: 'Istanbul & more', content: 'Six days', url: 'https://tesmira.example/s/1', image: 'https://tesmira.example/1.jpg', type: 'link' }
const link = encodeURIComponent(tour.url)

const opened = () => vi.mocked(openExternally).mock.calls.map(([address]) => address)
const sent = () => vi.mocked(shareWithApp).mock.calls.map(([request]) => request)
const offer = (...providers: ShareProvider[]) => void vi.mocked(getShareProviders).mockResolvedValue(providers)
/** Waits for the results that other apps report. */
const settled = () => new Promise(resolve => setTimeout(resolve))

beforeEach(() => {
  vi.resetAllMocks()
  for (const method of ['log', 'warn'] as const) vi.spyOn(console, method).mockImplementation(() => {})
  vi.mocked(openExternally).mockResolvedValue(true)
  vi.mocked(shareWithApp).mockResolvedValue()
  offer()
  shownToast.value = undefined
  openDialogs.length = 0
})

test.each([
  ['whatsapp', `/send?text=Istanbul%20%26%20more%0A%0ASix%20days%0A%0A${link}`],
  ['telegram', `/share/url?url=${link}&text=Istanbul%20%26%20more%0A%0ASix%20days`],
  ['facebook', `/sharer/sharer.php?u=${link}`],
  ['twitter', `/intent/tweet?text=Istanbul%20%26%20more%20-%20Six%20days&url=${link}`],
  ['linkedin', `/sharing/share-offsite/?url=${link}`],
  ['threads', `/intent/post?text=Istanbul%20%26%20more%0A%0ASix%20days%0A%0A${link}`],
  ['snapchat', `/share?link=${link}`],
])('%s takes the share at its web address', async (id, address) => {
  expect(await executeShare(id, tour)).toBe(true)
  expect(opened()[0]!.replace(/^https:\/\/[^/]+/, '')).toBe(address)
  vi.mocked(openExternally).mockResolvedValue(false)
  await expect(executeShare(id, tour)).rejects.toThrow()
})

test('a copied link is told; a clipboard that refuses is not called a success', async () => {
  expect(await executeShare('copy', tour)).toBe(true)
  expect(copyText).toHaveBeenCalledWith('Istanbul & more\nSix days\nhttps://tesmira.example/s/1')
  vi.mocked(copyText).mockRejectedValue(new Error('NotAllowed'))
  expect(await executeShare('copy', tour)).toBe(false)
  expect(shownToast.value?.text).toBe('Copy failed')
  expect(await executeShare('copy', { ...tour, url: '' })).toBe(false)
  expect(shownToast.value?.text).toBe('No link to copy')
  expect(await executeShare('instagram', tour)).toBe(false)
  expect(shownToast.value?.text).toBe('Copy failed')
})

test('the system’s list of apps: when it fails the link is copied, when the user closes it nothing is, nor called a success', async () => {
  vi.mocked(openShareSheet).mockRejectedValue(new Error('Share canceled'))
  expect(await executeShare('more', tour)).toBe(false)
  await settled()
  expect(copyText).not.toHaveBeenCalled()
  expect(shownToast.value).toBeUndefined()
  vi.mocked(openShareSheet).mockResolvedValue()
  await executeShare('more', tour)
  await settled()
  expect(shownToast.value?.text).toBe('Shared successfully')
  vi.mocked(openShareSheet).mockRejectedValue(new Error('Share API not available in this browser'))
  await executeShare('no-such-app', tour)
  await settled()
  expect(shownToast.value?.text).toBe('Link copied')
})

test('without WeChat the user is asked to install it', async () => {
  await expect(executeShare('wechat', tour)).rejects.toThrow('WeChat cannot be reached')
  expect(openDialogs).toHaveLength(1)
  openDialogs[0]!.answer(true as never)
  await settled()
  expect(opened()[0]).toContain('wechat')
  expect(shareWithApp).not.toHaveBeenCalled()
})

test('WeChat gets a page in a chat, and a shorter one in Moments', async () => {
  offer('weixin')
  await executeShare('wechat', { ...tour, image: '' })
  await executeShare('wechat_moment', { ...tour, title: 'x'.repeat(40), content: 'y'.repeat(90) })
  const page = { provider: 'weixin', type: 0, href: tour.url }
  expect(sent()).toEqual([
    { ...page, scene: 'WXSceneSession', title: tour.title, summary: tour.content, imageUrl: '/static/share/wechat-share-thumb.png' },
    { ...page, scene: 'WXSceneTimeline', title: `${'x'.repeat(30)}...`, summary: `${'y'.repeat(80)}...`, imageUrl: tour.image },
  ])
})

test.each([
  [{ code: '-2' }, 'Sharing was cancelled', false],
  [{ errCode: -3 }, 'It could not be sent', true],
  [{ errMsg: 'share:fail cancel' }, 'Share cancelled', false],
  [{ code: -9 }, 'Share failed, please try again', true],
])('WeChat reports %j: %s; the link is shared instead of the picture: %j', async (error, shown, sharesLink) => {
  offer('weixin')
  vi.mocked(shareWithApp).mockRejectedValue(error)
  await executeShare('wechat', { ...tour, type: 'image' })
  await settled()
  expect(shownToast.value?.text).toBe(shown)
  expect(sent()).toEqual([
    { provider: 'weixin', scene: 'WXSceneSession', type: 2, imageUrl: tour.image },
    ...(sharesLink ? [expect.objectContaining({ type: 0, href: tour.url, imageUrl: '/static/share/wechat-share-thumb.png' } satisfies Partial<ShareRequest>)] : []),
  ])
})

test('TikTok: the share service first, then the plugin, then the clipboard and the app or its web site', async () => {
  offer('douyin')
  expect(await executeShare('tiktok', tour)).toBe(true)
  expect(sent()).toEqual([expect.objectContaining({ provider: 'douyin', type: 0, href: tour.url })])
  expect(loadSharePlugin).not.toHaveBeenCalled()

  offer()
  const share = vi.fn().mockResolvedValue({ code: 200 })
  vi.mocked(loadSharePlugin).mockReturnValue({ plugin: { share } })
  expect(await executeShare('tiktok', tour)).toBe(true)
  expect(copyText).not.toHaveBeenCalled()

  share.mockResolvedValue({ code: 500, message: 'busy' })
  expect(await executeShare('tiktok', tour)).toBe(false)
  expect(copyText).toHaveBeenCalledWith('Istanbul & more\n\nSix days\n\nhttps://tesmira.example/s/1')
  expect(opened()).toEqual(['https://www.tiktok.com'])
  expect(shownToast.value?.text).toBe('Content copied, you can paste in TikTok')

  vi.mocked(isAppInstalled).mockResolvedValue(true)
  vi.mocked(openExternally)
    .mockReset()
    .mockImplementation(async address => address === 'snssdk1233://')
  await executeShare('tiktok', tour)
  expect(opened()).toEqual(['tiktok://', 'snssdk1233://'])
})
