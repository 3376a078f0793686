import {
  flag,
  id,
  list,
  milliseconds,
  number,
  withDefault,
  page,
  record,
  text,
  type Id,
  type Paging,
  type Infer,
} from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

/**
 * A bargain is a product whose price falls each time a friend of the user helps. These fields are sent both in the list
 * of bargains and for a single one.
 */
const offerFields = {
  title: withDefault(text, ''),
  /** Pieces left. */
  quota: withDefault(number, 0),
  /** End of the offer, in milliseconds. */
  stopTime: withDefault(milliseconds, 0),
}
const displayFields = {
  currency: text,
  image: text,
  /** The lowest price that can be reached. */
  minPrice: text,
}

const bargainRowSchema = record({ id, ...offerFields }, displayFields)
export type BargainRow = Infer<typeof bargainRowSchema>

export const getBargainList = (query: Paging, signal?: AbortSignal) =>
  backend.get('bargain/list', query, { schema: page(bargainRowSchema), signal })

const headerSchema = record(
  {
    /** The number of users who have reached the lowest price, and the latest of them. */
    bargainTotal: withDefault(number, 0),
    bargainSuccessList: list(record({ nickName: withDefault(text, ''), title: text }, { avatar: text })),
  },
  {},
)

/** Returns what is shown above the list of bargains. */
export const bargainHeaderApi = (signal?: AbortSignal) =>
  backend.get('bargain/header', undefined, { schema: headerSchema, signal })

const bargainSchema = record(offerFields, {
  ...displayFields,
  /** The price before friends have helped. */
  price: text,
  unitName: text,
  /** Despite the name, the number of users who have reached the lowest price. */
  sales: number,
  /** The description, as HTML. */
  content: text,
  attrValueId: number,
  productId: number,
})
export type Bargain = Infer<typeof bargainSchema>

export const getBargainDetail = (bargainId: Id, signal?: AbortSignal) =>
  backend.get('bargain/detail', { id: bargainId }, { schema: bargainSchema, signal })

/** One user's progress with a bargain. The status codes depend on who views it: see `getBargainStatus`. */
const userBargainSchema = record(
  {
    bargainStatus: withDefault(number, 0),
    /** By how much the price has fallen, and by how much it can still fall. */
    alreadyPrice: withDefault(number, 0),
    surplusPrice: withDefault(number, 0),
    /** 0 to 100 */
    bargainPercent: withDefault(number, 0),
    userHelpList: list(
      record({ nickname: withDefault(text, ''), price: withDefault(text, '') }, { avatar: text, addTimeStr: text }),
    ),
  },
  { storeBargainUserId: id },
)
export type UserBargain = Infer<typeof userBargainSchema>

/**
 * `bargainId` identifies the offer, and `bargainUserId` one user's progress with it; 0 means the signed-in user's own.
 */
interface UserBargainIds {
  bargainId: Id
  bargainUserId: Id
}

/** Returns a user's progress with a bargain, and the friends who have helped. */
export const getBargainUser = (ids: UserBargainIds, signal?: AbortSignal) =>
  backend.get('bargain/user', ids, { schema: userBargainSchema, signal })

const SUBSCRIPTION_REQUIRED_CODE = 'subscribe'

/**
 * For a lost response: checks whether the user now has a bargain for this product. Its status is still 1, because the
 * user's own first price cut is a separate request.
 */
const findStartedBargain = (bargainId: Id) => () => async () => {
  const { bargainStatus, storeBargainUserId } = (await getBargainUser({ bargainId, bargainUserId: 0 })).data
  return (
    bargainStatus === 1 &&
    Boolean(storeBargainUserId) && { code: 200, data: { storeBargainUserId: storeBargainUserId! } }
  )
}

/**
 * Starts a bargain for the signed-in user. Returns the id of the user's bargain, or undefined if the server did not
 * start one and responded with the code "subscribe".
 */
export async function postBargainStart(bargainId: Id) {
  const { code, data } = await backend.post(
    'bargain/start',
    { bargainId },
    {
      schema: withDefault(record({ storeBargainUserId: id }), null),
      acceptedCode: SUBSCRIPTION_REQUIRED_CODE,
      onLostResponse: findStartedBargain(bargainId),
    },
  )
  return String(code) === SUBSCRIPTION_REQUIRED_CODE ? undefined : { storeBargainUserId: data?.storeBargainUserId ?? 0 }
}

/**
 * For a lost response: the price was lowered if both the bargain's status has changed for the signed-in user and
 * `userHelpList` has a new entry.
 */
const findHelp =
  ({ bargainId, bargainUserId }: UserBargainIds) =>
  async () => {
    const fetchBargain = async () => (await getBargainUser({ bargainId, bargainUserId })).data
    const previous = await fetchBargain()
    return async () => {
      const current = await fetchBargain()
      const newHelp = current.userHelpList.find(
        candidate =>
          !previous.userHelpList.some(
            ({ nickname, addTimeStr }) => nickname === candidate.nickname && addTimeStr === candidate.addTimeStr,
          ),
      )
      return (
        current.bargainStatus !== previous.bargainStatus &&
        newHelp && { code: 200, data: { bargainPrice: newHelp.price } }
      )
    }
  }

/**
 * Lowers the price of a friend's bargain, or of the user's own after starting it. `bargainUserUid` is the user id of
 * the bargain's owner. Returns the amount by which the price has fallen.
 */
export const postBargainHelp = (ids: UserBargainIds & { bargainUserUid: Id }) =>
  backend.post('bargain/help', ids, {
    schema: record({ bargainPrice: withDefault(text, '') }),
    onLostResponse: findHelp(ids),
  })

/**
 * A bargain that the signed-in user has started. `id` is the offer, `bargainUserId` the user's progress with it.
 * `status`: 1 running, 2 ended, 3 succeeded.
 */
const ownBargainSchema = record(
  { id, title: withDefault(text, ''), status: withDefault(number, 0), stopTime: withDefault(milliseconds, 0) },
  {
    bargainUserId: id,
    currency: text,
    image: text,
    /** The price reached so far. */
    surplusPrice: text,
    /** Whether the product was ordered at this price, and whether that order is paid or deleted. */
    isOrder: flag,
    isPay: flag,
    isDel: flag,
    orderNo: text,
  },
)
export type OwnBargain = Infer<typeof ownBargainSchema>

/** Returns the bargains that the signed-in user has started. Despite the name, it does not return users. */
export const getBargainUserList = (query: Paging, signal?: AbortSignal) =>
  backend.get('bargain/record', query, { schema: page(ownBargainSchema), signal })
