import { expect, test, vi } from 'vitest'
import { HOME } from '@/config/pages'
import { onLink } from '@/platform/links'
import { openPages, restartAt } from '@/utils/pageStack'
import { handleLinks, parsePaypalReturn } from './deepLink'

vi.mock('@/platform/links', () => ({ onLink: vi.fn() }))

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

/** A start of the app, to which the system hands these links. */
async function start(...links: string[]) {
  restartAt(HOME)
  let isReady = () => {}
  void handleLinks(new Promise<void>(resolve => (isReady = resolve)))
  const handle = vi.mocked(onLink).mock.lastCall![0]
  const handled = links.map(link => handle(link))
  const early = openPages.value.length
  isReady()
  await Promise.all(handled)
  return [early, ...openPages.value.slice(1).map(({ query }) => query)]
}

test('a payment that comes back opens its screen when the start is over, and not again when the phone revives the app', async () => {
  const link = `${CALLBACK}?internalOrderId=A%2FB&paypalOrderId=9`
  const values = { internalOrderId: 'A/B', paypalOrderId: '9' }
  expect(await start(link)).toEqual([1, values])
  expect(await start(link)).toEqual([1])
  expect(await start(`${CALLBACK}?orderId=7`, link)).toEqual([1, { internalOrderId: '7' }, values])
})
