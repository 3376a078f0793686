import { kefuConfig } from '@/api/home'
import { useAppStore } from '@/store/app'
import { Cache } from '@/utils/storage/cache'

/** Asks where the customer service's web page is to be found. */
export async function getChatUrL(signal?: AbortSignal) {
  const { yzfUrl } = (await kefuConfig(signal)).data
  if (!yzfUrl) return
  useAppStore().SET_CHATURL(yzfUrl)
  Cache.set('chatUrl', yzfUrl)
}
