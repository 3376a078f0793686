import { onDeepLink } from '@/platform/links'
import { openPage } from '@/utils/screen/pageStack'

const PAYPAL_RETURN = 'tesmira://paypal/callback'

/** Parses the link that PayPal's approval page returns to. Returns undefined for other links, and for links without an order id. */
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
  return { internalOrderId, paypalOrderId: values.paypalOrderId || values.token || undefined, status: values.status || undefined }
}

/** The system may report the same link twice, as launch link and as new link. Repetitions within this time are ignored. */
const DUPLICATE_LINK_MS = 1000

/** Opens the page for each deep link, once `ready` has resolved. */
export function handleLinks(ready: Promise<unknown>) {
  let last = { link: '', time: 0 }
  return onDeepLink(async link => {
    const isRepeated = link === last.link && Math.abs(Date.now() - last.time) < DUPLICATE_LINK_MS
    last = { link, time: Date.now() }
    const result = parsePaypalReturn(link)
    if (!result || isRepeated) return
    await ready
    openPage('/pages/paypal/callback/index', result)
  })
}
