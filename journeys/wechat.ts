import type { Page } from '@playwright/test'
import { buildWith, fail } from './phone'

type Answer = (options: any) => unknown

/** Only a build with these settings can ask WeChat for anything. */
export const KNOWN_TO_WECHAT = { WECHAT_APP_ID: 'wx1', WECHAT_UNIVERSAL_LINK: 'https://www.tesmira.example/app/' }
export const knownToWechat = (page: Page) => buildWith(page, KNOWN_TO_WECHAT)

/** What WeChat answers to somebody who changed their mind. */
export const declines = { android: () => fail('User cancelled', '-2'), ios: () => fail('User cancelled the WeChat operation.') }

/** Somebody came back by the list of open apps: WeChat says nothing, ever. */
export const leaves = () => new Promise<never>(() => {})

const PAYMENT = ['partnerId', 'prepayId', 'nonceStr', 'timeStamp', 'package', 'sign']

/** The plugin of WeChat's app. */
export function wechatPlugin({
  isInstalled = () => true,
  pay = () => undefined,
  share = () => undefined,
  auth = leaves,
}: {
  isInstalled?: () => boolean
  pay?: Answer
  share?: Answer
  auth?: Answer
}) {
  let isKnown = false
  const ready = () => {
    if (!isKnown) fail('WeChat SDK is not configured. Call initialize() or set plugin config.')
    if (!isInstalled()) fail('WeChat is not installed on this device.')
  }
  return {
    initialize: ({ appId }: { appId?: string }) => void (appId ? (isKnown = true) : fail('Missing appId parameter.')),
    isInstalled: () => ({ installed: isInstalled() }),
    sendPaymentRequest: (order: Record<string, unknown>) => {
      ready()
      if (!PAYMENT.every(name => typeof order[name] === 'string' && order[name])) fail('Invalid or missing arguments.')
      return pay(order)
    },
    share: (what: object) => (ready(), share(what)),
    auth: (wish: object) => (ready(), auth(wish)),
  }
}
