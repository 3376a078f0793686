import { isPhone } from './system'

export interface Position {
  latitude: number
  longitude: number
}

/** Android offers to switch its location on, each time that an app asks for a position. */
const DECLINED = 'OS-PLUG-GLOC-0009'
let hasDeclined = false

async function ask(wanted: PositionOptions) {
  const { Geolocation } = await import('@capacitor/geolocation')
  // fails quietly while the location is off: whoever declined is not asked again in this run of the app
  if (hasDeclined) await Geolocation.checkPermissions()
  try {
    return (await Geolocation.getCurrentPosition(wanted)).coords
  } catch (error) {
    hasDeclined = (error as { code?: string }).code === DECLINED
    throw error
  }
}

let first: Promise<unknown> | undefined

/** The phone may have a question of its own for the user: what asks meanwhile waits for the answer, lest it comes twice. */
function askPhone(wanted: PositionOptions) {
  const fix = first ? first.then(() => ask(wanted)) : ask(wanted)
  first ??= fix.catch(() => {})
  return fix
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
