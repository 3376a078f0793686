import { filled, flag, id, list, moment, number, oneOf, or, page, record, text, type Id, type Page, type Paging, type Read, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'
import { userId } from '@/utils/server/session'

/** Certification level of the company or person. */
export const certLevel = oneOf('NONE', 'PERSONAL_VERIFIED', 'COMPANY_UNVERIFIED', 'COMPANY_VERIFIED', 'COMPANY_PREMIUM')
export type CertLevel = Read<typeof certLevel>

/** The owner of a request or product, and whether the signed-in user marked it. */
const owner = {
  companyId: id,
  companyName: text,
  companyLogo: text,
  /** Recipient for chat messages. */
  userId: id,
  avatar: text,
  contactName: text,
  contactTitle: text,
  certLevel,
  favorite: flag,
  follow: flag,
}

/** Fields that requests and products have in common. */
const known = {
  description: text,
  /** A key of `UnitsConfig`. */
  unit: text,
  /** A country code. */
  destinationCountry: text,
  originPlace: text,
}

const otherOrder = record({ id }, { thumb: text, title: text, createdAt: moment, quantity: text, unit: text })
export type OtherOrder = Read<typeof otherOrder>

/** A purchase request of a buyer. */
const tradeLead = record(
  { id, images: list(filled), certification: list(filled), patent: list(filled), otherOrders: list(otherOrder) },
  {
    ...owner,
    ...known,
    title: text,
    productName: text,
    quantity: text,
    customization: text,
    publishTime: moment,
    createTime: moment,
    validUntil: moment,
    /** "ACTIVE" or "CLOSED"; "guest" if the user has to sign in to see more. */
    status: text,
    /** "PERSONAL", or a buyer type. */
    orgType: text,
    /** For any other value, contact details are not shown. */
    contactStatus: oneOf('HIDDEN_GO_CERTIFY', 'FULL_VISIBLE'),
    phone: text,
    email: text,
    wechat: text,
  },
)
export type TradeLead = Read<typeof tradeLead>

/** A product offered by a supplier. */
const tradeProduct = record(
  { id, sliderImages: list(filled), detailImages: list(filled), certification: list(filled), patent: list(filled) },
  {
    ...owner,
    ...known,
    name: text,
    mainImage: text,
    minOrder: text,
    /** Undefined for unknown values. */
    priceType: oneOf('SINGLE', 'RANGE', 'NEGOTIABLE'),
    currencyCode: text,
    currencySymbol: text,
    minPrice: text,
    maxPrice: text,
    oemRequirement: text,
  },
)
export type TradeProduct = Read<typeof tradeProduct>

/** Lists contain only published entries. */
const PUBLISHED = { status: 1 }

export const getDemandSupplyList = (query: Paging, signal?: AbortSignal) =>
  backend.get('trade-leads/list', { type: 'DEMAND', ...query, ...PUBLISHED }, { read: page(tradeLead), signal })
/** Guests receive the request without its contact details. */
export const getTradeLeadsDetail = (id: Id, signal?: AbortSignal) => backend.get('trade-leads/detail', { id }, { read: tradeLead, noAuth: true, signal })
/** Returns all purchase requests of a company, including closed ones. */
export const getPurchasesByCompany = (merchantId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`company/${merchantId}/purchases`, undefined, { read: page(tradeLead), signal })

export const getProductList = (query: Paging, signal?: AbortSignal) =>
  backend.get('trade/product/list', { type: 'SUPPLY', ...query, ...PUBLISHED }, { read: page(tradeProduct), signal })
export const getProductDetail = (id: Id, signal?: AbortSignal) => backend.get('trade/product/detail', { id }, { read: tradeProduct, noAuth: true, signal })
/** @public */
export const getProductsByCompany = (merchantId: Id, query: Paging, signal?: AbortSignal) =>
  backend.get(serverPath`trade/company/${merchantId}/product/list`, query, { read: page(tradeProduct), signal })

interface Offer {
  purchaseId: Id
  price: string
  quantity: string
  remark: string
}

/** @public */
export const submitOffer = (offer: Offer) => backend.post('trade-leads/offer', offer, { onLostResponse: 'unknown' })

export interface TradeLeadRequest {
  productName: string
  description: string
  quantity: number
  unit: string
  /** For example "2027-01-31". */
  expiryDate: string
  images: string[]
  certTypes: string[]
  customization: string
  patentTypes: string[]
  region: string
  /** Whether the agreement was accepted. The server requires this spelling. */
  aggred: boolean
}

/** An offer in the format of the older screens. */
export interface SupplyLeadRequest extends Omit<TradeLeadRequest, 'customization' | 'aggred'>, Pick<ProductRequest, 'currencyCode' | 'priceType' | 'minPrice' | 'maxPrice'> {
  type: 'SUPPLY'
  category: string
  /** The lowest price; 0 if negotiable. */
  price: number
}

const published = or(record({}, { completeBasic: flag, status: text, merchantId: id }), null)

/** Looks for a new entry in the user's latest ones. Entries under review are not listed yet, so a missing entry proves nothing. */
const findPublished = <R extends { id: Id; userId?: Id }>(getList: (query: Paging) => Promise<{ data: Page<R> }>, isSent: (row: R) => boolean) => ({
  find: findNewRow(
    async () => (await getList({ page: 1, limit: 50 })).data.list,
    row => isSent(row) && (row.userId === undefined || String(row.userId) === String(userId.value)),
    () => ({ code: 200, data: null }),
  ),
  otherwise: 'unknown' as const,
})

/** Returns which company details are missing; some servers return nothing. */
export const deamonSupplyPublish = (lead: TradeLeadRequest | SupplyLeadRequest) =>
  backend.post(
    'trade-leads/publish',
    { type: 'DEMAND', ...lead },
    {
      read: published,
      noAuth: true,
      onLostResponse: 'type' in lead ? 'unknown' : findPublished(getDemandSupplyList, row => row.productName === lead.productName && Number(row.quantity) === lead.quantity),
    },
  )

export interface ProductRequest {
  name: string
  description: string
  minOrder: number
  unit: string
  /** The category's position in the tree, as numbered by the picker. */
  cateId: number
  mainImage: string
  sliderImages: string[]
  detailImages: string[]
  productVideo: string
  certTypes: string[]
  currencyCode: string
  priceType: 'single' | 'range' | 'negotiable'
  minPrice: string
  maxPrice: string
  patentTypes: string[]
  customization: string
  countryCode: string
}

export const publishProduct = (product: ProductRequest) =>
  backend.post(
    'trade/product/publish',
    { type: 'SUPPLY', ...product },
    {
      noAuth: true,
      onLostResponse: findPublished(getProductList, row => row.name === product.name && Number(row.minOrder) === product.minOrder && row.mainImage === product.mainImage),
    },
  )

/** Reserves an id for a new product. `expiresIn` is in seconds. */
export const reserveProductId = (signal?: AbortSignal) => backend.get('trade/product/reserve-id', undefined, { read: record({}, { productId: id, expiresIn: number }), signal })

/** A category with its subcategories. */
export interface TradeCategory {
  id: Id
  cateName: string
  cateCode?: string
  /** Position among its siblings, starting at 1. Siblings without a name are counted too. */
  place: number
  children: TradeCategory[]
}
const siblings = (value: unknown) => list(tradeCategory)(Array.isArray(value) ? value.map((node, index) => ({ ...node, place: index + 1 })) : value)
const tradeCategory: Reader<TradeCategory> = record({ id, cateName: filled, place: number, children: siblings }, { cateCode: text })

/** A category selected in the picker. `code` is its position in the tree, with which a product is published. */
export interface PickerCategory extends TradeCategory {
  code: number
  /** 1 for top-level categories. */
  level: number
  children: PickerCategory[]
}

export const getTradeCateTree = (signal?: AbortSignal) => backend.get('trade/cate/tree', undefined, { read: siblings, signal })
