import { isPhone } from './system'
import { wechat } from './wechat'

/** Services whose own app on the phone takes the payment. */
export type PayProvider = 'wxpay' | 'alipay'

/** Whether such an app can be asked. Only WeChat has a plugin. */
export async function canPayBy(provider: PayProvider) {
  if (!isPhone || provider !== 'wxpay') return false
  const { CapacitorWechat } = await wechat()
  return (await CapacitorWechat.isInstalled()).installed
}

/** WeChat answers while it gives the screen back, or never. */
const WECHAT_ANSWER_TIMEOUT_MS = 4000

/** Whoever comes back from WeChat by the list of open apps brings no answer: then this fails with a time-out. */
async function untilBack(ask: () => Promise<void>) {
  const { App } = await import('@capacitor/app')
  let timer: ReturnType<typeof setTimeout> | undefined
  let giveUp = () => {}
  const listener = await App.addListener('appStateChange', ({ isActive }) => {
    clearTimeout(timer)
    if (isActive) timer = setTimeout(() => giveUp(), WECHAT_ANSWER_TIMEOUT_MS)
  })
  const back = new Promise<never>((_, reject) => (giveUp = () => reject(new DOMException('WeChat has not answered', 'TimeoutError'))))
  await Promise.race([ask(), back]).finally(() => {
    clearTimeout(timer)
    void listener.remove()
  })
}

/**
 * Hands WeChat a payment as the server has prepared it; settles when it was paid there. After a time-out nobody knows:
 * see `isTimeout`.
 */
export async function payByWechat(order: Record<string, unknown>) {
  // the service itself writes "partnerid", others "partnerId"
  const fields = new Map(Object.entries(order).map(([name, value]) => [name.toLowerCase(), String(value ?? '')]))
  const field = (name: string) => fields.get(name) ?? ''
  const { CapacitorWechat } = await wechat()
  const request = {
    partnerId: field('partnerid'),
    prepayId: field('prepayid'),
    nonceStr: field('noncestr'),
    timeStamp: field('timestamp'),
    package: field('package'),
    sign: field('sign') || field('paysign'),
  }
  await untilBack(() => CapacitorWechat.sendPaymentRequest(request))
}
