import { expect, test } from 'vitest'
import { parsePaypalReturn } from './deepLink'

const CALLBACK = 'tesmira://paypal/callback'

test.each([
  [`${CALLBACK}?orderId=42&status=cancelled`, { internalOrderId: '42', status: 'cancelled' }],
  [`${CALLBACK}?internalOrderId=A%2FB&token=9`, { internalOrderId: 'A/B', paypalOrderId: '9' }],
  [`${CALLBACK}?internalOrderId=&orderId=a+b&paypalOrderId=1&paypalOrderId=2&token=3&=x&note`, { internalOrderId: 'a+b', paypalOrderId: '2' }],
  [`${CALLBACK}X?internalOrderId=7=8`, { internalOrderId: '7' }],
  [`${CALLBACK}?paypalOrderId=9&status=approved`, undefined],
  [`${CALLBACK}?internalOrderId=%E0%A4%A`, undefined],
  ['tesmira://other/path?internalOrderId=1', undefined],
  ['https://www.tesmira.example/paypal/callback?internalOrderId=1', undefined],
  ['', undefined],
])('%s', (link, values) => {
  expect(parsePaypalReturn(link)).toEqual(values)
})
