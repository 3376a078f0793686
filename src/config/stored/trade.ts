import type { CountryChoice, CountryRecord, CurrencyChoice } from '@/api/country'
import type { Id } from '@/utils/server/read'
import type { Json } from './core'

/** Stored data of one user for trade forms. */
export interface TradeOfUser {
  /** The id that the server has reserved for the next product, and when the reservation ends. */
  reservedProduct: { productId: Id; expiresAt: number }
  /** The currency last used for product prices. */
  supplierPublishCurrency: Json<CurrencyChoice>
  /** The country last chosen for a supplier's company or product. New forms for companies start with it. */
  companyCountry: Json<CountryChoice>
  /**
   * The country last chosen in a buyer's application for certification. `buyerCert` preselects it in the country list,
   * `buyerCompanyCountry` in the next form.
   */
  buyerCert: Json<CountryChoice>
  buyerCompanyCountry: Json<CountryChoice>
  /** The countries whose calling codes were last chosen in applications for certification. */
  buyerCertPhoneCode: Json<CountryRecord>
  supplierCertPhoneCode: Json<CountryRecord>
}

/** Stored data for trade forms that stays when another user signs in. */
export interface TradeOfPhone {
  /** The certification form that a user has last sent, by user id. Deleted when the company is certified. */
  [sent: `sent${'Buyer' | 'Supplier'}Cert_${string}`]: Record<string, unknown>
}
