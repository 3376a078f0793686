import { isPhone } from './system'

/** A short tap of the phone, where it can. */
export async function tap() {
  if (!isPhone) return void navigator.vibrate?.(20)
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light })
}
