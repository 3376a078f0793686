import { config } from '@/config/app'
import { isNativeApp } from './system'

/** False in an installed app that was built without the ID that WeChat requires. Browsers tell users to install it. */
export const canOfferWechat = !isNativeApp || config.WECHAT_APP_ID !== ''

/** Returns the initialized WeChat plugin, in an object because `await` would treat the plugin itself as a promise. */
export async function loadWechatPlugin() {
  const { CapacitorWechat } = await import('@capgo/capacitor-wechat')
  await CapacitorWechat.initialize({ appId: config.WECHAT_APP_ID, universalLink: config.WECHAT_UNIVERSAL_LINK })
  return { CapacitorWechat }
}
