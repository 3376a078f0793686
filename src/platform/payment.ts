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

/** Hands WeChat a payment as the server has prepared it; settles when it was paid there. */
export async function payByWechat(order: Record<string, unknown>) {
  // the service itself writes "partnerid", others "partnerId"
  const fields = new Map(Object.entries(order).map(([name, value]) => [name.toLowerCase(), String(value ?? '')]))
  const field = (name: string) => fields.get(name) ?? ''
  const { CapacitorWechat } = await wechat()
  await CapacitorWechat.sendPaymentRequest({
    partnerId: field('partnerid'),
    prepayId: field('prepayid'),
    nonceStr: field('noncestr'),
    timeStamp: field('timestamp'),
    package: field('package'),
    sign: field('sign') || field('paysign'),
  })
}
