import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

const offer = {
  title: or(text, ''),
  /** Pieces left. */
  quota: or(number, 0),
  /** Until when it is offered, in milliseconds. */
  stopTime: or(milliseconds, 0),
}
const looks = {
  currency: text,
  image: text,
  /** The least that it can come to. */
  minPrice: text,
}

const bargainRow = record({ id, ...offer }, looks)
export type BargainRow = Read<typeof bargainRow>

export const getBargainList = (query: Paging, signal?: AbortSignal) => backend.get('bargain/list', query, { read: page(bargainRow), signal })

const header = record(
  {
    /** How many people have bargained with success; the last of them. */
    bargainTotal: or(number, 0),
    bargainSuccessList: list(record({ nickName: or(text, ''), title: text }, { avatar: text })),
  },
  {},
)

export const bargainHeaderApi = (signal?: AbortSignal) => backend.get('bargain/header', undefined, { read: header, signal })

const activity = record(offer, {
  ...looks,
  /** Before anybody cuts it. */
  price: text,
  unitName: text,
  /** Friends who have bargained for it with success. */
  sales: number,
  /** Its description, as HTML. */
  content: text,
  attrValueId: number,
  productId: number,
})
export type Bargain = Read<typeof activity>

export const getBargainDetail = (bargainId: Id, signal?: AbortSignal) => backend.get('bargain/detail', { id: bargainId }, { read: activity, signal })

/** How somebody's bargain stands for who asks: see `standOf` for what each status means. */
const userBargain = record(
  {
    bargainStatus: or(number, 0),
    /** Cut so far, and still to be cut. */
    alreadyPrice: or(number, 0),
    surplusPrice: or(number, 0),
    /** 0 to 100 */
    bargainPercent: or(number, 0),
    userHelpList: list(record({ nickname: or(text, ''), price: or(text, '') }, { avatar: text, addTimeStr: text })),
  },
  { storeBargainUserId: id },
)
export type UserBargain = Read<typeof userBargain>

/** Which activity, and whose bargain of it; 0 for the one of who asks. */
interface Whose {
  bargainId: Id
  bargainUserId: Id
}

export const getBargainUser = (whose: Whose, signal?: AbortSignal) => backend.get('bargain/user', whose, { read: userBargain, signal })

const SUBSCRIBE = 'subscribe'

/** The user's own bargain, which nobody has cut yet. */
const findStarted = (bargainId: Id) => () => async () => {
  const { bargainStatus, storeBargainUserId } = (await getBargainUser({ bargainId, bargainUserId: 0 })).data
  return bargainStatus === 1 && Boolean(storeBargainUserId) && { code: 200, data: { storeBargainUserId: storeBargainUserId! } }
}

/** Gives the id of the new bargain; nothing where the user is to subscribe first. */
export async function postBargainStart(bargainId: Id) {
  const { code, data } = await backend.post(
    'bargain/start',
    { bargainId },
    { read: or(record({ storeBargainUserId: id }), null), acceptedCode: SUBSCRIBE, onLostResponse: findStarted(bargainId) },
  )
  return String(code) === SUBSCRIBE ? undefined : { storeBargainUserId: data?.storeBargainUserId ?? 0 }
}

/** Everybody cuts a bargain once: it then has another status for them, and one more cut. */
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

/** Cuts the price once, for the owner of a bargain. */
export const postBargainHelp = (whose: Whose & { bargainUserUid: Id }) =>
  backend.post('bargain/help', whose, { read: record({ bargainPrice: or(text, '') }), onLostResponse: findCut(whose) })

const ownBargain = record(
  { id, title: or(text, ''), status: or(number, 0), stopTime: or(milliseconds, 0) },
  {
    bargainUserId: id,
    currency: text,
    image: text,
    /** The price that was reached. */
    surplusPrice: text,
    /** It was ordered; the order is paid, or deleted. */
    isOrder: flag,
    isPay: flag,
    isDel: flag,
    orderNo: text,
  },
)
export type OwnBargain = Read<typeof ownBargain>

export const getBargainUserList = (query: Paging, signal?: AbortSignal) => backend.get('bargain/record', query, { read: page(ownBargain), signal })
