import { t } from '@/locale/translator'
import { getPhotoUrls } from '@/services/trade/photos'
import { normalizeIdentifier } from '@/utils/form/authIdentifier'
import type { Uploads } from '@/utils/form/uploads'

export const freshCompany = () => ({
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
export type SupplierCompany = ReturnType<typeof freshCompany>

/** Upload modules by the field name of each document. */
export const DOCUMENTS = { businessLicense: 'BUSINESS_LICENSE', productionLicense: 'CERTIFICATE', qualityReport: 'CERTIFICATE' } as const
export type Documents = Record<keyof typeof DOCUMENTS, Uploads>

/** Fields to validate in each step. */
export const FIELDS = [['companyName', 'brn', 'countryCode', 'supplierType', 'companyAddress', 'mainProducts'], [], ['businessLicense'], ['contactName', 'contactPhone']] as const

/** Fields that must be valid to continue to the next step; the others are validated on submission. */
export const NEEDED = [['companyName', 'supplierType', 'companyAddress', 'mainProducts'], [], ['businessLicense'], ['contactName', 'contactPhone']] as const

/** Requires a mobile number in China; elsewhere only the length is checked. */
export const isPhoneNumber = (code: string, phone: string) => (!code || code === '86' ? /^1[3-9]\d{9}$/ : /^\d{5,15}$/).test(normalizeIdentifier(phone))

const validateRequired = (value: string, text: string) => !value.trim() && text

export const faultsOf = (form: SupplierCompany, { businessLicense }: Documents) => ({
  companyName: validateRequired(form.companyName, t('supplier.companyNameRequired')),
  brn: validateRequired(form.brn, t('company.brnRequired')),
  countryCode: validateRequired(form.countryCode, t('company.countryRequired')),
  supplierType: validateRequired(form.supplierType, t('supplier.supplierTypeRequired')),
  companyAddress: validateRequired(form.companyAddress, t('supplier.companyAddressRequired')),
  mainProducts: validateRequired(form.mainProducts, t('supplier.mainProductsRequired')),
  businessLicense: !businessLicense.pictures.length && t('supplier.businessLicenseRequired'),
  contactName: validateRequired(form.contactName, t('supplier.contactNameRequired')),
  contactPhone:
    validateRequired(form.contactPhone, t('supplier.contactPhoneRequired')) ||
    (!isPhoneNumber(form.phoneCode, form.contactPhone) && (validateRequired(form.phoneCode, t('commons.chooseCallingCode')) || t('supplier.contactPhoneInvalid'))),
})

export const requestOf = (form: SupplierCompany, documents: Documents, merchantId = '') => ({
  ...form,
  // omitted if none was selected
  phoneCode: form.phoneCode || undefined,
  contactPhone: normalizeIdentifier(form.contactPhone),
  ...getPhotoUrls(documents),
  merchantId,
})
