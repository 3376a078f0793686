import { beforeEach, expect, test, vi } from 'vitest'
import { canOpenApp } from '@/platform/opener'
import { getSystemInfo, type SystemInfo } from '@/platform/system'
import { storage } from '@/utils/storage/cache'
import {
  checkAppleLoginSupport,
  getDeviceId,
  getUniversalAppInfo,
  isGoogleAuthSupported,
} from '@/utils/storage/deviceUtils'
import { aesEncrypt, encryptData, createAppDataHeaders } from './signedHeader'

vi.mock('@/platform/system', () => ({ getSystemInfo: vi.fn(), isNativeApp: false }))
vi.mock('@/platform/opener', () => ({ canOpenApp: vi.fn(async () => false) }))

const phone = (info: Partial<SystemInfo>) =>
  vi.mocked(getSystemInfo).mockReturnValue({ platform: 'h5', system: '', ...info } as SystemInfo)
beforeEach(() => void phone({}))

test('texts are encrypted as the backend expects, even if their length is a multiple of the block size', () => {
  // created with: openssl enc -aes-256-ecb -a
  expect(aesEncrypt('tesmira|ios|1.6.', 'TesmiraSandboxSharedKey000000001')).toBe(
    '+5Ty9fN3DsxdGjSyr2ez/AiuRF1gdDXvs4BS00WI8mQ=',
  )
  expect(encryptData('tesmira|ios|1.6.')).toBe('-5Ty9fN3DsxdGjSyr2ez_AiuRF1gdDXvs4BS00WI8mQ')
  expect(aesEncrypt('نص عربي', 'TesmiraSandboxSharedKey000000001')).toBe('5E3f1/LYD3VFFbyvvpqdWg==')
})

test('the signed header contains the version of the installed app, or of the build in browsers', () => {
  vi.spyOn(Date, 'now').mockReturnValue(1798761600000)
  storage.setItem('deviceId', 'kept')
  expect(createAppDataHeaders()).toEqual({
    'X-App-Data': encryptData('tesmira|h5|1.6.0|100600|1798761600000|kept'),
    REQUEST_TIME: '1798761600000',
  })
  phone({ platform: 'ios', appVersion: '1.7.2', appVersionCode: '100702', deviceId: 'A-1' })
  expect(createAppDataHeaders()['X-App-Data']).toBe(encryptData('tesmira|ios|1.7.2|100702|1798761600000|A-1'))
})

test('a device without its own identifier generates and stores one', () => {
  storage.removeItem('deviceId')
  const made = getDeviceId()
  expect(made).toMatch(/^[0-9A-F]{12}4[0-9A-F]{3}[89AB][0-9A-F]{15}$/)
  expect(getDeviceId()).toBe(made)
  phone({ deviceId: 'own' })
  expect(getDeviceId()).toBe('own')
  expect(storage.getItem('deviceId')).toBe(made)
})

test('sign-in with Apple and Google is only available on supported phones', async () => {
  const apple = async (platform: string, system: string) => (phone({ platform, system }), checkAppleLoginSupport())
  expect([
    await apple('ios', 'iOS 12.5'),
    await apple('ios', 'iOS 13.0'),
    await apple('iOS', 'iOS 17.2.1'),
    await apple('android', 'Android 14'),
    await apple('ios', ''),
  ]).toEqual([false, true, true, false, false])
  const google = (platform: string, brand: string) => isGoogleAuthSupported(platform, brand)
  expect([
    await google('android', 'Xiaomi'),
    await google('android', 'unknown'),
    await google('android', 'huawei'),
    await google('ios', ''),
    await google('harmonyos', 'samsung'),
  ]).toEqual([true, true, false, true, false])
  // Google Play services count, whatever the brand
  vi.mocked(canOpenApp).mockResolvedValueOnce(true).mockRejectedValueOnce(new Error('No plugin'))
  expect([await google('android', 'TECNO'), await google('android', 'TECNO')]).toEqual([true, false])
  phone({ platform: '' })
  expect(await getUniversalAppInfo()).toMatchObject({ platform: 'h5', appVersion: '' })
})
