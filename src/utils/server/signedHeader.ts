import { config } from '@/config/app'
import { getSystemInfo } from '@/platform/system'
import { aesEcb } from './aes'
import { getServerTime } from './clock'
import { getDeviceId } from '@/utils/storage/deviceUtils'

const bytes = (text: string) => new TextEncoder().encode(text)

/** AES as standard Base64. */
export const aesEncrypt = (text: string, key: string) => btoa(String.fromCharCode(...aesEcb(bytes(text), bytes(key))))

/** The form in which the backend reads "X-App-Data". */
export const encryptData = (text: string) => aesEncrypt(text, config.SECRET_KEY).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')

/** The signed app header of one request, with the moment that it names. */
export function createSignedHeaders() {
  const { platform, appVersion, appVersionCode } = getSystemInfo()
  const time = getServerTime()
  const plain = [config.APP_CODE, platform, appVersion ?? config.VERSION, appVersionCode ?? config.VERSION_CODE, time, getDeviceId()].join('|')
  return { 'X-App-Data': encryptData(plain), REQUEST_TIME: String(time) }
}
