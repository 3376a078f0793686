import { flag, id, list, milliseconds, number, or, page, record, text, type Id, type Paging, type Read } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

const header = record({ avatarList: list(text), bannerList: list(record({ value: text })) }, { /** Who has bought in a group so far. */ totalPeople: number })

const row = record(
  { id, title: or(text, '') },
  { image: text, /** In a group. */ price: text, /** Alone. */ otPrice: text, currency: text, /** How many make a group. */ people: number },
)
export type CombinationRow = Read<typeof row>

/** A group in progress, by who opened it. */
const pink = record({ id, nickname: or(text, '') }, { avatar: text, /** Still missing. */ count: number, /** When it ends, full or not. */ stopTime: milliseconds })
export type PurchaseGroup = Read<typeof pink>

const [needed, more] = promotedProductFields
const combination = record(needed, { ...more, people: number, /** How many one order may take. */ onceNum: number })
const detail = record(
  {
    storeCombination: combination,
    ...variantFields,
    pinkList: list(pink),
    pinkOkList: list(record({ nickname: text })),
    /** Pieces sold in full groups. */ pinkOkSum: or(number, 0),
  },
  { userCollect: flag },
)

/** Of a group only the picture of its goods is sure to come. */
const group = record(
  {
    storeCombination: record({}, { storeName: text, image: text, price: text, otPrice: text, currency: text }),
    userList: list(record({ nickname: or(text, '') }, { avatar: text })),
  },
  { /** The group buy. */ cid: id, /** Still missing. */ count: number, stopTime: milliseconds, /** The user is one of them. */ isJoined: flag },
)

// whoever follows a friend's link looks around without an account
const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const combinationHeaderApi = (signal?: AbortSignal) => backend.get('combination/header', {}, { read: header, ...open(signal) })
export const getCombinationList = (query: Paging, signal?: AbortSignal) => backend.get('combination/list', query, { read: page(row), ...open(signal) })
export const getCombinationDetail = (combinationId: Id, signal?: AbortSignal) => backend.get(serverPath`combination/detail/${combinationId}`, {}, { read: detail, signal })
/** One group: who is in it, and how many are missing. */
export const getCombinationPink = (groupId: Id, signal?: AbortSignal) => backend.get(serverPath`combination/pink/${groupId}`, {}, { read: group, ...open(signal) })
