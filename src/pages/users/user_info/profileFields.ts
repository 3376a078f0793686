import type { MerchantProfile } from '@/api/merchant'

/** The editable fields of the user's company. */
export const COMPANY_FIELDS = ['companyName', 'companyAddress', 'companyWebsite'] as const
/** The editable fields of the user as the company's contact person. */
export const CONTACT_FIELDS = ['contactPosition', 'contactPhone', 'contactEmail'] as const

type CompanyField = (typeof COMPANY_FIELDS)[number]
type ContactField = (typeof CONTACT_FIELDS)[number]
export type ProfileField = 'nickname' | CompanyField | ContactField
/** The values of all company and contact fields. */
export type CompanyProfile = Record<CompanyField | ContactField, string>

export const isCompanyField = (field: ProfileField): field is CompanyField =>
  COMPANY_FIELDS.some(companyField => companyField === field)

/** Converts the company's record from the server to the fields of the profile page. */
export function mapMerchantData({ merchant, contact }: MerchantProfile): CompanyProfile {
  return {
    companyName: merchant?.name || '',
    companyAddress: merchant?.address || '',
    companyWebsite: merchant?.website || '',
    contactPosition: contact?.contactTitle || contact?.contactPosition || '',
    contactPhone: contact?.phone || '',
    contactEmail: contact?.email || '',
  }
}
