import { filled, flag, id, list, moment, number, oneOf, or, page, record, text, type Id, type Page, type Paging, type Read, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'
import { userId } from '@/utils/server/session'

/** How far the company, or the person, behind a record is certified. */
export const certLevel = oneOf('NONE', 'PERSONAL_VERIFIED', 'COMPANY_UNVERIFIED', 'COMPANY_VERIFIED', 'COMPANY_PREMIUM')
export type CertLevel = Read<typeof certLevel>

/** Who stands behind a request or a product, and what the signed-in user marked of it. */
const owner = {
  companyId: id,
  companyName: text,
  companyLogo: text,
  /** The one to write to. */
  userId: id,
  avatar: text,
  contactName: text,
  contactTitle: text,
  certLevel,
  favorite: flag,
  follow: flag,
}

/** What requests and products say alike. */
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

/** A purchase request: what a buyer looks for. */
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
    /** "ACTIVE" or "CLOSED"; "guest" when the one who asks must sign in to see more. */
    status: text,
    /** "PERSONAL", or a buyer type. */
    orgType: text,
    /** Anything else shows no contact lines. */
    contactStatus: oneOf('HIDDEN_GO_CERTIFY', 'FULL_VISIBLE'),
    phone: text,
    email: text,
    wechat: text,
  },
)
export type TradeLead = Read<typeof tradeLead>

/** What a supplier offers. */
const tradeProduct = record(
  { id, sliderImages: list(filled), detailImages: list(filled), certification: list(filled), patent: list(filled) },
  {
    ...owner,
    ...known,
    name: text,
    mainImage: text,
    minOrder: text,
    /** Anything else is no kind of price that the app knows. */
    priceType: oneOf('SINGLE', 'RANGE', 'NEGOTIABLE'),
    currencyCode: text,
    currencySymbol: text,
    minPrice: text,
    maxPrice: text,
    oemRequirement: text,
  },
)
export type TradeProduct = Read<typeof tradeProduct>

/** What the lists ask for: published ones. */
const PUBLISHED = { status: 1 }

export const getDemandSupplyList = (query: Paging, signal?: AbortSignal) =>
  backend.get('trade-leads/list', { type: 'DEMAND', ...query, ...PUBLISHED }, { read: page(tradeLead), signal })
/** A guest sees it as well, but not whom to call. */
export const getTradeLeadsDetail = (id: Id, signal?: AbortSignal) => backend.get('trade-leads/detail', { id }, { read: tradeLead, noAuth: true, signal })
/** All that a company looks for, closed ones included. */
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
  /** "2027-01-31" */
  expiryDate: string
  images: string[]
  certTypes: string[]
  customization: string
  patentTypes: string[]
  region: string
  /** Spelled so by the server: the agreement is accepted. */
  aggred: boolean
}

/** What is offered, in the form that older screens send. */
export interface SupplyLeadRequest extends Omit<TradeLeadRequest, 'customization' | 'aggred'>, Pick<ProductRequest, 'currencyCode' | 'priceType' | 'minPrice' | 'maxPrice'> {
  type: 'SUPPLY'
  category: string
  /** The lowest one; 0 for a matter of talk. */
  price: number
}

const published = or(record({}, { completeBasic: flag, status: text, merchantId: id }), null)

/** Looks among the newest entries of the user's own. One that is reviewed first is in no list yet, so finding none proves nothing. */
const findPublished = <R extends { id: Id; userId?: Id }>(getList: (query: Paging) => Promise<{ data: Page<R> }>, isSent: (row: R) => boolean) => ({
  find: findNewRow(
    async () => (await getList({ page: 1, limit: 50 })).data.list,
    row => isSent(row) && (row.userId === undefined || String(row.userId) === String(userId.value)),
    () => ({ code: 200, data: null }),
  ),
  otherwise: 'unknown' as const,
})

/** Answers with what the company still lacks; some servers say nothing more. */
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
  /** The position of the category in the tree, as its picker numbers it. */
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

/** An id for a product to come, and the seconds for which it is kept. */
export const reserveProductId = (signal?: AbortSignal) => backend.get('trade/product/reserve-id', undefined, { read: record({}, { productId: id, expiresIn: number }), signal })

/** A category and those beneath it. */
export interface TradeCategory {
  id: Id
  cateName: string
  cateCode?: string
  /** Among all that the server put beside it, from 1, those without a name included. */
  place: number
  children: TradeCategory[]
}
const siblings = (value: unknown) => list(tradeCategory)(Array.isArray(value) ? value.map((node, index) => ({ ...node, place: index + 1 })) : value)
const tradeCategory: Reader<TradeCategory> = record({ id, cateName: filled, place: number, children: siblings }, { cateCode: text })

/** A category as its picker answers it: `code` tells its place in the tree, and is what a product is published with. */
export interface PickerCategory extends TradeCategory {
  code: number
  /** 1 at the top. */
  level: number
  children: PickerCategory[]
}

export const getTradeCateTree = (signal?: AbortSignal) => backend.get('trade/cate/tree', undefined, { read: siblings, signal })
