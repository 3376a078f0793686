import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

const header = record({ avatarList: list(text), bannerList: list(record({ value: text })) }, { /** Number of people who have bought in a group. */ totalPeople: number })

const row = record(
  { id, title: or(text, '') },
  { image: text, /** Price in a group. */ price: text, /** Price without a group. */ otPrice: text, currency: text, /** Group size. */ people: number },
)
export type CombinationRow = Read<typeof row>

/** An open group, with the name of the user who started it. */
const pink = record({ id, nickname: or(text, '') }, { avatar: text, /** Missing members. */ count: number, /** End time, even if full. */ stopTime: milliseconds })
export type PurchaseGroup = Read<typeof pink>

const [needed, more] = promotedProductFields
const combination = record(needed, { ...more, people: number, /** Maximum quantity per order. */ onceNum: number })
const detail = record(
  {
    storeCombination: combination,
    ...variantFields,
    pinkList: list(pink),
    pinkOkList: list(record({ nickname: text })),
    /** Number of pieces sold in complete groups. */ pinkOkSum: or(number, 0),
  },
  { userCollect: flag },
)

/** The server may omit everything but the product's picture. */
const group = record(
  {
    storeCombination: record({}, { storeName: text, image: text, price: text, otPrice: text, currency: text }),
    userList: list(record({ nickname: or(text, '') }, { avatar: text })),
  },
  { /** Id of the group purchase. */ cid: id, /** Number of missing members. */ count: number, stopTime: milliseconds, /** Whether the user is a member. */ isJoined: flag },
)

// shared links can be opened without an account
const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const combinationHeaderApi = (signal?: AbortSignal) => backend.get('combination/header', {}, { read: header, ...open(signal) })
export const getCombinationList = (query: Paging, signal?: AbortSignal) => backend.get('combination/list', query, { read: page(row), ...open(signal) })
export const getCombinationDetail = (combinationId: Id, signal?: AbortSignal) => backend.get(serverPath`combination/detail/${combinationId}`, {}, { read: detail, signal })
/** Returns the members of a group and the number of missing ones. */
export const getCombinationPink = (groupId: Id, signal?: AbortSignal) => backend.get(serverPath`combination/pink/${groupId}`, {}, { read: group, ...open(signal) })
