import type { MerchantProfile } from '@/api/merchant'

/** The company's fields, and those of the user's position in it. */
export const COMPANY_FIELDS = ['companyName', 'companyAddress', 'companyWebsite'] as const
export const CONTACT_FIELDS = ['contactPosition', 'contactPhone', 'contactEmail'] as const

type CompanyField = (typeof COMPANY_FIELDS)[number]
type ContactField = (typeof CONTACT_FIELDS)[number]
export type Field = 'nickname' | CompanyField | ContactField
export type Company = Record<CompanyField | ContactField, string>

export const isCompanyField = (field: Field): field is CompanyField => COMPANY_FIELDS.some(own => own === field)

export function mapMerchantData({ merchant, contact }: MerchantProfile): Company {
  return {
    companyName: merchant?.name || '',
    companyAddress: merchant?.address || '',
    companyWebsite: merchant?.website || '',
    contactPosition: contact?.contactTitle || contact?.contactPosition || '',
    contactPhone: contact?.phone || '',
    contactEmail: contact?.email || '',
  }
}
