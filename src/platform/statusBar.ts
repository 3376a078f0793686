import { isPhone } from './system'

/** Before version 140, Android's web view does not extend below the status bar, which then has the light background of the window. */
const isLightAbove = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140

/** Sets the colour of the status bar's text and icons. */
export async function setStatusBarText(colour: 'black' | 'white') {
  document.documentElement.dataset.statusBar = colour
  if (!isPhone) return
  const { StatusBar, Style } = await import('@capacitor/status-bar')
  await StatusBar.setStyle({ style: colour === 'black' || isLightAbove ? Style.Light : Style.Dark })
}

export async function hideSplash() {
  if (!isPhone) return
  const { SplashScreen } = await import('@capacitor/splash-screen')
  await SplashScreen.hide()
}
