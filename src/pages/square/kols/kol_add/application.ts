import type { TalentApplication } from '@/api/kol'
import type { TextKey } from '@/locale/english'

/** What one can apply as, in its order. */
export const TYPES = [
  { value: 'FOOD', title: 'kolAdd.food' },
  { value: 'TRAVEL', title: 'kolAdd.travel' },
  { value: 'TRADE_BUYER', title: 'kolAdd.purchase' },
  { value: 'TRADE_SUPPLY', title: 'kolAdd.supply' },
] as const

/** As the server calls them, in the order in which they are offered. */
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
  /** The account that is being typed. */
  platform: string
  account: string
}

export const fresh = (): Entered => ({ contact: '', introduction: '', type: '', platforms: [], platform: '', account: '' })

/** Each platform has one account. */
export const isTaken = ({ platforms, platform }: Entered) => platforms.some(entry => entry.platform === platform)
