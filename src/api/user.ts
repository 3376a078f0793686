import { t } from '@/locale/translator'
import { flag, id, list, number, or, record, text, type Read } from '@/utils/server/read'
import { request, type Envelope } from '@/utils/server/request'

/** The signed-in user as the user service returns it. */
export const userRecord = record(
  {},
  {
    uid: id,
    nickname: text,
    avatar: text,
    phone: text,
    /** Calling code of the phone, digits alone. */
    phoneCode: text,
    email: text,
    /** The onboarding survey is done: nothing but `true` says so. */
    isComplete: (value: unknown) => value === true,
    integral: number,
    nowMoney: number,
    brokeragePrice: number,
    experience: number,
    couponCount: number,
    collectCount: number,
    fansCount: number,
    followingCount: number,
    likeCount: number,
    postCount: number,
    signature: text,
    isPromoter: flag,
    businessType: text,
    rechargeSwitch: flag,
  },
)
export type UserRecord = Read<typeof userRecord>

export const getUserInfo = () => request.get('user', undefined, { read: userRecord, quiet: true })

/** Another user, as anybody may see them; `lang` is a language tag. */
const profile = record({}, { nickname: text, avatar: text, lang: text })

export const getUserBasic = (uid: number | string, signal?: AbortSignal) => request.get('user/basic', { uid }, { read: profile, quiet: true, signal })

/** Changes one field of the signed-in user. */
export const userEdit = (change: { nickname: string } | { avatar: string }) => request.post('user/edit', change)

/** Changes what the signed-in user's company does. */
export const editCompanyInfo = (change: { businessType: string }) => request.post('user/company/edit', change)

/** Ends the sign-in on the server. */
export const getLogout = () => request.post('user/logout', undefined, { quiet: true })

const menuEntry = record(
  {
    name: text,
    /** The address of a screen. */
    url: text,
  },
  {
    pic: text,
    /** The heading that the entry stands under; most stand under the tab's own. */
    group: text,
  },
)
export type MenuEntry = Read<typeof menuEntry>

/** What the server puts on the Profile tab. */
const profileMenu = record({
  routine_my_menus: list(menuEntry),
  /** `url` is a web address without its scheme. */
  routine_my_banner: list(record({ pic: text, url: or(text, '') })),
})

export const getMenuList = (signal?: AbortSignal) => request.get('user/menu', undefined, { read: profileMenu, quiet: true, signal })

const supportAgent = record({ uid: id }, { nickname: text, avatar: text })
export type SupportAgent = Read<typeof supportAgent>

export const serviceList = (signal?: AbortSignal) => request.get('user/service/list', undefined, { read: list(supportAgent), signal })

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

export const action = (done: UserAction, options?: { quiet: boolean }) => refusalAsReply(request.post('user/action', done, options))
export const actionCancel = (done: UserAction) => refusalAsReply(request.post('user/action/cancel', done))

/** Ties the signed-in user to the one whose link brought them here. */
export const bindSpread = (spread: string) => request.post('user/spread/bind', { spread }, { quiet: true })
