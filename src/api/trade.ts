import {
  nonBlankText,
  flag,
  id,
  list,
  rawTime,
  number,
  oneOf,
  withDefault,
  page,
  record,
  text,
  type Id,
  type PagedResponse,
  type Paging,
  type Infer,
  type Schema,
} from '@/utils/server/read'
import { backend } from '@/utils/server/backend'
import { findNewRow } from '@/utils/server/findNewRow'
import { serverPath } from '@/utils/server/serverPath'
import { userId } from '@/utils/server/session'

/** Whether a company or person has been verified, and to which level. */
export const certLevelSchema = oneOf(
  'NONE',
  'PERSONAL_VERIFIED',
  'COMPANY_UNVERIFIED',
  'COMPANY_VERIFIED',
  'COMPANY_PREMIUM',
)
export type CertLevel = Infer<typeof certLevelSchema>

/**
 * Who published a request or product, and whether the signed-in user has marked it as favourite or follows the company.
 */
const ownerFields = {
  companyId: id,
  companyName: text,
  companyLogo: text,
  /** The user who receives chat messages about it. */
  userId: id,
  avatar: text,
  contactName: text,
  contactTitle: text,
  certLevel: certLevelSchema,
  favorite: flag,
  follow: flag,
}

/** Fields that requests and products have in common. */
const commonFields = {
  description: text,
  /** A unit such as "kg": a key of `UnitsConfig`. */
  unit: text,
  /** A country code. */
  destinationCountry: text,
  originPlace: text,
}

/** Another purchase request of the same buyer. */
const otherRequestSchema = record({ id }, { thumb: text, title: text, createdAt: rawTime, quantity: text, unit: text })
export type OtherPurchaseRequest = Infer<typeof otherRequestSchema>

const tradeLeadSchema = record(
  {
    id,
    images: list(nonBlankText),
    certification: list(nonBlankText),
    patent: list(nonBlankText),
    otherOrders: list(otherRequestSchema),
  },
  {
    ...ownerFields,
    ...commonFields,
    title: text,
    productName: text,
    quantity: text,
    customization: text,
    publishTime: rawTime,
    createTime: rawTime,
    validUntil: rawTime,
    /** "ACTIVE" or "CLOSED"; "guest" if the user has to sign in to see the contact details. */
    status: text,
    /** "PERSONAL", or a buyer type. */
    orgType: text,
    /** "FULL_VISIBLE" if the user may see the contact details; "HIDDEN_GO_CERTIFY" if they must be certified first. */
    contactStatus: oneOf('HIDDEN_GO_CERTIFY', 'FULL_VISIBLE'),
    phone: text,
    email: text,
    wechat: text,
  },
)
/** A purchase request: what a buyer wants to buy. */
export type TradeLead = Infer<typeof tradeLeadSchema>

const tradeProductSchema = record(
  {
    id,
    sliderImages: list(nonBlankText),
    detailImages: list(nonBlankText),
    certification: list(nonBlankText),
    patent: list(nonBlankText),
  },
  {
    ...ownerFields,
    ...commonFields,
    name: text,
    mainImage: text,
    minOrder: text,
    /** A single price, a range from `minPrice` to `maxPrice`, or none. */
    priceType: oneOf('SINGLE', 'RANGE', 'NEGOTIABLE'),
    currencyCode: text,
    currencySymbol: text,
    minPrice: text,
    maxPrice: text,
    oemRequirement: text,
  },
)
/** A product offered by a supplier, not one of the shop. */
export type TradeProduct = Infer<typeof tradeProductSchema>

/** Leaves out entries that are still under review. */
const ONLY_PUBLISHED = { status: 1 }

/** Returns the purchase requests of all buyers. */
export const getDemandSupplyList = (query: Paging, signal?: AbortSignal) =>
  backend.get(
    'trade-leads/list',
    { type: 'DEMAND', ...query, ...ONLY_PUBLISHED },
    { schema: page(tradeLeadSchema), signal },
  )
/** Returns a purchase request. Guests receive it without contact details. */
export const getTradeLeadsDetail = (id: Id, signal?: AbortSignal) =>
  backend.get('trade-leads/detail', { id }, { schema: tradeLeadSchema, noAuth: true, signal })
/** Returns all purchase requests of a company, including closed ones. */
export const getPurchasesByCompany = (merchantId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`company/${merchantId}/purchases`, undefined, { schema: page(tradeLeadSchema), signal })

/** Returns the products of all suppliers, not those of the shop. */
export const getProductList = (query: Paging, signal?: AbortSignal) =>
  backend.get(
    'trade/product/list',
    { type: 'SUPPLY', ...query, ...ONLY_PUBLISHED },
    { schema: page(tradeProductSchema), signal },
  )
