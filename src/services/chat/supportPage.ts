import { kefuConfig } from '@/api/home'
import { useAppStore } from '@/store/app'
import { Cache } from '@/utils/storage/cache'

/** Loads the URL of the support web page into the store. */
export async function getChatUrL(signal?: AbortSignal) {
  const { yzfUrl } = (await kefuConfig(signal)).data
  if (!yzfUrl) return
  useAppStore().SET_CHATURL(yzfUrl)
  Cache.set('chatUrl', yzfUrl)
}
