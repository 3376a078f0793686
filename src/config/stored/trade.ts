import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { Id } from '@/utils/server/read'
import type { Json } from './core'

/** Trade form data of one user. */
export interface TradeOfUser {
  /** The id that the server has reserved for the next product, and when the reservation ends. */
  reservedProduct: { productId: Id; expiresAt: number }
  /** The currency last used for product prices. */
  supplierPublishCurrency: Json<CurrencyChoice>
  companyCountry: Json<CountryChoice>
  /** The last choices in the forms for company certification. */
  buyerCert: Json<CountryChoice>
  buyerCompanyCountry: Json<CountryChoice>
  buyerCertPhoneCode: Json<CountryRecord>
  supplierCertPhoneCode: Json<CountryRecord>
  /** Written by earlier versions, without the user's id. */
  sentBuyerCert: Record<string, unknown>
  sentSupplierCert: Record<string, unknown>
}

/** Trade form data of the device, independent of the user. */
export interface TradeOfPhone {
  /** The last submitted certification form by user id, kept until a company is approved. */
  [sent: `sent${'Buyer' | 'Supplier'}Cert_${string}`]: Record<string, unknown>
}
