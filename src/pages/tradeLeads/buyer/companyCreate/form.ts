import { t } from '@/locale/translator'
import { getPhotoUrls } from '@/services/trade/photos'
import { normalizeIdentifier } from '@/utils/form/authIdentifier'
import type { Uploads } from '@/utils/form/uploads'

export const freshCompany = () => ({
  brn: '',
  companyName: '',
  countryCode: '',
  companyAddress: '',
  establishedYear: '',
  buyerType: '',
  mainBusiness: '',
  contactUserName: '',
  companyPhone: '',
  companyEmail: '',
  phoneCode: '',
  contactUserPhone: '',
  contactUserEmail: '',
  contactPosition: '',
  wechat: '',
  mainCategories: [] as string[],
  targetMarkets: [] as string[],
})
export type BuyerCompany = ReturnType<typeof freshCompany>

/** Upload modules by the field name of each document. */
export const DOCUMENTS = { companyLogo: 'BRAND_LOGO', companyLicense: 'BUSINESS_LICENSE', industryCert: 'CERTIFICATE' } as const
export type Documents = Record<keyof typeof DOCUMENTS, Uploads>

/** Fields to validate in each step. */
export const FIELDS = [
  ['companyName', 'brn', 'countryCode', 'companyEmail', 'companyAddress', 'companyLogo'],
  ['targetMarkets', 'mainCategories', 'companyLicense', 'industryCert'],
  ['contactUserName', 'contactUserPhone'],
] as const

const missing = (value: string, text: string) => !value.trim() && text
const unsent = ({ pictures }: Uploads) => pictures.some(({ state }) => state === 'failed') && t('supplierPub.photosFailed')

export const faultsOf = (form: BuyerCompany, documents: Documents) => ({
  companyName: missing(form.companyName, t('company.nameRequired')),
  brn: missing(form.brn, t('company.brnRequired')),
  countryCode: missing(form.countryCode, t('company.countryRequired')),
  companyEmail: missing(form.companyEmail, t('buyerEdit.companyEmailPlaceholder')),
  companyAddress: missing(form.companyAddress, t('company.addressRequired')),
  companyLogo: unsent(documents.companyLogo),
  targetMarkets: !form.targetMarkets.length && t('buyerEdit.targetMarketsMin'),
  mainCategories: !form.mainCategories.length && t('buyerEdit.mainCategoriesMin'),
  companyLicense: unsent(documents.companyLicense),
  industryCert: unsent(documents.industryCert),
  contactUserName: missing(form.contactUserName, t('buyerEdit.inputContactName')),
  contactUserPhone: missing(form.contactUserPhone, t('buyerEdit.inputContactPhone')) || missing(form.phoneCode, t('commons.chooseCallingCode')),
})

/** Returns the request body. Optional fields are omitted if empty. */
export const requestOf = (form: BuyerCompany, documents: Documents) => ({
  ...form,
  companyPhone: normalizeIdentifier(form.companyPhone),
  contactUserPhone: normalizeIdentifier(form.contactUserPhone),
  contactPosition: form.contactPosition || undefined,
  wechat: form.wechat || undefined,
  mainCategory: '',
  ...getPhotoUrls(documents),
})
