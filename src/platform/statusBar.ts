import { isNativeApp } from './system'

/** Before version 140, Android's web view does not extend behind the status bar, which then has the light background of the window. */
const hasLightBackground = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140

/** Sets the colour of the status bar's text and icons. */
export async function setStatusBarTextColour(colour: 'black' | 'white') {
  document.documentElement.dataset.statusBar = colour
  if (!isNativeApp) return
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await StatusBar.setStyle({ style: colour === 'black' || hasLightBackground ? Style.Light : Style.Dark })
}

export async function hideSplash() {
  if (!isNativeApp) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
