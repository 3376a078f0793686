import { Capacitor } from '@capacitor/core'

export interface SystemInfo {
  /** "android", "ios", or "h5" for the app as a web page. */
  platform: string
  brand: string
  model: string
  osName: string
  /** Name and version of the system, such as "iOS 17.2". */
  system: string
  language: string
  /** The region of the system's language, such as "GB" in "en-GB"; empty if there is none. */
  region: string
  /** The installed app; missing in browsers. */
  appName?: string
  appVersion?: string
  appVersionCode?: string
  /** The phone's own identifier; missing in browsers. */
  deviceId?: string
}

function getRegion(language: string) {
  try {
    return new Intl.Locale(language).region ?? ''
  } catch {
    return ''
  }
}

/** Whether the app runs on a phone, not as a web page in a browser. */
export const isNativeApp = Capacitor.isNativePlatform()

const getBrowserInfo = (): SystemInfo => ({
  platform: 'h5',
  brand: '',
  model: '',
  osName: '',
  system: '',
  language: navigator.language,
  region: getRegion(navigator.language),
})

let info = getBrowserInfo()

/** Loads the system information before the app starts, so that `getSystemInfo` is synchronous. */
export async function loadSystemInfo() {
  if (!isNativeApp) return
  try {
    const [{ Device }, { App }] = await Promise.all([import('@capacitor/device'), import('@capacitor/app')])
    const [device, id, language, app] = await Promise.all([
      Device.getInfo(),
      Device.getId().catch(() => undefined),
      Device.getLanguageTag(),
      App.getInfo(),
    ])
    const osName = device.platform === 'ios' ? 'iOS' : 'Android'
    info = {
      platform: device.platform,
      brand: device.manufacturer,
      model: device.model,
      osName,
      system: `${osName} ${device.osVersion}`,
      language: language.value,
      region: getRegion(language.value),
      appName: app.name,
      appVersion: app.version,
      appVersionCode: app.build,
      deviceId: id?.identifier,
    }
  } catch (error) {
    console.warn('[System] The phone does not describe itself:', error)
    info = { ...getBrowserInfo(), platform: Capacitor.getPlatform() }
  }
}

export const getSystemInfo = () => info

/** Returns the height of the status bar in CSS pixels. */
export function statusBarHeight() {
  const probe = document.createElement('div')
  probe.style.cssText = 'position:fixed;padding-top:env(safe-area-inset-top)'
  document.body.append(probe)
  const height = Number.parseFloat(getComputedStyle(probe).paddingTop) || 0
  probe.remove()
  return height
}
