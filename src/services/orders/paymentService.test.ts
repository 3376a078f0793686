import { beforeEach, expect, test, vi } from 'vitest'
import { capturePayPalOrder, unifiedPaymentOrder } from '@/api/order'
import { openExternally } from '@/platform/opener'
import { canPayBy, payByWechat } from '@/platform/payment'
import { storage } from '@/utils/storage/cache'
import { paymentService, payOrder } from './paymentService'
import { getPendingCapture, capturePayPalPayment } from './paypal'
import { storePendingPayment, consumePendingPayment } from './pendingPayment'
import { NoResponseError, RefusedError, SignInRequiredError } from '@/utils/server/errors'

vi.mock('@/api/order', () => ({ capturePayPalOrder: vi.fn(), unifiedPaymentOrder: vi.fn() }))
vi.mock('@/platform/payment', () => ({ canPayBy: vi.fn(), payByWechat: vi.fn() }))
vi.mock('@/platform/opener', async original => ({ ...(await original<object>()), openExternally: vi.fn() }))

const mockPayment = (data: object) => vi.mocked(unifiedPaymentOrder).mockResolvedValue({ code: 200, data })
const getSentPayments = () => vi.mocked(unifiedPaymentOrder).mock.calls.map(([body]) => body)
beforeEach(() => {
  storage.removeItem('paypal_asked')
  vi.mocked(unifiedPaymentOrder).mockReset()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

const validRequest = { orderId: 7, paymentMethod: 'PayPal', totalPrice: '12.50', currency: 'USD', description: 'Hunza' }

test.each([
  [{ orderId: undefined, totalPrice: 0 }, 'Missing orderId for unified payment'],
  [{ paymentMethod: '' }, 'Missing paymentMethod'],
  ...[0, -1, 'ask', undefined, Infinity].map((totalPrice): [object, string] => [{ totalPrice }, 'Invalid totalPrice']),
  [{ currency: undefined }, 'Missing currency'],
  [{ description: '' }, 'Missing description'],
])('a payment with %o is not sent', async (invalidFields, message) => {
  await expect(paymentService.unifiedOrder({ ...validRequest, ...invalidFields })).rejects.toThrow(message)
  expect(getSentPayments()).toEqual([])
})

test('a prepared payment contains the data that its payment service needs', async () => {
  mockPayment({ paymentUrl: 'https://paypal.example', orderNumber: 'T7', transactionId: 'EC', qrCode: 'code' })
  expect(await paymentService.unifiedOrder(validRequest)).toEqual({
    provider: 'paypal',
    orderInfo: { approveUrl: 'https://paypal.example', orderNumber: 'T7', transactionId: 'EC' },
  })
  expect(getSentPayments()).toEqual([
    {
      orderId: 7,
      paymentMethod: 'paypal',
      currency: 'USD',
      amount: 12.5,
      description: 'Hunza',
      returnUrl: null,
      cancelUrl: null,
    },
  ])
  expect(await paymentService.unifiedOrder({ ...validRequest, paymentMethod: 'wechat' })).toEqual({
    provider: 'wxpay',
    orderInfo: {},
    orderNumber: 'T7',
    transactionId: 'EC',
  })
  expect(await paymentService.unifiedOrder({ ...validRequest, paymentMethod: 'alipay' })).toMatchObject({
    provider: 'alipay',
    orderInfo: { qrCode: 'code', paymentUrl: 'https://paypal.example' },
  })
  await expect(paymentService.unifiedOrder({ ...validRequest, paymentMethod: 'card' })).rejects.toThrow(
    'Unsupported payment method: card',
  )
})

const order = { orderId: 7, orderNumber: 'T7', productName: 'Hunza', amount: 12.5, currency: 'USD' }

test('a PayPal payment fails if its page cannot be opened, and its stored data can be read only once', async () => {
  mockPayment({})
  await expect(payOrder(order, 'paypal')).rejects.toThrow('Payment failed')
  mockPayment({ paymentUrl: 'javascript:alert(1)' })
  await expect(payOrder(order, 'paypal')).rejects.toThrow('Payment failed')
  mockPayment({ paymentUrl: 'https://paypal.example' })
  vi.mocked(openExternally).mockResolvedValueOnce(false)
  await expect(payOrder(order, 'paypal')).rejects.toThrow('Payment failed')
  vi.mocked(openExternally).mockResolvedValueOnce(true)
  await payOrder(order, 'paypal')
  expect([consumePendingPayment('8'), consumePendingPayment('7'), consumePendingPayment()]).toEqual([
    {},
    { orderId: '7', orderNumber: 'T7', amount: '12.5', currency: 'USD' },
    {},
  ])
})

test('an unconfirmed PayPal payment stays stored, even if another order is paid', async () => {
  vi.mocked(capturePayPalOrder).mockImplementation(async ({ internalOrderId }) => {
    if (internalOrderId === 7) throw new SignInRequiredError({})
    return { code: 200, data: null }
  })
  await expect(capturePayPalPayment(7, 'EC-7')).rejects.toThrow(SignInRequiredError)
  await capturePayPalPayment(8, 'EC-8')
  expect([7, 8].map(getPendingCapture)).toEqual(['EC-7', undefined])
})

test('the error message of a refused payment is stored until the next attempt', async () => {
  storePendingPayment({ error: 'of another order' })
  vi.mocked(unifiedPaymentOrder).mockRejectedValueOnce(new RefusedError('CURRENCY_NOT_SUPPORTED'))
  await expect(payOrder(order, 'paypal')).rejects.toThrow('CURRENCY_NOT_SUPPORTED')
  expect(storage.getItem('paypal_pending_error_msg')).toBe('CURRENCY_NOT_SUPPORTED')
  mockPayment({ paymentUrl: 'https://paypal.example' })
  vi.mocked(openExternally).mockResolvedValueOnce(true)
  await payOrder(order, 'paypal')
  expect(storage.getItem('paypal_pending_error_msg')).toBe('')
})

test('a payment whose app is missing is not sent, and WeChat gets the payment data from the server', async () => {
  vi.mocked(canPayBy).mockResolvedValueOnce(false)
  await expect(payOrder(order, 'zhifubao')).rejects.toThrow('Alipay cannot be used on this phone')
  expect(getSentPayments()).toEqual([])
  vi.mocked(canPayBy).mockResolvedValue(true)
  mockPayment({ paymentParams: { prepayid: 'wx7' } })
  vi.mocked(payByWechat)
    .mockResolvedValueOnce()
    .mockRejectedValueOnce(new Error('User cancelled'))
    .mockRejectedValueOnce(new DOMException('', 'TimeoutError'))
  await payOrder(order, 'weixin')
  expect(payByWechat).toHaveBeenCalledWith({ prepayid: 'wx7' })
  await expect(payOrder(order, 'weixin')).rejects.toThrow('Payment failed')
  // the payment may have succeeded, so this must not be reported as refused
  await expect(payOrder(order, 'weixin')).rejects.toBeInstanceOf(NoResponseError)
})
