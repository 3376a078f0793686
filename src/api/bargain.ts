import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const offer = {
  title: or(text, ''),
  /** Pieces left. */
  quota: or(number, 0),
  /** End of the offer, in milliseconds. */
  stopTime: or(milliseconds, 0),
}
const looks = {
  currency: text,
  image: text,
  /** The lowest possible price. */
  minPrice: text,
}

const bargainRow = record({ id, ...offer }, looks)
export type BargainRow = Read<typeof bargainRow>

export const getBargainList = (query: Paging, signal?: AbortSignal) => backend.get('bargain/list', query, { read: page(bargainRow), signal })

const header = record(
  {
    /** The number of successful bargains, and the latest of them. */
    bargainTotal: or(number, 0),
    bargainSuccessList: list(record({ nickName: or(text, ''), title: text }, { avatar: text })),
  },
  {},
)

export const bargainHeaderApi = (signal?: AbortSignal) => backend.get('bargain/header', undefined, { read: header, signal })

const activity = record(offer, {
  ...looks,
  /** The price before any cuts. */
  price: text,
  unitName: text,
  /** Number of successful bargains. */
  sales: number,
  /** The description, as HTML. */
  content: text,
  attrValueId: number,
  productId: number,
})
export type Bargain = Read<typeof activity>

export const getBargainDetail = (bargainId: Id, signal?: AbortSignal) => backend.get('bargain/detail', { id: bargainId }, { read: activity, signal })

/** One user's bargain, as seen by the signed-in user. `standOf` explains the statuses. */
const userBargain = record(
  {
    bargainStatus: or(number, 0),
    /** The amount cut so far, and the amount still to cut. */
    alreadyPrice: or(number, 0),
    surplusPrice: or(number, 0),
    /** 0 to 100 */
    bargainPercent: or(number, 0),
    userHelpList: list(record({ nickname: or(text, ''), price: or(text, '') }, { avatar: text, addTimeStr: text })),
  },
  { storeBargainUserId: id },
)
export type UserBargain = Read<typeof userBargain>

/** Identifies a bargain; `bargainUserId` 0 means the signed-in user's own. */
interface Whose {
  bargainId: Id
  bargainUserId: Id
}

export const getBargainUser = (whose: Whose, signal?: AbortSignal) => backend.get('bargain/user', whose, { read: userBargain, signal })

const SUBSCRIBE = 'subscribe'

/** Finds the user's own bargain after a lost response. */
const findStarted = (bargainId: Id) => () => async () => {
  const { bargainStatus, storeBargainUserId } = (await getBargainUser({ bargainId, bargainUserId: 0 })).data
  return bargainStatus === 1 && Boolean(storeBargainUserId) && { code: 200, data: { storeBargainUserId: storeBargainUserId! } }
}

/** Returns the id of the new bargain, or undefined if the user has to subscribe first. */
export async function postBargainStart(bargainId: Id) {
  const { code, data } = await backend.post(
    'bargain/start',
    { bargainId },
    { read: or(record({ storeBargainUserId: id }), null), acceptedCode: SUBSCRIBE, onLostResponse: findStarted(bargainId) },
  )
  return String(code) === SUBSCRIBE ? undefined : { storeBargainUserId: data?.storeBargainUserId ?? 0 }
}

/** Each user can cut a bargain once. Afterwards its status is different for them, and the list of cuts has a new entry. */
const findCut =
  ({ bargainId, bargainUserId }: Whose) =>
  async () => {
    const load = async () => (await getBargainUser({ bargainId, bargainUserId })).data
    const before = await load()
    return async () => {
      const now = await load()
      const cut = now.userHelpList.find(one => !before.userHelpList.some(({ nickname, addTimeStr }) => nickname === one.nickname && addTimeStr === one.addTimeStr))
      return now.bargainStatus !== before.bargainStatus && cut && { code: 200, data: { bargainPrice: cut.price } }
    }
  }

/** Cuts the price of another user's bargain. */
export const postBargainHelp = (whose: Whose & { bargainUserUid: Id }) =>
  backend.post('bargain/help', whose, { read: record({ bargainPrice: or(text, '') }), onLostResponse: findCut(whose) })

const ownBargain = record(
  { id, title: or(text, ''), status: or(number, 0), stopTime: or(milliseconds, 0) },
  {
    bargainUserId: id,
    currency: text,
    image: text,
    /** The final price. */
    surplusPrice: text,
    /** Whether it was ordered, and whether that order is paid or deleted. */
    isOrder: flag,
    isPay: flag,
    isDel: flag,
    orderNo: text,
  },
)
export type OwnBargain = Read<typeof ownBargain>

export const getBargainUserList = (query: Paging, signal?: AbortSignal) => backend.get('bargain/record', query, { read: page(ownBargain), signal })
