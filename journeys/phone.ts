import type { Page } from '@playwright/test'

type Plugin = Record<string, (options: any) => unknown>

const described = {
  ios: { platform: 'ios', operatingSystem: 'ios', osVersion: '17.2', manufacturer: 'Apple', model: 'iPhone15,2' },
  android: { platform: 'android', operatingSystem: 'android', osVersion: '14', manufacturer: 'samsung', model: 'SM-S921B' },
}

/**
 * Lets the app believe that it runs on a phone, before it starts. The plugins given here answer as the phone
 * would; every other one falls back to its browser form. The answer calls back what a plugin listens for.
 */
export async function actAsPhone(page: Page, platform: 'ios' | 'android', plugins: Record<string, Plugin> = {}) {
  const all: Record<string, Plugin> = {
    Device: { getInfo: () => described[platform], getId: () => ({ identifier: 'A1B2C3D4' }), getLanguageTag: () => ({ value: 'en-US' }) },
    App: { getInfo: () => ({ name: 'Tesmira', version: '1.6.0', build: '100600' }), addListener: () => 'listening', removeListener: () => undefined },
    StatusBar: { setStyle: () => undefined },
    SplashScreen: { hide: () => undefined },
    ...plugins,
  }
  await page.exposeFunction('askPhone', (plugin: string, method: string, options: unknown) => all[plugin]![method]!(options))
  await page.addInitScript(
    ({ platform, headers }) => {
      const callbacks: Record<string, (data: unknown) => void> = {}
      Object.assign(window, {
        CapacitorCustomPlatform: { name: platform },
        phoneCalls: callbacks,
        Capacitor: {
          PluginHeaders: headers,
          nativePromise: (window as any).askPhone,
          nativeCallback: (plugin: string, method: string, options: unknown, callback: (data: unknown) => void) => {
            callbacks[`${plugin}.${method}`] = callback
            return (window as any).askPhone(plugin, method, options)
          },
        },
      })
    },
    {
      platform,
      headers: Object.entries(all).map(([name, plugin]) => ({
        name,
        methods: Object.keys(plugin).map(method => ({ name: method, rtype: /^(add|register)/.test(method) ? 'callback' : 'promise' })),
      })),
    },
  )
  return (call: string, data: unknown) => page.evaluate(([name, value]) => (window as any).phoneCalls[name](value), [call, data] as [string, unknown])
}

/** As a build with these settings, named as in `config/app.ts`. The one that the sandbox serves is known to no sign-in service. */
export const buildWith = (page: Page, settings: Record<string, string>) =>
  page.route('**/assets/start-*.js', async route => {
    const response = await route.fetch()
    let body = await response.text()
    for (const [name, value] of Object.entries(settings)) body = body.replace(new RegExp(`\\b${name}:[^,}]*`), `${name}:${JSON.stringify(value)}`)
    await route.fulfill({ response, body })
  })
