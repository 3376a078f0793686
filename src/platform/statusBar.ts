import { SystemBars, SystemBarsStyle, SystemBarType } from '@capacitor/core'
import { isNativeApp } from './system'

/**
 * Before version 140, Android's web view does not extend behind the status bar, which then has the light background of
 * the window.
 */
const hasLightBackground = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140

/** Sets the colour of the status bar's text and icons. */
export async function setStatusBarTextColour(colour: 'black' | 'white') {
  document.documentElement.dataset.statusBar = colour
  if (!isNativeApp) return
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  const isBlack = colour === 'black' || hasLightBackground
  // when Android switches to dark mode, each of the two plugins restores the colour that it was last given
  await Promise.all([
    StatusBar.setStyle({ style: isBlack ? Style.Light : Style.Dark }),
    SystemBars.setStyle({
      style: isBlack ? SystemBarsStyle.Light : SystemBarsStyle.Dark,
      bar: SystemBarType.StatusBar,
    }),
  ])
}

export async function hideSplash() {
  if (!isNativeApp) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
