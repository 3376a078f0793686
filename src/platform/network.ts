import { isPhone } from './system'

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'

export async function getNetworkType(): Promise<NetworkType> {
  if (!isPhone) return navigator.onLine ? 'unknown' : 'none'
  const { Network } = await import('@capacitor/network')
  return (await Network.getStatus()).connectionType
}
