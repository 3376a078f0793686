import { isNativeApp } from './system'

/** Vibrates briefly, if the device supports it. */
export async function vibrate() {
  if (!isNativeApp) return void navigator.vibrate?.(20)
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}
