import { request } from '@/utils/request'

/** The signed-in user as the user service returns it. */
export interface UserRecord {
  uid?: number
  nickname?: string
  avatar?: string
  phone?: string
  /** Calling code of the phone, digits alone. */
  phoneCode?: string
  email?: string
  /** The onboarding survey is done. */
  isComplete?: boolean
  integral?: number
  nowMoney?: number
  brokeragePrice?: number
  experience?: number
  couponCount?: number
  collectCount?: number
  fansCount?: number
  followingCount?: number
  likeCount?: number
  signature?: string
  isPromoter?: boolean
  businessType?: string
  rechargeSwitch?: boolean
}

export const getUserInfo = () => request.get<UserRecord>('user')

/** Tells the server in which language the user reads the app. */
export const updateUserLanguage = (language: string, signal?: AbortSignal) => request.post('user/language', { language }, { signal })
