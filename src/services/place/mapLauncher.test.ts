import { expect, test, vi } from 'vitest'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { openDialogs } from '@/utils/screen/dialogs'
import { buildMapLinks, openMap } from './mapLauncher'

vi.mock('@/platform/opener', () => ({ openExternally: vi.fn() }))
vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: true }))

const mockPlatform = (platform: string) =>
  vi.mocked(getSystemInfo).mockReturnValue({ platform } as ReturnType<typeof getSystemInfo>)
const getOpenedUrls = () => vi.mocked(openExternally).mock.calls.map(([url]) => url.split('?')[0])

async function openMapAndChoose(value: string | undefined) {
  vi.mocked(openExternally).mockClear()
  const openingMap = openMap(34.26, 108.94)
  const sheet = openDialogs[0]
  if (sheet?.kind !== 'actionSheet') throw new Error('No sheet')
  const offeredApps = sheet.options.choices.map(choice => choice.value)
  sheet.answer(value)
  await openingMap
  return offeredApps
}

test('each map app gets the position in its own coordinate system', () => {
  const { amap, baidu, google, apple } = buildMapLinks(34.26, 108.94, 'Bell & Drum', false)
  expect(amap).toMatch(
    /^androidamap:\/\/viewMap\?sourceApplication=MyApp&poiname=Bell%20%26%20Drum&lat=34\.258\d+&lon=108\.944\d+$/,
  )
  expect(baidu).toMatch(
    /^baidumap:\/\/map\/marker\?location=34\.264\d+%2C108\.951\d+&title=Bell%20%26%20Drum&coord_type=bd09$/,
  )
  expect(google).toMatch(/\?api=1&query=34\.258\d+%2C108\.944\d+$/)
  expect(apple).toMatch(/\?ll=34\.258\d+%2C108\.944\d+&q=Bell%20%26%20Drum$/)
})

test('the offered map apps depend on the platform, and Google Maps replaces a missing app on Android', async () => {
  mockPlatform('ios')
  vi.mocked(openExternally).mockResolvedValue(true)
  expect(await openMapAndChoose('amap')).toEqual(['apple', 'amap', 'baidu'])
  expect(getOpenedUrls()).toEqual(['iosamap://viewMap'])

  mockPlatform('android')
  vi.mocked(openExternally).mockResolvedValueOnce(false)
  expect(await openMapAndChoose('baidu')).toEqual(['amap', 'baidu', 'google'])
  expect(getOpenedUrls()).toEqual(['baidumap://map/marker', 'https://www.google.com/maps/search/'])
  await openMapAndChoose(undefined)
  expect(getOpenedUrls()).toEqual([])
})