/** Returns a supplier's product, not one of the shop. */
export const getProductDetail = (id: Id, signal?: AbortSignal) =>
  backend.get('trade/product/detail', { id }, { schema: tradeProductSchema, noAuth: true, signal })
/** Returns the products that a company offers. Not used by the app. @public */
export const getProductsByCompany = (merchantId: Id, query: Paging, signal?: AbortSignal) =>
  backend.get(serverPath`trade/company/${merchantId}/product/list`, query, { schema: page(tradeProductSchema), signal })

interface PurchaseOffer {
  purchaseId: Id
  price: string
  quantity: string
  remark: string
}

/** Sends a supplier's offer for a purchase request. Not used by the app. @public */
export const submitOffer = (offer: PurchaseOffer) =>
  backend.post('trade-leads/offer', offer, { onLostResponse: 'unknown' })

/** A purchase request as it is published. */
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

/** A supplier's product as the older publishing screen sends it. */
export interface SupplyLeadRequest
  extends
    Omit<TradeLeadRequest, 'customization' | 'aggred'>,
    Pick<TradeProductRequest, 'currencyCode' | 'priceType' | 'minPrice' | 'maxPrice'> {
  type: 'SUPPLY'
  category: string
  /** The lowest price; 0 if negotiable. */
  price: number
}

const publishResultSchema = withDefault(record({}, { completeBasic: flag, status: text, merchantId: id }), null)

/** For a lost response: looks for the published entry in the list. */
const findPublishedEntry = <R extends { id: Id; userId?: Id }>(
  getList: (query: Paging) => Promise<{ data: PagedResponse<R> }>,
  isSent: (row: R) => boolean,
) =>
  findNewRow(
    async () => (await getList({ page: 1, limit: 50 })).data.list,
    row => isSent(row) && (row.userId === undefined || String(row.userId) === String(userId.value)),
    () => ({ code: 200, data: null }),
  )

/**
 * Publishes a purchase request, or a product from the older screen. May return whether the user's profile is complete,
 * and whether their company is verified.
 */
export const deamonSupplyPublish = (lead: TradeLeadRequest | SupplyLeadRequest) =>
  backend.post(
    'trade-leads/publish',
    { type: 'DEMAND', ...lead },
    {
      schema: publishResultSchema,
      noAuth: true,
      onLostResponse:
        'type' in lead
          ? 'unknown'
          : findPublishedEntry(
              getDemandSupplyList,
              row => row.productName === lead.productName && Number(row.quantity) === lead.quantity,
            ),
    },
  )

/** A supplier's product as it is published. */
export interface TradeProductRequest {
  name: string
  description: string
  minOrder: number
  unit: string
  /** The `code` of the selected `PickerCategory`, not its id. */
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

/** Publishes a supplier's product. */
export const publishProduct = (product: TradeProductRequest) =>
  backend.post(
    'trade/product/publish',
    { type: 'SUPPLY', ...product },
    {
      noAuth: true,
      onLostResponse: findPublishedEntry(
        getProductList,
        row =>
          row.name === product.name && Number(row.minOrder) === product.minOrder && row.mainImage === product.mainImage,
      ),
    },
  )

/** Reserves an id for a new product, so that its photos can be uploaded first. `expiresIn` is in seconds. */
export const reserveProductId = (signal?: AbortSignal) =>
  backend.get('trade/product/reserve-id', undefined, {
    schema: record({}, { productId: id, expiresIn: number }),
    signal,
  })

/** A category with its subcategories. */
export interface TradeCategory {
  id: Id
  cateName: string
  cateCode?: string
  /** The position in the parent's list, starting at 1. Categories without a name are left out, but count. */
  place: number
  children: TradeCategory[]
}
const categoryListSchema = (value: unknown) =>
  list(categorySchema)(Array.isArray(value) ? value.map((node, index) => ({ ...node, place: index + 1 })) : value)
const categorySchema: Schema<TradeCategory> = record(
  { id, cateName: nonBlankText, place: number, children: categoryListSchema },
  { cateCode: text },
)

/**
 * A category that the user can select. Products are published with its `code`, which is derived from its position in
 * the tree: see `addUniqueCode`.
 */
export interface PickerCategory extends TradeCategory {
  code: number
  /** 1 for top-level categories. */
  level: number
  children: PickerCategory[]
}

/** Returns the top-level categories for suppliers' products, with their subcategories. */
export const getTradeCateTree = (signal?: AbortSignal) =>
  backend.get('trade/cate/tree', undefined, { schema: categoryListSchema, signal })
