import { readFileSync } from 'node:fs'
import type { Page, Route } from '@playwright/test'
import { expect, type App } from './app'

type Platform = 'ios' | 'android'
type Plugin = Record<string, (options: any) => unknown>

/**
 * Capacitor's native bridge, which phones inject before the app. It transfers plugin calls, events and HTTP requests.
 */
const BRIDGE = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js', 'utf8')

/** The server URL of a phone build. It differs from the page's origin, and a browser cannot reach it. */
const SERVER = 'https://server.tesmira.example'

const DEVICE_INFO = {
  ios: { platform: 'ios', operatingSystem: 'ios', osVersion: '17.2', manufacturer: 'Apple', model: 'iPhone15,2' },
  android: {
    platform: 'android',
    operatingSystem: 'android',
    osVersion: '14',
    manufacturer: 'samsung',
    model: 'SM-S921B',
  },
}

/** Throws a plugin error. Few plugins set a code, and hardly any on iPhones. */
export function throwPluginError(message: string, code?: string): never {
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
const createHttpPlugin = (platform: Platform, toSandboxUrl: (url: string) => string): Plugin => ({
  async request({
    url,
    method,
    headers,
    data,
    dataType,
  }: {
    url: string
    method: string
    headers: Record<string, string>
    data?: string | FormPart[]
    dataType: string
  }) {
    const requestHeaders = new Headers(headers)
    let body: BodyInit | undefined
    if (dataType === 'formData') {
      body = new FormData()
      for (const { key, value, type, contentType, fileName } of data as FormPart[]) {
        body.append(
          key,
          type === 'string' ? value : new File([Buffer.from(value, 'base64')], fileName, { type: contentType }),
        )
      }
      requestHeaders.delete('Content-Type')
    } else body = data as string | undefined
    const response = await fetch(toSandboxUrl(url), { method, headers: requestHeaders, body })
    const text = await response.text()
    const isJson = response.headers.get('content-type')?.includes('application/json')
    // Android keeps the capitalisation of HTTP/1.1 header names
    const namedHeaders = [...response.headers].map(([name, value]) => [
      platform === 'ios' ? name : name.replace(/\b[a-z]/g, letter => letter.toUpperCase()),
      value,
    ])
    return {
      status: response.status,
      url,
      headers: Object.fromEntries(namedHeaders),
      data: isJson && text ? JSON.parse(text) : text,
    }
  },
})

/**
 * Simulates a phone; call it before the app starts. The given plugins behave like their native versions on that
 * platform, all others fall back to their web versions. Returns a function that sends a plugin event to the app by its
 * name, for example "App.appStateChange". Some events are kept until the first listener is added.
 */
export async function simulatePhone(page: Page, platform: Platform, plugins: Record<string, Plugin> = {}) {
  const toSandboxUrl = (url: string) => url.replace(SERVER, new URL(page.url()).origin)
  const allPlugins: Record<string, Plugin> = {
    CapacitorHttp: createHttpPlugin(platform, toSandboxUrl),
    Device: {
      getInfo: () => DEVICE_INFO[platform],
      getId: () => ({ identifier: 'A1B2C3D4' }),
      getLanguageTag: () => ({ value: 'en-US' }),
    },
    StatusBar: { setStyle: () => undefined },
    SystemBars: { setStyle: () => undefined },
    SplashScreen: { hide: () => undefined },
    ...plugins,
    App: {
      getInfo: () => ({ name: 'Tesmira', id: 'com.tesmira.app', version: '1.6.0', build: '100600' }),
      addListener: () => undefined,
      removeListener: () => undefined,
      ...plugins.App,
    },
  }
  await page.exposeFunction('callPlugin', async (plugin: string, method: string, options: unknown) => {
    try {
      return { success: true, data: await allPlugins[plugin]![method]!(options) }
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      return { success: false, error: { message, code } }
    }
  })
  // on phones, requests without a body are sent through this URL of the page
  await page.route('**/_capacitor_http_interceptor_?**', async (route: Route) => {
    const url = toSandboxUrl(new URL(route.request().url()).searchParams.get('u')!)
    const response = await route.fetch({ url }).catch(() => undefined)
    // Android treats an error response to a HEAD request, which has no body, as a lost connection
    const isLost =
      !response || (platform === 'android' && route.request().method() === 'HEAD' && response.status() >= 400)
    // the page may be closed already
    await (isLost ? route.abort() : route.fulfill({ response })).catch(() => {})
  })
  const headers = Object.entries(allPlugins).map(([name, plugin]) => ({
    name,
    methods: Object.keys(plugin).map(method => ({
      name: method,
      rtype: /^(add|remove|register)/.test(method) ? 'callback' : 'promise',
    })),
  }))
  await page.addInitScript({
    content: `if (window === top && location.protocol !== 'about:') {(${prepareBridge})(${JSON.stringify({ platform, headers })})\n${BRIDGE}}`,
  })
  await overrideSettings(page, { HTTP_REQUEST_URL: SERVER })
  return (event: string, data: unknown) =>
    page.evaluate(([name, value]) => (window as any).sendPluginEvent(name, value), [event, data] as const)
}

/**
 * Simulates an Android phone that closes the app while the camera is open. Returns a function that restarts the app once
 * the camera is open, and one that then delivers the photo.
 */
export async function simulateClosingCamera(app: App) {
  let isOpen = false
  const getPhoto = () => {
    isOpen = true
    return new Promise(() => {})
  }
  const tellPhone = await simulatePhone(app.page, 'android', { Camera: { getPhoto } })
  return {
    async restart() {
      await expect.poll(() => isOpen).toBe(true)
      await app.open()
    },
    deliverPhoto: () =>
      tellPhone('App.appRestoredResult', {
        pluginId: 'Camera',
        methodName: 'getPhoto',
        success: true,
        data: { webPath: `${app.sandbox.url}/static/logo.png`, format: 'jpeg' },
      }),
  }
}

/** Creates the objects that the native bridge needs. Runs in the browser before the bridge. */
function prepareBridge({ platform, headers }: { platform: Platform; headers: object[] }) {
  interface Call {
    callbackId: string
    pluginId: string
    methodName: string
    options: { eventName?: string; callbackId?: string }
  }
  const listeners: Record<string, Map<string, Call>> = {}
  const pendingEvents: Record<string, unknown[]> = {}
  const win = window as any
  const respond = ({ callbackId, pluginId, methodName }: Call, result: object, save = false) => {
    const message = { callbackId, pluginId, methodName, save, ...result }
    if (platform === 'android') win.androidBridge.onmessage({ data: JSON.stringify(message) })
    else win.Capacitor.fromNative(message)
  }
  async function handleCall(call: Call) {
    const { callbackId, pluginId, methodName, options } = call
    const event = `${pluginId}.${options.eventName ?? methodName}`
    if (methodName === 'removeListener') listeners[event]?.delete(options.callbackId!)
    const isListener = /^(add|register)/.test(methodName)
    if (isListener) (listeners[event] ??= new Map()).set(callbackId, call)
    const result = await win.callPlugin(pluginId, methodName, options)
    if (!isListener || !result.success) respond(call, result)
    else pendingEvents[event]?.splice(0).forEach(data => respond(call, { success: true, data }, true))
  }
  Object.assign(win, {
    WEBVIEW_SERVER_URL: location.origin,
    CapacitorCustomPlatform: { name: platform },
    Capacitor: { PluginHeaders: headers, Plugins: {} },
    sendPluginEvent(event: string, data: unknown) {
      if (listeners[event]?.size) listeners[event].forEach(call => respond(call, { success: true, data }, true))
      else if (['App.appUrlOpen', 'App.appRestoredResult'].includes(event)) (pendingEvents[event] ??= []).push(data)
    },
    ...(platform === 'android'
      ? {
          androidBridge: { postMessage: (json: string) => void handleCall(JSON.parse(json)) },
          CapacitorHttpAndroidInterface: { isEnabled: () => true },
        }
      : {
          webkit: { messageHandlers: { bridge: { postMessage: (call: Call) => void handleCall(call) } } },
          CapacitorNativeConfig: { httpEnabled: true },
        }),
  })
}

const settingsByPage = new WeakMap<Page, Record<string, string>>()

/**
 * Simulates a build with these settings, named as in `config/app.ts`. The build served by the sandbox has no keys for
 * sign-in services.
 */
export async function overrideSettings(page: Page, settings: Record<string, string>) {
  const existingSettings = settingsByPage.get(page)
  if (existingSettings) return void Object.assign(existingSettings, settings)
  settingsByPage.set(page, settings)
  await page.route('**/assets/start-*.js', async route => {
    const response = await route.fetch()
    let body = await response.text()
    for (const [name, value] of Object.entries(settings))
      body = body.replace(new RegExp(`\\b${name}:[^,}]*`), `${name}:${JSON.stringify(value)}`)
    await route.fulfill({ response, body })
  })
}
