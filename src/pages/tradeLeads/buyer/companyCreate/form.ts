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

const validateRequired = (value: string, text: string) => !value.trim() && text
const validateUploads = ({ pictures }: Uploads) => pictures.some(({ state }) => state === 'failed') && t('supplierPub.photosFailed')

export const faultsOf = (form: BuyerCompany, documents: Documents) => ({
  companyName: validateRequired(form.companyName, t('company.nameRequired')),
  brn: validateRequired(form.brn, t('company.brnRequired')),
  countryCode: validateRequired(form.countryCode, t('company.countryRequired')),
  companyEmail: validateRequired(form.companyEmail, t('buyerEdit.companyEmailPlaceholder')),
  companyAddress: validateRequired(form.companyAddress, t('company.addressRequired')),
  companyLogo: validateUploads(documents.companyLogo),
  targetMarkets: !form.targetMarkets.length && t('buyerEdit.targetMarketsMin'),
  mainCategories: !form.mainCategories.length && t('buyerEdit.mainCategoriesMin'),
  companyLicense: validateUploads(documents.companyLicense),
  industryCert: validateUploads(documents.industryCert),
  contactUserName: validateRequired(form.contactUserName, t('buyerEdit.inputContactName')),
  contactUserPhone: validateRequired(form.contactUserPhone, t('buyerEdit.inputContactPhone')) || validateRequired(form.phoneCode, t('commons.chooseCallingCode')),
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
