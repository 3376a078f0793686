import { validatePhoneFormat } from '@/components/form/phone'
import { t } from '@/locale/translator'
import { getFirstPhotoUrls } from '@/services/trade/photos'
import { normalizeIdentifier } from '@/utils/form/authIdentifier'
import type { Uploads } from '@/utils/form/uploads'

export const getInitialValues = () => ({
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
export type BuyerCompanyForm = ReturnType<typeof getInitialValues>

/** The documents to upload by field name, each with the `module` value of its upload request. */
export const DOCUMENT_MODULES = {
  companyLogo: 'BRAND_LOGO',
  companyLicense: 'BUSINESS_LICENSE',
  industryCert: 'CERTIFICATE',
} as const
export type DocumentUploads = Record<keyof typeof DOCUMENT_MODULES, Uploads>

/** Names of the fields of each step that are validated when the form is sent. */
export const STEP_FIELDS = [
  ['companyName', 'brn', 'countryCode', 'companyEmail', 'companyPhone', 'companyAddress', 'companyLogo'],
  ['targetMarkets', 'mainCategories', 'companyLicense', 'industryCert'],
  ['contactUserName', 'contactUserPhone'],
] as const

const validateRequired = (value: string, errorMessage: string) => !value.trim() && errorMessage
const validateUploads = ({ pictures }: Uploads) =>
  pictures.some(({ state }) => state === 'failed') && t('supplierPub.photosFailed')

export const validateForm = (form: BuyerCompanyForm, documents: DocumentUploads) => ({
  companyName: validateRequired(form.companyName, t('company.nameRequired')),
  brn: validateRequired(form.brn, t('company.brnRequired')),
  countryCode: validateRequired(form.countryCode, t('company.countryRequired')),
  companyEmail: validateRequired(form.companyEmail, t('buyerEdit.companyEmailPlaceholder')),
  companyPhone: Boolean(form.companyPhone) && validatePhoneFormat(`${form.phoneCode},${form.companyPhone}`),
  companyAddress: validateRequired(form.companyAddress, t('company.addressRequired')),
  companyLogo: validateUploads(documents.companyLogo),
  targetMarkets: !form.targetMarkets.length && t('buyerEdit.targetMarketsMin'),
  mainCategories: !form.mainCategories.length && t('buyerEdit.mainCategoriesMin'),
  companyLicense: validateUploads(documents.companyLicense),
  industryCert: validateUploads(documents.industryCert),
  contactUserName: validateRequired(form.contactUserName, t('buyerEdit.inputContactName')),
  contactUserPhone:
    validateRequired(form.contactUserPhone, t('buyerEdit.inputContactPhone')) ||
    validatePhoneFormat(`${form.phoneCode},${form.contactUserPhone}`),
})

/** Returns the request body. The documents must be uploaded before. */
export const toRequest = (form: BuyerCompanyForm, documents: DocumentUploads) => ({
  ...form,
  companyPhone: normalizeIdentifier(form.companyPhone),
  contactUserPhone: normalizeIdentifier(form.contactUserPhone),
  contactPosition: form.contactPosition || undefined,
  wechat: form.wechat || undefined,
  mainCategory: '',
  ...getFirstPhotoUrls(documents),
})
