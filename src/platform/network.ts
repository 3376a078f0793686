import { isPhone, getSystemInfo } from './system'

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

/** False without any network: nothing that begins then leaves the phone. */
export const isOnline = () => navigator.onLine !== false

export async function getNetworkType(): Promise<NetworkType> {
  if (!isPhone) return isOnline() ? 'unknown' : 'none'
  const { Network } = await import('@capacitor/network')
  return (await Network.getStatus()).connectionType
}

/** Android 10 and later can keep the network from an app: then the question for its state fails. */
export async function hasNetworkPermission() {
  const { osName, system } = getSystemInfo()
  if (osName !== 'Android' || Number.parseInt(system.replace(/\D+/, '')) < 10) return true
  return getNetworkType().then(
    () => true,
    () => false,
  )
}

/** Calls each time there is a network again. */
export async function onNetworkRestored(back: () => void) {
  if (!isPhone) return addEventListener('online', back)
  const { Network } = await import('@capacitor/network')
  let wasThere = await Network.getStatus().then(
    ({ connected }) => connected,
    () => false,
  )
  // phones tell of every change, Android of a weaker signal too
  await Network.addListener('networkStatusChange', ({ connected }) => {
    if (connected && !wasThere) back()
    wasThere = connected
  })
}
