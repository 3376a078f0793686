import type { Page } from '@playwright/test'

type Platform = 'ios' | 'android'
type Plugin = Record<string, (options: any) => unknown>

const described = {
  ios: { platform: 'ios', operatingSystem: 'ios', osVersion: '17.2', manufacturer: 'Apple', model: 'iPhone15,2' },
  android: { platform: 'android', operatingSystem: 'android', osVersion: '14', manufacturer: 'samsung', model: 'SM-S921B' },
}

/** How a plugin fails. Few of them give a code too, and hardly any on iPhones. */
export function fail(message: string, code?: string): never {
  throw Object.assign(new Error(message), { code })
}

/**
 * Lets the app believe that it runs on a phone, before it starts. The plugins given here answer as their own code does
 * on that phone; every other one falls back to its browser form. What this returns tells the app an event that a plugin
 * listens for, by its name, as in "App.appStateChange". Some events wait for their first listener.
 */
export async function actAsPhone(page: Page, platform: Platform, plugins: Record<string, Plugin> = {}) {
  const all: Record<string, Plugin> = {
    Device: { getInfo: () => described[platform], getId: () => ({ identifier: 'A1B2C3D4' }), getLanguageTag: () => ({ value: 'en-US' }) },
    StatusBar: { setStyle: () => undefined },
    SplashScreen: { hide: () => undefined },
    ...plugins,
    App: { getInfo: () => ({ name: 'Tesmira', id: 'com.tesmira.app', version: '1.6.0', build: '100600' }), addListener: () => undefined, removeListener: () => undefined, ...plugins.App },
  }
  await page.exposeFunction('askPhone', async (plugin: string, method: string, options: unknown) => {
    try {
      return { data: await all[plugin]![method]!(options) }
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      return { error: { message, code } }
    }
  })
  await page.addInitScript(
    ({ platform, headers }) => {
      const callbacks: Record<string, Map<string, (data: unknown) => void>> = {}
      const waiting: Record<string, unknown[]> = {}
      let calls = 0
      const nativePromise = async (plugin: string, method: string, options: { eventName?: string; callbackId?: string }) => {
        if (method === 'removeListener') callbacks[`${plugin}.${options.eventName}`]?.delete(options.callbackId!)
        const { data, error } = await (window as any).askPhone(plugin, method, options)
        if (error) throw Object.assign(new Error(error.message), error)
        return data
      }
      Object.assign(window, {
        CapacitorCustomPlatform: { name: platform },
        tellApp: (event: string, data: unknown) => {
          if (callbacks[event]?.size) callbacks[event].forEach(heard => heard(data))
          else if (['App.appUrlOpen', 'App.appRestoredResult'].includes(event)) (waiting[event] ??= []).push(data)
        },
        Capacitor: {
          PluginHeaders: headers,
          nativePromise,
          nativeCallback: async (plugin: string, method: string, options: { eventName?: string }, callback: (data: unknown) => void) => {
            const id = String(++calls)
            const event = `${plugin}.${options.eventName ?? method}`
            ;(callbacks[event] ??= new Map()).set(id, callback)
            await nativePromise(plugin, method, options)
            waiting[event]?.splice(0).forEach(callback)
            return id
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
  return (event: string, data: unknown) => page.evaluate(([name, value]) => (window as any).tellApp(name, value), [event, data] as const)
}

/** As a build with these settings, named as in `config/app.ts`. The one that the sandbox serves is known to no sign-in service. */
export const buildWith = (page: Page, settings: Record<string, string>) =>
  page.route('**/assets/start-*.js', async route => {
    const response = await route.fetch()
    let body = await response.text()
    for (const [name, value] of Object.entries(settings)) body = body.replace(new RegExp(`\\b${name}:[^,}]*`), `${name}:${JSON.stringify(value)}`)
    await route.fulfill({ response, body })
  })
