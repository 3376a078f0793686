import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'

/** Maps each value to its translation key, `group.value`. */
const createKeys = <G extends string, V extends string>(group: G, ...values: V[]) =>
  Object.fromEntries(values.map(value => [value, `${group}.${value}`])) as Record<V, `${G}.${V}`>

/** The values of purchase requests and products with their translation keys, in the order in which forms show them. */
const LISTS: Partial<Record<string, Record<string, TextKey>>> = {
  patent: createKeys('patent', 'design', 'invention', 'utility'),
  customization: createKeys('customization', 'NONE', 'SUPPORT', 'OEM', 'ODM', 'OEM_ODM'),
  certification: createKeys(
    'certification',
    ...([
      'ISO',
      'HACCP',
      'Halal',
      'CE',
      'FDA',
      'QS',
      'BRC',
      'GMP',
      'FSSC22000',
      'ISO13485',
      'ISO9001',
      'ISO14001',
      'OHSAS18001',
      'REACH',
      'RoHS',
      'Organic',
      'Other',
    ] as const),
  ),
}

const BUYER_TYPES: Record<string, TextKey> = {
  CROSS_BORDER: 'buyerTypes.crossBorder',
  WHOLESALER: 'buyerTypes.wholesale',
  RETAILER: 'buyerTypes.retail',
  CHAIN_STORE: 'buyerTypes.chainStore',
  MANUFACTURER: 'buyerTypes.manufacturer',
  BRAND: 'buyerTypes.brand',
  DISTRIBUTOR: 'buyerTypes.distributor',
  AGENT: 'buyerTypes.agent',
}

const SUPPLIER_TYPES: Record<string, TextKey> = {
  MANUFACTURER: 'supplierTypes.manufacturer',
  BRAND: 'supplierTypes.brand',
  DISTRIBUTOR: 'supplierTypes.distributor',
  AGENT: 'supplierTypes.agent',
  WHOLESALER: 'supplierTypes.wholesaler',
  RETAILER: 'supplierTypes.retailer',
  IMPORTER: 'supplierTypes.importer',
  EXPORTER: 'supplierTypes.exporter',
}

/** Certificates of a supplier's company, not of its products. */
const SUPPLIER_CERTIFICATES = createKeys(
  'certifications',
  'iso9001',
  'iso14001',
  'halal',
  'organic',
  'ce',
  'fda',
  'ccc',
  'haccp',
  'gmp',
  'fssc22000',
  'brc',
  'kosher',
  'sgs',
  'qs',
)

const MAIN_CATEGORIES: Record<string, TextKey> = {
  food_and_beverage: 'mainCategoryList.foodAndBeverage',
  meat_and_seafood: 'mainCategoryList.meatAndSeafood',
  dairy_and_eggs: 'mainCategoryList.dairyAndEggs',
  seasonings_and_grains: 'mainCategoryList.seasoningsAndGrains',
  frozen_and_convenience: 'mainCategoryList.frozenAndConvenience',
  halal_supplements: 'mainCategoryList.halalSupplements',
  clothing_and_shoes: 'mainCategoryList.clothingAndShoes',
  home_goods: 'mainCategoryList.homeGoods',
  electronics: 'mainCategoryList.electronics',
  cosmetics_and_skincare: 'mainCategoryList.cosmeticsAndSkincare',
  stationery: 'mainCategoryList.stationery',
  gifts_and_crafts: 'mainCategoryList.giftsAndCrafts',
  tourism_and_hotels: 'mainCategoryList.tourismAndHotels',
  transport_and_logistics: 'mainCategoryList.transportAndLogistics',
  others: 'mainCategoryList.others',
}

const MARKET_REGIONS: Record<string, TextKey> = {
  southeast_asia: 'marketRegions.southeastAsia',
  south_asia: 'marketRegions.southAsia',
  middle_east: 'marketRegions.middleEast',
  north_africa: 'marketRegions.northAfrica',
  europe: 'marketRegions.europe',
  latin_america: 'marketRegions.latinAmerica',
  north_america: 'marketRegions.northAmerica',
  others: 'marketRegions.others',
}

/** Returns the labels in the current language: as a map by value, and as options for a form. */
function translateList(list: Record<string, TextKey> = {}) {
  const options = Object.entries(list).map(([value, key]) => ({ value, label: t(key) }))
  const map: Partial<Record<string, string>> = Object.fromEntries(options.map(({ value, label }) => [value, label]))
  return { map, options }
}

/** Converts options for `OptionCards` and `ChoiceChips`. */
export const toChoices = ({ options }: ReturnType<typeof translateList>) =>
  options.map(({ value, label }) => ({ value, title: label }))

/**
 * Returns the labels of "patent", "customization" or "certification" in the current language: as a map by value, and as
 * options for a form.
 */
export const getEnum = (name: string) => translateList(LISTS[name])
// the following functions return labels in the same form
export const getPatentEnums = () => getEnum('patent')
export const getCustomizationEnums = () => getEnum('customization')
export const getCertificationEnums = () => getEnum('certification')
export const getBuyerTypes = () => translateList(BUYER_TYPES)
export const getSupplierTypes = () => translateList(SUPPLIER_TYPES)
export const getSupplierCertificates = () => translateList(SUPPLIER_CERTIFICATES)
export const getMainCategories = () => translateList(MAIN_CATEGORIES)
export const getMarketRegions = () => translateList(MARKET_REGIONS)

const CERT_TEXTS: Partial<Record<string, TextKey>> = {
  PERSONAL_VERIFIED: 'purchaseDetail.certPersonal',
  COMPANY_UNVERIFIED: 'purchaseDetail.certCompanyUnverified',
  COMPANY_VERIFIED: 'purchaseDetail.certCompany',
  COMPANY_PREMIUM: 'purchaseDetail.certPremium',
}

/** Returns the full text for a certification level; `CertBadge` shows a single word. */
export const certText = (level = '') => t(CERT_TEXTS[level] ?? 'purchaseDetail.certNone')

const CERTIFICATES: Partial<Record<string, string>> = { halal: 'Halal', ul: 'UL', ce: 'CE', iso9001: 'ISO9001' }
/** Returns the usual spelling of a certificate's name: "Halal" for "HALAL". Unknown names are returned unchanged. */
export const getCertLabel = (value: string) => CERTIFICATES[value.trim().toLowerCase()] ?? value

/**
 * Returns the name of a patent type from the texts of lists or of detail screens; unknown types are returned unchanged.
 */
export function getPatentLabel(value: string, group: 'buyerList' | 'purchaseDetail') {
  const patentType = (['design', 'invention', 'utility'] as const).find(kind => kind === value.toLowerCase())
  return patentType ? t(`${group}.${patentType}`) : value
}
