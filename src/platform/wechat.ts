import { config } from '@/config/app'

/** WeChat's plugin, ready to be asked; in a record, since a plugin by itself would pass for a promise. */
export async function wechat() {
  const { CapacitorWechat } = await import('@capgo/capacitor-wechat')
  await CapacitorWechat.initialize({ appId: config.WECHAT_APP_ID, universalLink: config.WECHAT_UNIVERSAL_LINK })
  return { CapacitorWechat }
}
