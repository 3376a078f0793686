import { isNativeApp, getSystemInfo } from './system'

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

/** Whether there is a network connection. Without one, new requests cannot be sent. */
export const isOnline = () => navigator.onLine !== false

export async function getNetworkType(): Promise<NetworkType> {
  if (!isNativeApp) return isOnline() ? 'unknown' : 'none'
  const { Network } = await import('@capacitor/network')
  return (await Network.getStatus()).connectionType
}

/** Whether the app may use the network. Android 10 and later can deny it; then reading the network status fails. */
export async function hasNetworkPermission() {
  const { osName, system } = getSystemInfo()
  if (osName !== 'Android' || Number.parseInt(system.replace(/\D+/, '')) < 10) return true
  return getNetworkType().then(
    () => true,
    () => false,
  )
}

/** Calls `onRestored` whenever the connection is restored. */
export async function onNetworkRestored(onRestored: () => void) {
  if (!isNativeApp) return addEventListener('online', onRestored)
  const { Network } = await import('@capacitor/network')
  let wasConnected = await Network.getStatus().then(
    ({ connected }) => connected,
    () => false,
  )
  // phones report every change; Android also reports a weaker signal
  await Network.addListener('networkStatusChange', ({ connected }) => {
    if (connected && !wasConnected) onRestored()
    wasConnected = connected
  })
}
