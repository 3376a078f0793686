import { t } from '@/locale/translator'
import { record, text } from '@/utils/server/read'
import { request, type Envelope } from '@/utils/server/request'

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
  postCount?: number
  signature?: string
  isPromoter?: boolean
  businessType?: string
  rechargeSwitch?: boolean
}

export const getUserInfo = () => request.get<UserRecord>('user', undefined, { quiet: true })

/** Another user, as anybody may see them; `lang` is a language tag. */
const profile = record({}, { nickname: text, avatar: text, lang: text })

export const getUserBasic = (uid: number | string, signal?: AbortSignal) => request.get('user/basic', { uid }, { read: profile, quiet: true, signal })

/** Changes one field of the signed-in user. */
export const userEdit = (change: { nickname: string } | { avatar: string }) => request.post('user/edit', change)

/** Ends the sign-in on the server. */
export const getLogout = () => request.post('user/logout', undefined, { quiet: true })

/** What the server puts on the Profile tab. */
export interface ProfileMenu {
  routine_my_menus: MenuEntry[]
  /** `url` is a web address without its scheme. */
  routine_my_banner?: { pic: string; url: string }[]
}

export interface MenuEntry {
  name: string
  pic: string
  /** The address of a screen. */
  url: string
  /** The heading that the entry stands under; most stand under the tab's own. */
  group?: string
}

export const getMenuList = () => request.get<ProfileMenu>('user/menu', undefined, { quiet: true })

export interface SupportAgent {
  uid: number | string
  nickname?: string
  avatar?: string
}

export const serviceList = () => request.get<SupportAgent[]>('user/service/list')

/** Tells the server in which language the user reads the app. */
export const updateUserLanguage = (language: string, signal?: AbortSignal) => request.post('user/language', { language }, { signal, quiet: true })
export const updateUserShippingCountry = (countryCode: string) => request.post('user/shipping-country', { countryCode }, { quiet: true })
export const updateUserCurrency = (currency: string) => request.post('user/currency', { currency }, { quiet: true })

/** The screens read a refusal of these calls as a reply; only a call without an answer fails. */
const refusalAsReply = (call: Promise<Envelope>) =>
  call.catch((failure): Envelope => {
    if (typeof failure === 'string') return { code: 500, message: failure === t('request.unknownError') ? '' : failure, data: null }
    throw failure
  })

export const deleteUserData = (uid: number | string) => refusalAsReply(request.post('user/data/delete', { uid }))
export const deactivateAccount = (uid: number | string) => refusalAsReply(request.post('user/deactivate', { uid }))

/** Something that the user did with a thing: marked, followed, looked at or booked it. */
export interface UserAction {
  actionType: 'FAVORITE' | 'FOLLOW' | 'VIEW' | 'BOOKING'
  targetType: string
  targetId: number | string
}

export const action = (done: UserAction) => refusalAsReply(request.post('user/action', done))
export const actionCancel = (done: UserAction) => refusalAsReply(request.post('user/action/cancel', done))


/** Ties the signed-in user to the one whose link brought them here. */
export const bindSpread = (spread: string) => request.post('user/spread/bind', { spread }, { quiet: true })
