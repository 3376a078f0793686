import type { TalentApplication } from '@/api/kol'
import type { TextKey } from '@/locale/english'

/** Types to apply for, in display order. */
export const TYPES = [
  { value: 'FOOD', title: 'kolAdd.food' },
  { value: 'TRAVEL', title: 'kolAdd.travel' },
  { value: 'TRADE_BUYER', title: 'kolAdd.purchase' },
  { value: 'TRADE_SUPPLY', title: 'kolAdd.supply' },
] as const

/** Platform names of the server, in display order. */
export const PLATFORMS: Record<string, TextKey> = {
  instagram: 'kolAdd.instagram',
  tiktok: 'kolAdd.tiktok',
  youtube: 'kolAdd.youtube',
  xiaohongshu: 'kolAdd.xiaohongshu',
  weibo: 'kolAdd.weibo',
  douyin: 'kolAdd.douyin',
  videoaccount: 'kolAdd.videoAccount',
  snapchat: 'kolAdd.snapchat',
  whatsapp: 'kolAdd.whatsapp',
}

export interface Entered extends TalentApplication {
  /** The platform and account being entered. */
  platform: string
  account: string
}

export const fresh = (): Entered => ({ contact: '', introduction: '', type: '', platforms: [], platform: '', account: '' })

/** Only one account can be added per platform. */
export const isTaken = ({ platforms, platform }: Entered) => platforms.some(entry => entry.platform === platform)
