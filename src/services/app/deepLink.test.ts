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
  [
    `${CALLBACK}?internalOrderId=&orderId=a+b&paypalOrderId=1&paypalOrderId=2&token=3&=x&note`,
    { internalOrderId: 'a+b', paypalOrderId: '2' },
  ],
  [`${CALLBACK}X?internalOrderId=7=8`, { internalOrderId: '7' }],
  [`${CALLBACK}?paypalOrderId=9&status=approved`, undefined],
  [`${CALLBACK}?internalOrderId=%E0%A4%A`, undefined],
  ['tesmira://other/path?internalOrderId=1', undefined],
  ['https://www.tesmira.example/paypal/callback?internalOrderId=1', undefined],
  ['', undefined],
])('parsePaypalReturn(%j) returns %j', (link, expectedQuery) => {
  expect(parsePaypalReturn(link)).toEqual(expectedQuery)
})

test('PayPal’s return links open their page after the app has started, and duplicate reports are ignored', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  closeAllAndOpen(HOME)
  let finishStart = () => {}
  void handleLinks(new Promise<void>(resolve => (finishStart = resolve)))
  const openLink = vi.mocked(onDeepLink).mock.lastCall![0]
  const getOpenedQueries = () => openPages.value.slice(1).map(({ query }) => query)
  const link = `${CALLBACK}?orderId=A%2FB&status=cancelled`
  const expectedQuery = { internalOrderId: 'A/B', status: 'cancelled' }

  // the system reports the launch link twice
  const handledLinks = [openLink(link), openLink(link)]
  expect(getOpenedQueries()).toEqual([])
  finishStart()
  await Promise.all(handledLinks)
  expect(getOpenedQueries()).toEqual([expectedQuery])

  vi.setSystemTime(Date.now() + 5000)
  await openLink(link)
  await openLink(`${CALLBACK}?orderId=7`)
  expect(getOpenedQueries()).toEqual([expectedQuery, expectedQuery, { internalOrderId: '7' }])
})
