import { isNativeApp } from './system'

/**
 * Calls `handleLink` for each link that opens the app. The link that started the app is kept until a listener is added.
 */
export async function onDeepLink(handleLink: (link: string) => void) {
  // browsers have no such links; tests emit this event
  if (!isNativeApp) return addEventListener('app-link', event => handleLink((event as CustomEvent<string>).detail))
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => handleLink(url))
}
