import { afterEach, expect, test, vi } from 'vitest'
import { HOME } from '@/config/pages'
import { onDeepLink } from '@/platform/links'
import { openPages, closeAllAndOpen } from '@/utils/screen/pageStack'
import { handleLinks, parsePaypalReturn } from './deepLink'

vi.mock('@/platform/links', () => ({ onDeepLink: vi.fn() }))
afterEach(() => void vi.useRealTimers())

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

test('each payment that comes back opens its screen when the start is over, also the same order cancelled again', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  closeAllAndOpen(HOME)
  let isReady = () => {}
  void handleLinks(new Promise<void>(resolve => (isReady = resolve)))
  const openLink = vi.mocked(onDeepLink).mock.lastCall![0]
  const opened = () => openPages.value.slice(1).map(({ query }) => query)
  const link = `${CALLBACK}?orderId=A%2FB&status=cancelled`
  const values = { internalOrderId: 'A/B', status: 'cancelled' }

  // the system reports the launch link twice
  const handledLinks = [openLink(link), openLink(link)]
  expect(opened()).toEqual([])
  isReady()
  await Promise.all(handledLinks)
  expect(opened()).toEqual([values])

  vi.setSystemTime(Date.now() + 5000)
  await openLink(link)
  await openLink(`${CALLBACK}?orderId=7`)
  expect(opened()).toEqual([values, values, { internalOrderId: '7' }])
})
