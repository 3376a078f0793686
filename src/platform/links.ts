import { isPhone } from './system'

/** Calls `handle` for links that open the app, including the one that started it, which is kept for the first listener. */
export async function onDeepLink(handle: (link: string) => void) {
  // browsers have no such links; tests emit this event
  if (!isPhone) return addEventListener('app-link', event => handle((event as CustomEvent<string>).detail))
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => handle(url))
}
