import { config } from '@/config/app'
import { getSystemInfo } from '@/platform/system'
import { encryptAesEcb } from './aes'
import { getServerTime } from './clock'
import { getDeviceId } from '@/utils/storage/deviceUtils'

const toBytes = (text: string) => new TextEncoder().encode(text)

/** Encrypts with AES and encodes as standard Base64. */
export const aesEncrypt = (text: string, key: string) =>
  btoa(String.fromCharCode(...encryptAesEcb(toBytes(text), toBytes(key))))

/** Encrypts a text as the backend expects it in "X-App-Data". */
export const encryptData = (text: string) =>
  aesEncrypt(text, config.SECRET_KEY).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')

/** Creates the encrypted header that identifies the app and the phone, and the header with the same timestamp. */
export function createAppDataHeaders() {
  const { platform, appVersion, appVersionCode } = getSystemInfo()
  const time = getServerTime()
  const appData = [
    config.APP_CODE,
    platform,
    appVersion ?? config.VERSION,
    appVersionCode ?? config.VERSION_CODE,
    time,
    getDeviceId(),
  ].join('|')
  return { 'X-App-Data': encryptData(appData), REQUEST_TIME: String(time) }
}
