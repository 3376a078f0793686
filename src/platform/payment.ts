import { isNativeApp } from './system'
import { loadWechatPlugin } from './wechat'

/** Payment services with their own app on the phone. */
export type PayProvider = 'wxpay' | 'alipay'

/** Whether the payment app is available. Only WeChat has a plugin. */
export async function canPayBy(provider: PayProvider) {
  if (!isNativeApp || provider !== 'wxpay') return false
  const { CapacitorWechat } = await loadWechatPlugin()
  return (await CapacitorWechat.isInstalled()).installed
}

const createTimeoutError = () => new DOMException('WeChat has not answered', 'TimeoutError')

/** How long to wait for WeChat's result after the user has returned to the app. */
const WECHAT_ANSWER_TIMEOUT_MS = 4000

/**
 * Rejects with a timeout if the user returns without a result: WeChat sends none if the user switches apps manually.
 */
async function waitForResult(requestPayment: () => Promise<void>) {
  const { App } = await import('@capacitor/app')
  let timer: ReturnType<typeof setTimeout> | undefined
  let rejectWithTimeout = () => {}
  const listener = await App.addListener('appStateChange', ({ isActive }) => {
    clearTimeout(timer)
    if (isActive) timer = setTimeout(() => rejectWithTimeout(), WECHAT_ANSWER_TIMEOUT_MS)
  })
  const returnTimeout = new Promise<never>((_, reject) => (rejectWithTimeout = () => reject(createTimeoutError())))
  await Promise.race([requestPayment(), returnTimeout]).finally(() => {
    clearTimeout(timer)
    void listener.remove()
  })
}

let paymentCount = 0

/**
 * Starts a WeChat payment prepared by the server and resolves when it is paid. After a timeout (see `isTimeout`) the
 * result is unknown.
 */
export async function payByWechat(order: Record<string, unknown>) {
  // the server's spelling of the names varies, for example "partnerid" and "partnerId"
  const fields = new Map(Object.entries(order).map(([name, value]) => [name.toLowerCase(), String(value ?? '')]))
  const field = (name: string) => fields.get(name) ?? ''
  const { CapacitorWechat } = await loadWechatPlugin()
  const request = {
    partnerId: field('partnerid'),
    prepayId: field('prepayid'),
    nonceStr: field('noncestr'),
    timeStamp: field('timestamp'),
    package: field('package'),
    sign: field('sign') || field('paysign'),
  }
  const payment = ++paymentCount
  await waitForResult(() => CapacitorWechat.sendPaymentRequest(request)).catch(error => {
    // the plugin rejects a payment without a result when the next one begins
    throw payment === paymentCount ? error : createTimeoutError()
  })
}
