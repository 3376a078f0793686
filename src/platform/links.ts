import { isPhone } from './system'

/** Links that the system hands to the app, the one that started it among them: it waits for the first listener. */
export async function onDeepLink(handle: (link: string) => void) {
  // browsers hand over none; a journey raises this event
  if (!isPhone) return addEventListener('app-link', event => handle((event as CustomEvent<string>).detail))
  const { App } = await import('@capacitor/app')
  await App.addListener('appUrlOpen', ({ url }) => handle(url))
}
