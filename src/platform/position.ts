import type { GeolocationPlugin, PermissionStatus } from '@capacitor/geolocation'
import { isPhone } from './system'

export interface Position {
  latitude: number
  longitude: number
}

/** The user does not want to switch the phone's location on. Android would offer it again with each request. */
const DECLINED = 'OS-PLUG-GLOC-0009'
let hasDeclined = false

const isGranted = ({ location, coarseLocation }: PermissionStatus) => location === 'granted' || coarseLocation === 'granted'

let question: Promise<PermissionStatus> | undefined

/**
 * Asks the user at most once for both accuracies: after two refusals Android never asks again.
 * @param mayAsk false for a request that has waited while the user was asked: it takes the answer as it is.
 */
async function permission(geolocation: GeolocationPlugin, mayAsk: boolean) {
  const known = await geolocation.checkPermissions()
  if (!mayAsk || isGranted(known)) return known
  question ??= geolocation.requestPermissions({ permissions: ['location'] }).finally(() => (question = undefined))
  return question
}

async function locate({ enableHighAccuracy, timeout }: PositionOptions, mayAsk: boolean) {
  const { Geolocation } = await import('@capacitor/geolocation')
  const status = await permission(Geolocation, mayAsk).catch((error: unknown) => {
    // the phone's location is off: the next call offers to switch it on
    if (hasDeclined) throw error
  })
  if (status && !isGranted(status)) throw new Error('The position is not permitted')
  try {
    // asking for more than the user has granted would open the question again
    const isAllowed = !status || status.location === 'granted'
    return (await Geolocation.getCurrentPosition({ enableHighAccuracy: enableHighAccuracy && isAllowed, timeout })).coords
  } catch (error) {
    hasDeclined = (error as { code?: string }).code === DECLINED
    throw error
  }
}

let first: Promise<unknown> | undefined

/** The first request may ask the user for something: those that come meanwhile wait for the answer. */
function askPhone(options: PositionOptions) {
  if (first) return first.then(() => locate(options, false))
  const position = locate(options, true)
  first = position.catch(() => {}).finally(() => (first = undefined))
  return position
}

/** One position fix (WGS-84); asks for the permission where the system wants that. */
export async function getPosition(options: { timeout: number; precise?: boolean }): Promise<Position> {
  const wanted = { enableHighAccuracy: options.precise ?? false, timeout: options.timeout }
  if (isPhone) return askPhone(wanted)
  return new Promise((resolve, reject) => {
    if (!navigator.geolocation) return reject(new Error('No position service'))
    navigator.geolocation.getCurrentPosition(({ coords }) => resolve({ latitude: coords.latitude, longitude: coords.longitude }), reject, wanted)
  })
}
