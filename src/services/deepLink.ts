import { onLink } from '@/platform/links'
import { storage } from '@/utils/cache'
import { openPage } from '@/utils/pageStack'

const PAYPAL_RETURN = 'tesmira://paypal/callback'

/** What PayPal's approval page sends back; nothing for any other link, or one without an order. */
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

/** Opens what links ask for, once the app is ready for it. */
export function handleLinks(ready: Promise<unknown>) {
  let isFirst = true
  return onLink(async link => {
    // Android hands over the link that once started the app whenever it revives the app
    const isRepeated = isFirst && storage.getItem('lastLink') === link
    isFirst = false
    const result = parsePaypalReturn(link)
    if (!result || isRepeated) return
    storage.setItem('lastLink', link)
    await ready
    openPage('/pages/paypal/callback/index', result)
  })
}
