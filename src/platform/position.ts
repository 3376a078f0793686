import type { GeolocationPlugin, PermissionStatus } from '@capacitor/geolocation'
import { isNativeApp } from './system'

export interface Position {
  latitude: number
  longitude: number
}

/** The error code when the user declines to switch on the phone's location services. */
const LOCATION_DECLINED_CODE = 'OS-PLUG-GLOC-0009'
/**
 * Whether the user has declined to switch on the location services. While they are off, further requests then fail at
 * once, because Android would ask again with each of them.
 */
let hasDeclined = false

const isGranted = ({ location, coarseLocation }: PermissionStatus) =>
  location === 'granted' || coarseLocation === 'granted'

let permissionRequest: Promise<PermissionStatus> | undefined

/**
 * Requests permission for both accuracies at once, because Android does not ask again after two refusals.
 * @param canOpenDialog false for a request that has waited for another one: it uses the result of that request's
 * dialog.
 */
async function getPermission(geolocation: GeolocationPlugin, canOpenDialog: boolean) {
  const status = await geolocation.checkPermissions()
  if (!canOpenDialog || isGranted(status)) return status
  permissionRequest ??= geolocation
    .requestPermissions({ permissions: ['location'] })
    .finally(() => (permissionRequest = undefined))
  return permissionRequest
}

async function locate({ enableHighAccuracy, timeout }: PositionOptions, canOpenDialog: boolean) {
  const { Geolocation } = await import('@capacitor/geolocation')
  const status = await getPermission(Geolocation, canOpenDialog).catch((error: unknown) => {
    // the location services are off: unless the user has declined to switch them on, `getCurrentPosition` offers it
    if (hasDeclined) throw error
  })
  if (status && !isGranted(status)) throw new Error('The position is not permitted')
  try {
    // requesting a higher accuracy than granted would open the permission dialog again
    const isPreciseAllowed = !status || status.location === 'granted'
    return (
      await Geolocation.getCurrentPosition({ enableHighAccuracy: enableHighAccuracy && isPreciseAllowed, timeout })
    ).coords
  } catch (error) {
    hasDeclined = (error as { code?: string }).code === LOCATION_DECLINED_CODE
    throw error
  }
}

let firstRequest: Promise<unknown> | undefined

/** Requests the position. Other requests wait for the first one, which may open a permission dialog. */
function requestPosition(options: PositionOptions) {
  if (firstRequest) return firstRequest.then(() => locate(options, false))
  const position = locate(options, true)
  firstRequest = position.catch(() => {}).finally(() => (firstRequest = undefined))
  return position
}

/** Returns the current position (WGS-84) and requests permission if necessary. */
export async function getPosition(options: { timeout: number; precise?: boolean }): Promise<Position> {
  const positionOptions = { enableHighAccuracy: options.precise ?? false, timeout: options.timeout }
  if (isNativeApp) return requestPosition(positionOptions)
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('No position service'))
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => resolve({ latitude: coords.latitude, longitude: coords.longitude }),
      reject,
      positionOptions,
    )
  })
}
