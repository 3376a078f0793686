import { flag, id, list, number, or, page, record, table, text, type Id, type Paging, type Read, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'

/** The product's promotion: "1" flash sale, "2" bargain, "3" group purchase. */
const promotion = record({ type: text, id })
export type Promotion = Read<typeof promotion>

/** A product in a list. */
const row = record(
  { id, storeName: or(text, '') },
  {
    image: text,
    price: text,
    /** Price for members; 0 if there is none. */
    vip_price: text,
    currency: text,
    /** Actual sales and an additional number; the app shows the sum. */
    sales: number,
    ficti: number,
    unitName: text,
    activityH5: promotion,
  },
)
export type ProductRow = Read<typeof row>

/** Accepts a list or its JSON text; invalid JSON gives an empty list. */
export const pictures: Reader<string[]> = value => {
  try {
    return list(text)(typeof value === 'string' ? JSON.parse(value) : value)
  } catch {
    return []
  }
}

const product = record(
  { id, storeName: or(text, ''), sliderImage: or(pictures, []) },
  {
    image: text,
    videoLink: text,
    price: text,
    vipPrice: text,
    /** Price before the discount. */
    otPrice: text,
    currency: text,
    stock: number,
    sales: number,
    ficti: number,
    unitName: text,
    /** The description, as HTML. */
    content: text,
  },
)
export type Product = Read<typeof product>

/** A product option such as the colour. The server sends its values as one comma-separated text. */
const attribute = record({ attrName: text, attrValues: (value: unknown) => text(value)?.split(',').filter(Boolean) })
export type ProductAttribute = Read<typeof attribute>

/** A combination of option values, which is the unit that is sold. */
const variant = record(
  { id, stock: or(number, 0) },
  {
    image: text,
    price: text,
    /** Remaining quantity of a promotion, and the quantity to display. */
    quota: number,
    quotaShow: number,
  },
)
export type ProductVariant = Read<typeof variant>

/** The options and variants of a product or promotion. */
export const variantFields = {
  productAttr: list(attribute),
  /** Keys are the selected values of all attributes, joined by ",". */
  productValue: table(variant),
}

const detail = record(
  { ...variantFields, activityAllH5: list(promotion) },
  {
    productInfo: product,
    /** The same product, for an article's card. */
    storeInfo: product,
    userCollect: flag,
    /** The commission for sharing it. */
    priceName: text,
  },
)
export type ProductDetail = Read<typeof detail>

const review = record(
  { nickname: or(text, ''), pics: list((value: unknown) => text(value)?.trim() || undefined) },
  { id, avatar: text, score: number, createTime: text, sku: text, comment: text, merchantReplyContent: text },
)
export type ProductReview = Read<typeof review>

const reviewCounts = record(
  {},
  {
    sumCount: number,
    goodCount: number,
    inCount: number,
    poorCount: number,
    /** Share of good reviews, from 0 to 1. */ replyChance: number,
    /** Total number of stars of all reviews. */ replyStar: number,
  },
)
export type ReviewCounts = Read<typeof reviewCounts>

const subcategory = record({ id, name: text }, { extra: text })
const category = record({ id, name: text, child: list(subcategory) })

export interface ProductQuery extends Paging {
  keyword: string
  priceOrder?: '' | 'asc' | 'desc'
  salesOrder?: '' | 'asc' | 'desc'
  /** 1 returns only new products. */
  news?: 0 | 1
  cid?: Id
}

// shared links can be opened without an account
const open = (signal?: AbortSignal) => ({ noAuth: true, signal })

export const getProductDetail = (productId: Id, type = 'normal', signal?: AbortSignal) =>
  backend.get(serverPath`product/detail/${productId}`, { type }, { read: detail, ...open(signal) })
export const getProductGood = (signal?: AbortSignal) => backend.get('product/good', {}, { read: page(row), ...open(signal) })
export const getProductHot = (at: number, limit: number, signal?: AbortSignal) => backend.get('product/hot', { page: at, limit }, { read: page(row), ...open(signal) })
export const getProductslist = (query: ProductQuery, signal?: AbortSignal) => backend.get('products', query, { read: page(row), ...open(signal) })
export const getCategoryList = (signal?: AbortSignal) => backend.get('category', {}, { read: list(category), ...open(signal) })
export const getSearchKeyword = (signal?: AbortSignal) => backend.get('search/keyword', {}, { read: list(record({ title: text })), ...open(signal) })

export const getReplyConfig = (productId: Id, signal?: AbortSignal) => backend.get(serverPath`reply/config/${productId}`, {}, { read: reviewCounts, ...open(signal) })
export const getReplyProduct = (productId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`reply/product/${productId}`, {}, { read: record({}, { productReply: review }), ...open(signal) })
/** `type`: 0 all, 1 good, 2 average, 3 poor. */
export const getReplyList = (productId: Id, query: Paging & { type: number }, signal?: AbortSignal) =>
  backend.get(serverPath`reply/list/${productId}`, query, { read: page(review), ...open(signal) })

/** Adds a product to the user's favourites. */
export const collectAdd = (productId: Id) => backend.post('collect/add', { id: productId, category: 'product' }, { onLostResponse: 'repeatable' })
export const collectDel = (productId: Id) => backend.post(serverPath`collect/cancel/${productId}`, undefined, { onLostResponse: 'repeatable' })
export const collectAll = (productIds: Id[]) => backend.post('collect/all', { id: productIds, category: 'product' }, { onLostResponse: 'repeatable' })
