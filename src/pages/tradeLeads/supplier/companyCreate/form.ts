import { t } from '@/locale/translator'
import { getFirstPhotoUrls } from '@/services/trade/photos'
import { normalizeIdentifier } from '@/utils/form/authIdentifier'
import type { Uploads } from '@/utils/form/uploads'
import { parseAmount } from '@/utils/text/amount'

export const getInitialValues = () => ({
  brn: '',
  companyName: '',
  establishedYear: '',
  countryCode: '',
  supplierType: '',
  companyAddress: '',
  registeredCapital: '',
  mainProducts: '',
  annualRevenue: '',
  factoryAddress: '',
  factoryArea: '',
  employeeCount: '',
  monthlyCapacity: '',
  certifications: [] as string[],
  contactName: '',
  contactPhone: '',
  contactEmail: '',
  contactPosition: '',
  phoneCode: '',
})
export type SupplierCompanyForm = ReturnType<typeof getInitialValues>

/** The documents to upload by field name, each with the `module` value of its upload request. */
export const DOCUMENT_MODULES = {
  businessLicense: 'BUSINESS_LICENSE',
  productionLicense: 'CERTIFICATE',
  qualityReport: 'CERTIFICATE',
} as const
export type DocumentUploads = Record<keyof typeof DOCUMENT_MODULES, Uploads>

/** Names of the validated fields of each step. */
export const STEP_FIELDS = [
  ['companyName', 'brn', 'countryCode', 'supplierType', 'companyAddress', 'mainProducts'],
  ['employeeCount'],
  ['businessLicense'],
  ['contactName', 'contactPhone'],
] as const

/**
 * For each step, names of the fields that must be valid to continue. The other fields are only validated on submission.
 */
export const FIELDS_REQUIRED_TO_CONTINUE = [
  ['companyName', 'supplierType', 'companyAddress', 'mainProducts'],
  ['employeeCount'],
  ['businessLicense'],
  ['contactName', 'contactPhone'],
] as const

/**
 * Whether a phone number is valid: in China, or without a calling code, it must be a Chinese mobile number; elsewhere
 * it needs 5 to 15 digits.
 */
export const isValidPhoneNumber = (callingCode: string, phone: string) =>
  (!callingCode || callingCode === '86' ? /^1[3-9]\d{9}$/ : /^\d{5,15}$/).test(normalizeIdentifier(phone))

/** Returns the number in "about 1,000 people", or an empty text if there is none or several: "50-100". */
export const parseCount = (typed: string) => parseAmount(typed.replace(/^\P{Nd}+|\P{Nd}+$/gu, ''), 0)

const validateRequired = (value: string, errorMessage: string) => !value.trim() && errorMessage

export const validateForm = (form: SupplierCompanyForm, { businessLicense }: DocumentUploads) => ({
  companyName: validateRequired(form.companyName, t('supplier.companyNameRequired')),
  brn: validateRequired(form.brn, t('company.brnRequired')),
  countryCode: validateRequired(form.countryCode, t('company.countryRequired')),
  supplierType: validateRequired(form.supplierType, t('supplier.supplierTypeRequired')),
  companyAddress: validateRequired(form.companyAddress, t('supplier.companyAddressRequired')),
  mainProducts: validateRequired(form.mainProducts, t('supplier.mainProductsRequired')),
  employeeCount:
    Boolean(form.employeeCount.trim()) && !parseCount(form.employeeCount) && t('supplier.employeeCountPlaceholder'),
  businessLicense: !businessLicense.pictures.length && t('supplier.businessLicenseRequired'),
  contactName: validateRequired(form.contactName, t('supplier.contactNameRequired')),
  contactPhone:
    validateRequired(form.contactPhone, t('supplier.contactPhoneRequired')) ||
    (!isValidPhoneNumber(form.phoneCode, form.contactPhone) &&
      (validateRequired(form.phoneCode, t('commons.chooseCallingCode')) || t('supplier.contactPhoneInvalid'))),
})

/** Returns the request body. The documents must be uploaded before. */
export const toRequest = (form: SupplierCompanyForm, documents: DocumentUploads, merchantId = '') => ({
  ...form,
  // left out of the request if no calling code was selected
  phoneCode: form.phoneCode || undefined,
  employeeCount: parseCount(form.employeeCount),
  contactPhone: normalizeIdentifier(form.contactPhone),
  ...getFirstPhotoUrls(documents),
  merchantId,
})
