import { isPhone } from './system'

/** Android's web views before 140 end below the status bar, which then stands on the light window. */
const isLightAbove = Number(/Chrome\/(\d+)/.exec(navigator.userAgent)?.[1]) < 140

/** Colour of the texts and icons in the phone's status bar. */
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
