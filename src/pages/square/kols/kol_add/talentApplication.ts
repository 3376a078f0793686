import type { TalentApplication } from '@/api/kol'
import type { TextKey } from '@/locale/english'

/** Talent types for which users can apply, in display order. */
export const APPLICATION_TYPES = [
  { value: 'FOOD', title: 'kolAdd.food' },
  { value: 'TRAVEL', title: 'kolAdd.travel' },
  { value: 'TRADE_BUYER', title: 'kolAdd.purchase' },
  { value: 'TRADE_SUPPLY', title: 'kolAdd.supply' },
] as const

/** Titles of the social platforms, in display order. The keys are the server's names. */
export const PLATFORM_TITLES: Record<string, TextKey> = {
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

/** Values of the application form. */
export interface TalentApplicationForm extends TalentApplication {
  /** The platform and account that the user is entering, before they are added to `platforms`. */
  platform: string
  account: string
}

export const getInitialValues = (): TalentApplicationForm => ({
  contact: '',
  introduction: '',
  type: '',
  platforms: [],
  platform: '',
  account: '',
})

/** Whether the form already contains an account on the selected platform. Each platform can be added only once. */
export const isPlatformAdded = ({ platforms, platform }: TalentApplicationForm) =>
  platforms.some(entry => entry.platform === platform)
