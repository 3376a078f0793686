import { t } from '@/locale/translator'
import { flag, id, list, number, or, record, text, type Read } from '@/utils/server/read'
import { backend, type Envelope } from '@/utils/server/backend'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'

/** The signed-in user's record in the user service. */
export const userRecord = record(
  {},
  {
    uid: id,
    nickname: text,
    avatar: text,
    phone: text,
    /** Country calling code, digits only. */
    phoneCode: text,
    email: text,
    /** Whether the onboarding survey is completed. Any value other than `true` means no. */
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

export const getUserInfo = () => backend.get('user', undefined, { read: userRecord, isBackground: true })

/** The envelope for a request that succeeded although its response was lost. */
export const confirmed: Envelope<null> = { code: 200, data: null }

/** For `onLostResponse` of requests that change the user record: checks the record for the change. */
export const findInUserRecord = (isChanged: (user: UserRecord) => boolean) => () => async () => isChanged((await getUserInfo()).data) && confirmed

/** Another user's public profile; `lang` is a language tag. */
const profile = record({}, { nickname: text, avatar: text, lang: text })

export const getUserBasic = (uid: number | string, signal?: AbortSignal) => backend.get('user/basic', { uid }, { read: profile, isBackground: true, signal })

/** Changes one field of the signed-in user. */
export const userEdit = (change: { nickname?: string; avatar?: string }) =>
  backend.post('user/edit', change, {
    onLostResponse: findInUserRecord(({ nickname, avatar }) => (change.nickname ?? nickname) === nickname && (change.avatar ?? avatar) === avatar),
  })

/** Changes the business type of the signed-in user's company. */
export const editCompanyInfo = (change: { businessType: string }) => backend.post('user/company/edit', change, { onLostResponse: 'repeatable' })

/** Invalidates the session on the server. */
export const getLogout = () => backend.post('user/logout', undefined, { isBackground: true, onLostResponse: 'repeatable' })

const menuEntry = record(
  {
    name: text,
    /** Path of a screen. */
    url: text,
  },
  {
    pic: text,
    /** Heading of the menu item's section; empty for the default section. */
    group: text,
  },
)
export type ProfileMenuEntry = Read<typeof menuEntry>

/** The server-defined content of the Profile tab. */
const profileMenu = record({
  routine_my_menus: list(menuEntry),
  /** `url` is a web URL without its scheme. */
  routine_my_banner: list(record({ pic: text, url: or(text, '') })),
})

export const getMenuList = (signal?: AbortSignal) => backend.get('user/menu', undefined, { read: profileMenu, isBackground: true, signal })

const supportAgent = record({ uid: id }, { nickname: text, avatar: text })
export type SupportAgent = Read<typeof supportAgent>

export const serviceList = (signal?: AbortSignal) => backend.get('user/service/list', undefined, { read: list(supportAgent), signal })

/** Stores the user's app language on the server. */
export const updateUserLanguage = (language: string, signal?: AbortSignal) =>
  backend.post('user/language', { language }, { signal, isBackground: true, onLostResponse: 'repeatable' })
export const updateUserShippingCountry = (countryCode: string) => backend.post('user/shipping-country', { countryCode }, { isBackground: true, onLostResponse: 'repeatable' })
export const updateUserCurrency = (currency: string) => backend.post('user/currency', { currency }, { isBackground: true, onLostResponse: 'repeatable' })

/** Returns a rejected request as a normal response, because the screens handle it themselves. Throws only if there is no response. */
const refusalAsReply = (call: Promise<Envelope>) =>
  call.catch((failure): Envelope => {
    if (failure instanceof RefusedError) return { code: 500, message: failure.message === t('request.unknownError') ? '' : failure.message, data: null }
    throw failure
  })

export const deleteUserData = (uid: number | string) => refusalAsReply(backend.post('user/data/delete', { uid }, { onLostResponse: 'unknown' }))

/** Checks whether the account still exists: the token of a deleted account is rejected. */
async function findDeletion() {
  await getUserInfo()
  return async () => {
    try {
      await getUserInfo()
      return false
    } catch (failure) {
      if (failure instanceof SignInRequiredError) return confirmed
      throw failure
    }
  }
}
export const deactivateAccount = (uid: number | string) =>
  refusalAsReply(backend.post('user/deactivate', { uid }, { onLostResponse: { find: findDeletion, otherwise: 'unknown' } }))

/** A user's action on an item, such as marking, following, viewing or booking it. */
export interface UserAction {
  actionType: 'FAVORITE' | 'FOLLOW' | 'VIEW' | 'BOOKING'
  targetType: string
  targetId: number | string
}

export const action = (done: UserAction, options?: { quiet: boolean }) => refusalAsReply(backend.post('user/action', done, { ...options, onLostResponse: 'repeatable' }))
export const actionCancel = (done: UserAction) => refusalAsReply(backend.post('user/action/cancel', done, { onLostResponse: 'repeatable' }))

/** Registers the user whose link brought the signed-in user to the app. */
export const bindReferrer = (spread: string) => backend.post('user/spread/bind', { spread }, { isBackground: true, onLostResponse: 'repeatable' })
