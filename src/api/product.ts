import {
  flag,
  id,
  list,
  number,
  withDefault,
  page,
  record,
  dictionary,
  text,
  type Id,
  type Paging,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'

/** A promotion that the product takes part in. `type`: "1" flash sale, "2" bargain, "3" group buy. */
const promotionSchema = record({ type: text, id })
export type ProductPromotion = Infer<typeof promotionSchema>

/** A product in a list. */
const productRowSchema = record(
  { id, storeName: withDefault(text, '') },
  {
    image: text,
    price: text,
    /** Price for members; 0 if there is none. */
    vip_price: text,
    currency: text,
    /** Sold pieces, and a number that the shop adds. The app shows the sum. */
    sales: number,
    ficti: number,
    unitName: text,
    activityH5: promotionSchema,
  },
)
export type ProductRow = Infer<typeof productRowSchema>

/** Reads a list of picture URLs, which may be sent as JSON text. Invalid JSON gives an empty list. */
export const pictureListSchema: Schema<string[]> = value => {
  try {
    return list(text)(typeof value === 'string' ? JSON.parse(value) : value)
  } catch {
    return []
  }
}

const productSchema = record(
  { id, storeName: withDefault(text, ''), sliderImage: withDefault(pictureListSchema, []) },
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
export type Product = Infer<typeof productSchema>

/**
 * Something that buyers choose, such as the colour, with its possible values. The server sends these as one
 * comma-separated text.
 */
const attributeSchema = record({
  attrName: text,
  attrValues: (value: unknown) => text(value)?.split(',').filter(Boolean),
})
export type ProductAttribute = Infer<typeof attributeSchema>

/** What is sold: the product with one value of each attribute, such as "red, large". */
const variantSchema = record(
  { id, stock: withDefault(number, 0) },
  {
    image: text,
    price: text,
    /** In a promotion: pieces left, and the purchase limit to show. */
    quota: number,
    quotaShow: number,
  },
)
export type ProductVariant = Infer<typeof variantSchema>

/** The attributes and variants of a product or promotion. */
export const variantFields = {
  productAttr: list(attributeSchema),
  /** Keys are the selected values of all attributes, joined by ",". */
  productValue: dictionary(variantSchema),
}

const productDetailSchema = record(
  { ...variantFields, activityAllH5: list(promotionSchema) },
  {
    productInfo: productSchema,
    /** The same product as `productInfo`. A response may contain only one of them. */
    storeInfo: productSchema,
    userCollect: flag,
    /** What the user earns if somebody buys it through their link. */
    priceName: text,
  },
)
export type ProductDetail = Infer<typeof productDetailSchema>

const reviewSchema = record(
  { nickname: withDefault(text, ''), pics: list((value: unknown) => text(value)?.trim() || undefined) },
  { id, avatar: text, score: number, createTime: text, sku: text, comment: text, merchantReplyContent: text },
)
export type ProductReview = Infer<typeof reviewSchema>

const reviewCountsSchema = record(
  {},
  {
    sumCount: number,
    goodCount: number,
    inCount: number,
    poorCount: number,
    /** Share of good reviews, from 0 to 1. */
    replyChance: number,
    /** The stars of all reviews, added up. */
    replyStar: number,
  },
)
export type ReviewCounts = Infer<typeof reviewCountsSchema>

const subcategorySchema = record({ id, name: text }, { extra: text })
const categorySchema = record({ id, name: text, child: list(subcategorySchema) })

export interface ProductQuery extends Paging {
  keyword: string
  priceOrder?: '' | 'asc' | 'desc'
  salesOrder?: '' | 'asc' | 'desc'
  /** 1 returns only new products. */
  news?: 0 | 1
  cid?: Id
}

// users without an account can open these screens by a shared link
const withoutAuth = (signal?: AbortSignal) => ({ noAuth: true, signal })

/** Returns a product of the shop. `type` is "normal", or "video" for products that cannot be added to the cart. */
export const getProductDetail = (productId: Id, type = 'normal', signal?: AbortSignal) =>
  backend.get(
    serverPath`product/detail/${productId}`,
    { type },
    { schema: productDetailSchema, ...withoutAuth(signal) },
  )
/** Returns recommended products. */
export const getProductGood = (signal?: AbortSignal) =>
  backend.get('product/good', {}, { schema: page(productRowSchema), ...withoutAuth(signal) })
/** Returns the most popular products. */
export const getProductHot = (pageNumber: number, limit: number, signal?: AbortSignal) =>
  backend.get('product/hot', { page: pageNumber, limit }, { schema: page(productRowSchema), ...withoutAuth(signal) })
/** Returns the products of the shop that match a search or a category. */
export const getProductslist = (query: ProductQuery, signal?: AbortSignal) =>
  backend.get('products', query, { schema: page(productRowSchema), ...withoutAuth(signal) })
/** Returns the categories of the shop. */
export const getCategoryList = (signal?: AbortSignal) =>
  backend.get('category', {}, { schema: list(categorySchema), ...withoutAuth(signal) })
/** Returns popular search terms. */
export const getSearchKeyword = (signal?: AbortSignal) =>
  backend.get('search/keyword', {}, { schema: list(record({ title: text })), ...withoutAuth(signal) })

/** Returns statistics of a product's reviews: how many are good, average and poor, and their stars. */
export const getReplyConfig = (productId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`reply/config/${productId}`, {}, { schema: reviewCountsSchema, ...withoutAuth(signal) })
/** Returns the latest review of a product. */
export const getReplyProduct = (productId: Id, signal?: AbortSignal) =>
  backend.get(
    serverPath`reply/product/${productId}`,
    {},
    { schema: record({}, { productReply: reviewSchema }), ...withoutAuth(signal) },
  )
/** Returns the reviews of a product. `type`: 0 all, 1 good, 2 average, 3 poor. */
export const getReplyList = (productId: Id, query: Paging & { type: number }, signal?: AbortSignal) =>
  backend.get(serverPath`reply/list/${productId}`, query, { schema: page(reviewSchema), ...withoutAuth(signal) })

/** Adds a product to the user's favourites. */
export const collectAdd = (productId: Id) =>
  backend.post('collect/add', { id: productId, category: 'product' }, { onLostResponse: 'repeatable' })
/** Removes a product from the user's favourites. */
export const collectDel = (productId: Id) =>
  backend.post(serverPath`collect/cancel/${productId}`, undefined, { onLostResponse: 'repeatable' })
/** Adds several products to the user's favourites. */
export const collectAll = (productIds: Id[]) =>
  backend.post('collect/all', { id: productIds, category: 'product' }, { onLostResponse: 'repeatable' })
