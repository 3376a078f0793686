import { t } from '@/locale/translator'
import { flag, id, list, number, withDefault, record, text, type Infer, type Schema } from '@/utils/server/read'
import { backend, type CallOptions, type Envelope } from '@/utils/server/backend'
import { RefusedError, SignInRequiredError } from '@/utils/server/errors'
import { sendInOrder } from '@/utils/server/sendInOrder'
import { userId } from '@/utils/server/session'

/** The signed-in user: profile, points, balance and counts. */
export const userSchema = record(
  {},
  {
    uid: id,
    nickname: text,
    avatar: text,
    phone: text,
    /** The calling code of `phone`, digits only. */
    phoneCode: text,
    email: text,
    /** Whether the onboarding survey is completed. Any value other than `true` means no. */
    isComplete: (value: unknown) => value === true,
    /** Points. */
    integral: number,
    /** The balance. */
    nowMoney: number,
    /** Commission earned as promoter. */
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
export type UserRecord = Infer<typeof userSchema>

/**
 * Returns where the user gets verification codes before their account is changed: the phone number after its calling
 * code or, without one, the e-mail address.
 */
export const getVerifiedAccount = ({ phone, phoneCode = '', email }: UserRecord) => (phone ? phoneCode + phone : email)

/** Rejects a record that the server has returned for another user. */
const ownUserSchema: Schema<UserRecord> = value => {
  const user = userSchema(value)
  const isOther = user?.uid !== undefined && userId.value !== undefined && String(user.uid) !== String(userId.value)
  return isOther ? undefined : user
}

/** Returns the signed-in user. */
export const getUserInfo = () => backend.get('user', undefined, { schema: ownUserSchema, isBackground: true })

/** Stands in for a lost response when the request has turned out to be successful. */
export const CONFIRMED_RESPONSE: Envelope<null> = { code: 200, data: null }

/**
 * For requests that change the user and whose response was lost: loads the user and checks whether the change has
 * arrived.
 */
export const findInUserRecord = (isChanged: (user: UserRecord) => boolean) => () => async () =>
  isChanged((await getUserInfo()).data) && CONFIRMED_RESPONSE

/** What everybody can see of a user. `lang` is a language tag such as "en". */
const publicProfileSchema = record({}, { nickname: text, avatar: text, lang: text })

/** Returns the public profile of any user. */
export const getUserBasic = (uid: number | string, signal?: AbortSignal) =>
  backend.get('user/basic', { uid }, { schema: publicProfileSchema, isBackground: true, signal })

/** Changes the nickname or the avatar of the signed-in user. */
export const userEdit = sendInOrder((change: { nickname?: string; avatar?: string }) =>
  backend.post('user/edit', change, {
    onLostResponse: findInUserRecord(
      ({ nickname, avatar }) => (change.nickname ?? nickname) === nickname && (change.avatar ?? avatar) === avatar,
    ),
  }),
)

/** Changes the business type of the signed-in user's company. */
export const editCompanyInfo = sendInOrder((change: { businessType: string }) =>
  backend.post('user/company/edit', change, { onLostResponse: 'repeatable' }),
)

/** Signs out on the server: the token becomes invalid. */
export const getLogout = () =>
  backend.post('user/logout', undefined, { isBackground: true, onLostResponse: 'repeatable' })

const menuEntrySchema = record(
  {
    name: text,
    /** Path of the screen that it opens. */
    url: text,
  },
  {
    pic: text,
    /** Heading of the section that contains the entry; empty for the first section. */
    group: text,
  },
)
export type ProfileMenuEntry = Infer<typeof menuEntrySchema>

/** The menu and the banners of the Profile tab, which the server defines. */
const profileMenuSchema = record({
  routine_my_menus: list(menuEntrySchema),
  /** `url` is a web URL without its scheme. */
  routine_my_banner: list(record({ pic: text, url: withDefault(text, '') })),
})

/** Returns the menu and the banners of the Profile tab. */
export const getMenuList = (signal?: AbortSignal) =>
  backend.get('user/menu', undefined, { schema: profileMenuSchema, isBackground: true, signal })

const supportAgentSchema = record({ uid: id }, { nickname: text, avatar: text })
export type SupportAgent = Infer<typeof supportAgentSchema>

/** Returns the support agents with whom the user can chat. */
export const serviceList = (signal?: AbortSignal) =>
  backend.get('user/service/list', undefined, { schema: list(supportAgentSchema), signal })

/** Stores the user's app language on the server. */
export const updateUserLanguage = (language: string, signal?: AbortSignal) =>
  backend.post('user/language', { language }, { signal, isBackground: true, onLostResponse: 'repeatable' })
export const updateUserShippingCountry = sendInOrder((countryCode: string) =>
  backend.post('user/shipping-country', { countryCode }, { isBackground: true, onLostResponse: 'repeatable' }),
)
export const updateUserCurrency = sendInOrder((currency: string) =>
  backend.post('user/currency', { currency }, { isBackground: true, onLostResponse: 'repeatable' }),
)

/**
 * If the server refuses the request, returns a response with the code 500 instead of throwing. Other errors are thrown.
 */
const returnRefusal = (request: Promise<Envelope>) =>
  request.catch((error): Envelope => {
    if (error instanceof RefusedError)
      return { code: 500, message: error.message === t('request.unknownError') ? '' : error.message, data: null }
    throw error
  })

/** Deletes the user's data, but not the account. */
export const deleteUserData = (uid: number | string) =>
  returnRefusal(backend.post('user/data/delete', { uid }, { onLostResponse: 'repeatable' }))

/** For a lost response: the account is deleted if the server rejects its token. */
async function findDeletion() {
  await getUserInfo()
  return async () => {
    try {
      await getUserInfo()
      return false
    } catch (error) {
      if (error instanceof SignInRequiredError) return CONFIRMED_RESPONSE
      throw error
    }
  }
}
/** Deletes the account. */
export const deactivateAccount = (uid: number | string) =>
  returnRefusal(backend.post('user/deactivate', { uid }, { onLostResponse: findDeletion }))

/** What a user does with an item, such as a tour or a company. `targetType` says what `targetId` identifies. */
export interface UserItemAction {
  actionType: 'FAVORITE' | 'FOLLOW' | 'VIEW' | 'BOOKING'
  targetType: string
  targetId: number | string
}

/**
 * Adds an item to the user's favourites or follows it, or reports that the user has viewed it or opened its booking
 * form.
 */
export const action = (userAction: UserItemAction, options?: CallOptions) =>
  returnRefusal(backend.post('user/action', userAction, { ...options, onLostResponse: 'repeatable' }))
/** Removes an item from the user's favourites, or stops following it. */
export const actionCancel = (userAction: UserItemAction) =>
  returnRefusal(backend.post('user/action/cancel', userAction, { onLostResponse: 'repeatable' }))

/** Tells the server whose link has brought the signed-in user to the app. */
export const bindReferrer = (referrerId: string) =>
  backend.post('user/spread/bind', { spread: referrerId }, { isBackground: true, onLostResponse: 'repeatable' })
