import { expect, test, vi } from 'vitest'
import { openExternally } from '@/platform/opener'
import { getSystemInfo } from '@/platform/system'
import { openDialogs } from '@/utils/screen/dialogs'
import { buildMapLinks, openMap } from './mapLauncher'

vi.mock('@/platform/opener', () => ({ openExternally: vi.fn() }))
vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: true }))

const phone = (platform: string) => vi.mocked(getSystemInfo).mockReturnValue({ platform } as ReturnType<typeof getSystemInfo>)
const opened = () => vi.mocked(openExternally).mock.calls.map(([address]) => address.split('?')[0])

async function choose(value: string | undefined) {
  vi.mocked(openExternally).mockClear()
  const done = openMap(34.26, 108.94)
  const sheet = openDialogs[0]
  if (sheet?.kind !== 'actionSheet') throw new Error('No sheet')
  const offered = sheet.options.choices.map(choice => choice.value)
  sheet.answer(value)
  await done
  return offered
}

test('each map app gets the point in its own coordinates', () => {
  const { amap, baidu, google, apple } = buildMapLinks(34.26, 108.94, 'Bell & Drum', false)
  expect(amap).toMatch(/^androidamap:\/\/viewMap\?sourceApplication=MyApp&poiname=Bell%20%26%20Drum&lat=34\.258\d+&lon=108\.944\d+$/)
  expect(baidu).toMatch(/^baidumap:\/\/map\/marker\?location=34\.264\d+%2C108\.951\d+&title=Bell%20%26%20Drum&coord_type=bd09$/)
  expect(google).toMatch(/\?api=1&query=34\.258\d+%2C108\.944\d+$/)
  expect(apple).toMatch(/\?ll=34\.258\d+%2C108\.944\d+&q=Bell%20%26%20Drum$/)
})

test('the phone decides which apps are offered; a missing one gives way to the web', async () => {
  phone('ios')
  vi.mocked(openExternally).mockResolvedValue(true)
  expect(await choose('amap')).toEqual(['apple', 'amap', 'baidu'])
  expect(opened()).toEqual(['iosamap://viewMap'])

  phone('android')
  vi.mocked(openExternally).mockResolvedValueOnce(false)
  expect(await choose('baidu')).toEqual(['amap', 'baidu', 'google'])
  expect(opened()).toEqual(['baidumap://map/marker', 'https://www.google.com/maps/search/'])
  await choose(undefined)
  expect(opened()).toEqual([])
})
