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

/** The pictures by the names that the server has for them, with what each is for. */
export const DOCUMENTS = { businessLicense: 'BUSINESS_LICENSE', productionLicense: 'CERTIFICATE', qualityReport: 'CERTIFICATE' } as const
export type Documents = Record<keyof typeof DOCUMENTS, Uploads>

/** Where each step's faults can be. */
export const FIELDS = [['companyName', 'brn', 'countryCode', 'supplierType', 'companyAddress', 'mainProducts'], [], ['businessLicense'], ['contactName', 'contactPhone']] as const

/** What the user is held up for on the way; the rest can wait until all is sent. */
export const NEEDED = [['companyName', 'supplierType', 'companyAddress', 'mainProducts'], [], ['businessLicense'], ['contactName', 'contactPhone']] as const

/** In China the number of a mobile phone; elsewhere as long as numbers are. */
export const isPhone = (code: string, phone: string) => (!code || code === '86' ? /^1[3-9]\d{9}$/ : /^\d{5,15}$/).test(normalizeIdentifier(phone))

const missing = (value: string, text: string) => !value.trim() && text

export const faultsOf = (form: SupplierCompany, { businessLicense }: Documents) => ({
  companyName: missing(form.companyName, t('supplier.companyNameRequired')),
  brn: missing(form.brn, t('company.brnRequired')),
  countryCode: missing(form.countryCode, t('company.countryRequired')),
  supplierType: missing(form.supplierType, t('supplier.supplierTypeRequired')),
  companyAddress: missing(form.companyAddress, t('supplier.companyAddressRequired')),
  mainProducts: missing(form.mainProducts, t('supplier.mainProductsRequired')),
  businessLicense: !businessLicense.pictures.length && t('supplier.businessLicenseRequired'),
  contactName: missing(form.contactName, t('supplier.contactNameRequired')),
  contactPhone:
    missing(form.contactPhone, t('supplier.contactPhoneRequired')) ||
    (!isPhone(form.phoneCode, form.contactPhone) && (missing(form.phoneCode, t('commons.chooseCallingCode')) || t('supplier.contactPhoneInvalid'))),
})

export const requestOf = (form: SupplierCompany, documents: Documents, merchantId = '') => ({
  ...form,
  // it goes out only once one was chosen
  phoneCode: form.phoneCode || undefined,
  contactPhone: normalizeIdentifier(form.contactPhone),
  ...getPhotoUrls(documents),
  merchantId,
})
