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
import { serverPath } from '@/utils/server/serverPath'
import { variantFields } from './product'
import { promotedProductFields } from './promotion'

// The server calls a group buy "combination": a product that is cheaper if several users buy it together. One such
// group of users is a "pink".

const headerSchema = record(
  { avatarList: list(text), bannerList: list(record({ value: text })) },
  { /** Number of people who have bought in a group. */ totalPeople: number },
)

const combinationRowSchema = record(
  { id, title: withDefault(text, '') },
  {
    image: text,
    /** Price in a group. */
    price: text,
    /** Price without a group. */
    otPrice: text,
    currency: text,
    /** Group size. */
    people: number,
  },
)
export type GroupBuyProduct = Infer<typeof combinationRowSchema>

/** A group that others can still join. Name and picture are those of the user who started it. */
const purchaseGroupSchema = record(
  { id, nickname: withDefault(text, '') },
  {
    avatar: text,
    /** How many members are missing. */
    count: number,
    /** When the group closes, even if members are missing. */
    stopTime: milliseconds,
  },
)
export type PurchaseGroup = Infer<typeof purchaseGroupSchema>

const [requiredFields, optionalFields] = promotedProductFields
const combinationSchema = record(requiredFields, {
  ...optionalFields,
  people: number,
  /** Maximum quantity per order. */
  onceNum: number,
})
const combinationDetailSchema = record(
  {
    storeCombination: combinationSchema,
    ...variantFields,
    pinkList: list(purchaseGroupSchema),
    pinkOkList: list(record({ nickname: text })),
    /** Number of pieces sold in complete groups. */
    pinkOkSum: withDefault(number, 0),
  },
  { userCollect: flag },
)

/** One group with its product and members. For some groups, the server sends only the product's picture. */
const groupStatusSchema = record(
  {
    storeCombination: record({}, { storeName: text, image: text, price: text, otPrice: text, currency: text }),
    userList: list(record({ nickname: withDefault(text, '') }, { avatar: text })),
  },
  {
    /** Id of the group buy that the group belongs to. */
    cid: id,
    /** Number of missing members. */
    count: number,
    stopTime: milliseconds,
    /** Whether the user is a member. */
    isJoined: flag,
  },
)

// users without an account can open these screens by a shared link
const withoutAuth = (signal?: AbortSignal) => ({ noAuth: true, signal })

/**
 * Returns the banners above the list of group buys, and the number and pictures of people who have bought in a group.
 */
export const combinationHeaderApi = (signal?: AbortSignal) =>
  backend.get('combination/header', {}, { schema: headerSchema, ...withoutAuth(signal) })
/** Returns the products that can be bought in groups. */
export const getCombinationList = (query: Paging, signal?: AbortSignal) =>
  backend.get('combination/list', query, { schema: page(combinationRowSchema), ...withoutAuth(signal) })
/** Returns a product that can be bought in groups, and its open groups. */
export const getCombinationDetail = (combinationId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`combination/detail/${combinationId}`, {}, { schema: combinationDetailSchema, signal })
/** Returns one group: its product, its members and how many are missing. */
export const getCombinationPink = (groupId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`combination/pink/${groupId}`, {}, { schema: groupStatusSchema, ...withoutAuth(signal) })
