import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { Id } from '@/utils/server/read'
import type { Json } from './core'

/** What the trade forms keep of its user. */
export interface TradeOfUser {
  /** The id that the server keeps for the product to come, and until when. */
  reservedProduct: { productId: Id; expiresAt: number }
  /** What products were last priced in. */
  supplierPublishCurrency: Json<CurrencyChoice>
  companyCountry: Json<CountryChoice>
  /** What was last picked in the forms in which companies ask to be certified. */
  buyerCert: Json<CountryChoice>
  buyerCompanyCountry: Json<CountryChoice>
  buyerCertPhoneCode: Json<CountryRecord>
  supplierCertPhoneCode: Json<CountryRecord>
  /** Written by earlier versions, without the user's id. */
  sentBuyerCert: Record<string, unknown>
  sentSupplierCert: Record<string, unknown>
}

/** What the trade forms keep, whoever uses the phone. */
export interface TradeOfPhone {
  /** By user id: what these forms last sent, until a company is approved. */
  [sent: `sent${'Buyer' | 'Supplier'}Cert_${string}`]: Record<string, unknown>
}
