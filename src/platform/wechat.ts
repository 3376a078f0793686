import { config } from '@/config/app'

/** Returns the initialized WeChat plugin, in an object because `await` would treat the plugin itself as a promise. */
export async function loadWechatPlugin() {
  const { CapacitorWechat } = await import('@capgo/capacitor-wechat')
  await CapacitorWechat.initialize({ appId: config.WECHAT_APP_ID, universalLink: config.WECHAT_UNIVERSAL_LINK })
  return { CapacitorWechat }
}
