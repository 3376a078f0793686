import { expect, test, vi } from 'vitest'
import { isTimeout } from './http'
import { payByWechat } from './payment'

let replacePayment = () => {}
/** Like the plugin, rejects a payment without a result when the next one begins. */
const sendPaymentRequest = () => {
  replacePayment()
  return new Promise<void>((_, reject) => (replacePayment = () => reject(new Error('Request superseded'))))
}
vi.mock('./wechat', () => ({ loadWechatPlugin: async () => ({ CapacitorWechat: { sendPaymentRequest } }) }))
vi.mock('@capacitor/app', () => ({ App: { addListener: async () => ({ remove() {} }) } }))

test('the result of a payment is unknown if the next one begins before it', async () => {
  const outcome = payByWechat({}).catch(isTimeout)
  void payByWechat({})
  expect(await outcome).toBe(true)
})
