import { readFileSync } from 'node:fs'
import type { Page, Route } from '@playwright/test'

type Platform = 'ios' | 'android'
type Plugin = Record<string, (options: any) => unknown>

/** Capacitor's native bridge, which phones inject before the app. It transfers plugin calls, events and HTTP requests. */
const BRIDGE = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

/** The server URL of a phone build. It differs from the page's origin, and a browser cannot reach it. */
const SERVER = 'https://server.tesmira.example'

const described = {
  ios: { platform: 'ios', operatingSystem: 'ios', osVersion: '17.2', manufacturer: 'Apple', model: 'iPhone15,2' },
  android: { platform: 'android', operatingSystem: 'android', osVersion: '14', manufacturer: 'samsung', model: 'SM-S921B' },
}

/** Throws a plugin error. Few plugins set a code, and hardly any on iPhones. */
export function fail(message: string, code?: string): never {
  throw Object.assign(new Error(message), { code })
}

interface FormPart {
  key: string
  value: string
  type: 'string' | 'base64File'
  contentType: string
  fileName: string
}

/** The HTTP plugin, used for requests with a body. It parses JSON responses and reports no upload progress. */
const http = (platform: Platform, real: (address: string) => string): Plugin => ({
  async request({ url, method, headers, data, dataType }: { url: string; method: string; headers: Record<string, string>; data?: string | FormPart[]; dataType: string }) {
    const own = new Headers(headers)
    let body: BodyInit | undefined
    if (dataType === 'formData') {
      body = new FormData()
      for (const { key, value, type, contentType, fileName } of data as FormPart[]) {
        body.append(key, type === 'string' ? value : new File([Buffer.from(value, 'base64')], fileName, { type: contentType }))
      }
      own.delete('Content-Type')
    } else body = data as string | undefined
    const reply = await fetch(real(url), { method, headers: own, body })
    const text = await reply.text()
    const isJson = reply.headers.get('content-type')?.includes('application/json')
    // Android keeps the capitalisation of HTTP/1.1 header names
    const named = [...reply.headers].map(([name, value]) => [platform === 'ios' ? name : name.replace(/\b[a-z]/g, letter => letter.toUpperCase()), value])
    return { status: reply.status, url, headers: Object.fromEntries(named), data: isJson && text ? JSON.parse(text) : text }
  },
})

/**
 * Simulates a phone; call it before the app starts. The given plugins behave like their native versions on that platform, all others fall back to their
 * web versions. Returns a function that sends a plugin event to the app by its name, for example "App.appStateChange". Some events are kept until the
 * first listener is added.
 */
export async function actAsPhone(page: Page, platform: Platform, plugins: Record<string, Plugin> = {}) {
  const real = (address: string) => address.replace(SERVER, new URL(page.url()).origin)
  const all: Record<string, Plugin> = {
    CapacitorHttp: http(platform, real),
    Device: { getInfo: () => described[platform], getId: () => ({ identifier: 'A1B2C3D4' }), getLanguageTag: () => ({ value: 'en-US' }) },
    StatusBar: { setStyle: () => undefined },
    SplashScreen: { hide: () => undefined },
    ...plugins,
    App: {
      getInfo: () => ({ name: 'Tesmira', id: 'com.tesmira.app', version: '1.6.0', build: '100600' }),
      addListener: () => undefined,
      removeListener: () => undefined,
      ...plugins.App,
    },
  }
  await page.exposeFunction('askPhone', async (plugin: string, method: string, options: unknown) => {
    try {
      return { success: true, data: await all[plugin]![method]!(options) }
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      return { success: false, error: { message, code } }
    }
  })
  // on phones, requests without a body are sent through this URL of the page
  await page.route('**/_capacitor_http_interceptor_?**', async (route: Route) => {
    const url = real(new URL(route.request().url()).searchParams.get('u')!)
    const response = await route.fetch({ url }).catch(() => undefined)
    // Android treats an error response to a HEAD request, which has no body, as a lost connection
    const isLost = !response || (platform === 'android' && route.request().method() === 'HEAD' && response.status() >= 400)
    // the page may be closed already
    await (isLost ? route.abort() : route.fulfill({ response })).catch(() => {})
  })
  const headers = Object.entries(all).map(([name, plugin]) => ({
    name,
    methods: Object.keys(plugin).map(method => ({ name: method, rtype: /^(add|remove|register)/.test(method) ? 'callback' : 'promise' })),
  }))
  await page.addInitScript({ content: `if (window === top && location.protocol !== 'about:') {(${putBefore})(${JSON.stringify({ platform, headers })})\n${BRIDGE}}` })
  await buildWith(page, { HTTP_REQUEST_URL: SERVER })
  return (event: string, data: unknown) => page.evaluate(([name, value]) => (window as any).tellApp(name, value), [event, data] as const)
}

/** Runs in the page before the native bridge. */
function putBefore({ platform, headers }: { platform: Platform; headers: object[] }) {
  interface Call {
    callbackId: string
    pluginId: string
    methodName: string
    options: { eventName?: string; callbackId?: string }
  }
  const listeners: Record<string, Map<string, Call>> = {}
  const waiting: Record<string, unknown[]> = {}
  const win = window as any
  const answer = ({ callbackId, pluginId, methodName }: Call, result: object, save = false) => {
    const message = { callbackId, pluginId, methodName, save, ...result }
    if (platform === 'android') win.androidBridge.onmessage({ data: JSON.stringify(message) })
    else win.Capacitor.fromNative(message)
  }
  async function hear(call: Call) {
    const { callbackId, pluginId, methodName, options } = call
    const event = `${pluginId}.${options.eventName ?? methodName}`
    if (methodName === 'removeListener') listeners[event]?.delete(options.callbackId!)
    const isListener = /^(add|register)/.test(methodName)
    if (isListener) (listeners[event] ??= new Map()).set(callbackId, call)
    const result = await win.askPhone(pluginId, methodName, options)
    if (!isListener || !result.success) answer(call, result)
    else waiting[event]?.splice(0).forEach(data => answer(call, { success: true, data }, true))
  }
  Object.assign(win, {
    WEBVIEW_SERVER_URL: location.origin,
    CapacitorCustomPlatform: { name: platform },
    Capacitor: { PluginHeaders: headers, Plugins: {} },
    tellApp(event: string, data: unknown) {
      if (listeners[event]?.size) listeners[event].forEach(call => answer(call, { success: true, data }, true))
      else if (['App.appUrlOpen', 'App.appRestoredResult'].includes(event)) (waiting[event] ??= []).push(data)
    },
    ...(platform === 'android'
      ? { androidBridge: { postMessage: (json: string) => void hear(JSON.parse(json)) }, CapacitorHttpAndroidInterface: { isEnabled: () => true } }
      : { webkit: { messageHandlers: { bridge: { postMessage: (call: Call) => void hear(call) } } }, CapacitorNativeConfig: { httpEnabled: true } }),
  })
}

const built = new WeakMap<Page, Record<string, string>>()

/** Simulates a build with these settings, named as in `config/app.ts`. The build served by the sandbox has no keys for sign-in services. */
export async function buildWith(page: Page, settings: Record<string, string>) {
  const known = built.get(page)
  if (known) return void Object.assign(known, settings)
  built.set(page, settings)
  await page.route('**/assets/start-*.js', async route => {
    const response = await route.fetch()
    let body = await response.text()
    for (const [name, value] of Object.entries(settings)) body = body.replace(new RegExp(`\\b${name}:[^,}]*`), `${name}:${JSON.stringify(value)}`)
    await route.fulfill({ response, body })
  })
}
