import { canOpenApp } from '@/platform/opener'
import { isNativeApp, getSystemInfo } from '@/platform/system'
import { storage } from './cache'

/** Creates an id of 32 upper-case hexadecimal digits in the pattern of a version-4 UUID. */
export const createDeviceId = () =>
  Array.from({ length: 32 }, (_, position) => {
    const randomDigit = Math.floor(Math.random() * 16)
    const digit = position === 12 ? 4 : position === 16 ? (randomDigit & 3) + 8 : randomDigit
    return digit.toString(16)
  })
    .join('')
    .toUpperCase()

/** Returns the phone's own identifier, or a generated one that is stored. */
export function getDeviceId(): string {
  const systemId = getSystemInfo().deviceId
  if (systemId) return systemId
  const storedId = storage.getItem('deviceId')
  if (storedId && typeof storedId === 'string') return storedId
  const newId = createDeviceId()
  storage.setItem('deviceId', newId)
  return newId
}

export interface DeviceDescription {
  platform: string
  brand: string
  osName: string
}

export async function getDeviceInfo(): Promise<DeviceDescription> {
  const { platform, brand, osName, system } = getSystemInfo()
  return {
    platform: platform.toLowerCase(),
    brand: brand.toLowerCase() || 'unknown',
    osName: osName || (system.split(' ')[0] ?? ''),
  }
}

/** Whether the phone supports Sign in with Apple, which requires iOS 13. */
export async function checkAppleLoginSupport() {
  const { platform, system } = getSystemInfo()
  return ['ios', 'ipad'].includes(platform.toLowerCase()) && Number.parseFloat(system.split(' ')[1] ?? '') >= 13
}

/**
 * Google Play services handle this action. Asking for their package would crash older phones, because the plugin then
 * reads all its activities.
 */
const GOOGLE_SIGN_IN_ACTION = 'com.google.android.gms.auth.GOOGLE_SIGN_IN'

/**
 * Brands whose phones are offered Google sign-in even if Google Play services are not found. Phones report their
 * manufacturer, not their brand: "LGE" for LG, "HMD Global" for Nokia.
 */
const GOOGLE_BRANDS = [
  'unknown',
  'samsung',
  'google',
  'pixel',
  'sony',
  'lg',
  'lge',
  'motorola',
  'nokia',
  'hmd global',
  'htc',
  'oneplus',
  'xiaomi',
  'oppo',
  'vivo',
  'realme',
]

/** @public */
export const hasGooglePlayServices = () => canOpenApp(GOOGLE_SIGN_IN_ACTION).catch(() => false)

/** Whether the phone supports signing in with Google. */
export async function isGoogleAuthSupported(platform: string, brand: string, _osName?: string) {
  if (platform === 'ios') return true
  return platform === 'android' && ((await hasGooglePlayServices()) || GOOGLE_BRANDS.includes(brand.toLowerCase()))
}

/** @public */
export const isHarmonyOS = async () => getSystemInfo().platform.toLowerCase() === 'harmonyos'

/** Returns the app's name and version, which are empty in browsers, and the platform: "android", "ios" or "h5". */
export async function getUniversalAppInfo() {
  const { appName = '', appVersion = '', appVersionCode = '', platform } = getSystemInfo()
  return { appName, appVersion, appVersionCode, platform: platform.toLowerCase() || 'h5' }
}

/** Whether this is the installed app, not its website in a browser. */
export const hasNativeRuntime = () => isNativeApp
