import { onDeepLink } from '@/platform/links'
import { openPage } from '@/utils/screen/pageStack'

const PAYPAL_RETURN = 'tesmira://paypal/callback'

/**
 * Parses the link that opens the app after the user has approved or cancelled a payment at PayPal. Returns undefined
 * for other links, and if there is no order id.
 */
export function parsePaypalReturn(link: string) {
  const [address = '', ...rest] = link.split('?')
  if (!address.startsWith(PAYPAL_RETURN)) return undefined
  const values: Record<string, string> = {}
  try {
    for (const pair of rest.join('?').split('&')) {
      const [key = '', value = ''] = pair.split('=')
      if (key) values[decodeURIComponent(key)] = decodeURIComponent(value)
    }
  } catch {
    return undefined
  }
  const internalOrderId = values.internalOrderId || values.orderId
  if (!internalOrderId) return undefined
  return {
    internalOrderId,
    paypalOrderId: values.paypalOrderId || values.token || undefined,
    status: values.status || undefined,
  }
}

/**
 * The system may report a link twice: as the link that started the app, and as a new one. The second report is ignored
 * within this time.
 */
const DUPLICATE_LINK_MS = 1000

/**
 * Whenever PayPal's return link opens the app, opens the page that completes the payment or shows that it was
 * cancelled, but not before `ready` has resolved. Ignores other links.
 */
export function handleLinks(ready: Promise<unknown>) {
  let lastLink = { link: '', time: 0 }
  return onDeepLink(async link => {
    const isRepeated = link === lastLink.link && Math.abs(Date.now() - lastLink.time) < DUPLICATE_LINK_MS
    lastLink = { link, time: Date.now() }
    const result = parsePaypalReturn(link)
    if (!result || isRepeated) return
    await ready
    openPage('/pages/paypal/callback/index', result)
  })
}
