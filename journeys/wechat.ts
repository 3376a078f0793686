import type { Page } from '@playwright/test'
import { overrideSettings, throwPluginError } from './phone'

/** Handles a request of the app to WeChat. */
type RequestHandler = (options: any) => unknown

/** The settings that a build needs to use WeChat. */
export const WECHAT_SETTINGS = { WECHAT_APP_ID: 'wx1', WECHAT_UNIVERSAL_LINK: 'https://www.tesmira.example/app/' }
/** Simulates a build that can use WeChat. */
export const enableWechat = (page: Page) => overrideSettings(page, WECHAT_SETTINGS)

/** The error of WeChat if the user cancels, by platform. */
export const cancelInWechat = {
  android: () => throwPluginError('User cancelled', '-2'),
  ios: () => throwPluginError('User cancelled the WeChat operation.'),
}

/** Never responds, like WeChat when the user returns to the app through the list of open apps. */
export const neverAnswer = () => new Promise<never>(() => {})

const PAYMENT_FIELDS = ['partnerId', 'prepayId', 'nonceStr', 'timeStamp', 'package', 'sign']

/** Simulates the WeChat plugin. */
export function createWechatPlugin({
  isInstalled = () => true,
  pay = () => undefined,
  share = () => undefined,
  auth = neverAnswer,
}: {
  isInstalled?: () => boolean
  pay?: RequestHandler
  share?: RequestHandler
  auth?: RequestHandler
}) {
  let isInitialized = false
  const requireWechat = () => {
    if (!isInitialized) throwPluginError('WeChat SDK is not configured. Call initialize() or set plugin config.')
    if (!isInstalled()) throwPluginError('WeChat is not installed on this device.')
  }
  return {
    initialize: ({ appId }: { appId?: string }) =>
      void (appId ? (isInitialized = true) : throwPluginError('Missing appId parameter.')),
    isInstalled: () => ({ installed: isInstalled() }),
    sendPaymentRequest: (order: Record<string, unknown>) => {
      requireWechat()
      if (!PAYMENT_FIELDS.every(name => typeof order[name] === 'string' && order[name]))
        throwPluginError('Invalid or missing arguments.')
      return pay(order)
    },
    share: (content: object) => (requireWechat(), share(content)),
    auth: (options: object) => (requireWechat(), auth(options)),
  }
}
