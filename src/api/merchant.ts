import { list, moment, or, record, text, type Id, type Read } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { certLevel } from './trade'

/** The public profile of a company, with original and translated texts. */
const merchant = record(
  { mainCategory: list(text), targetMarkets: list(text) },
  {
    brandLogo: text,
    nameLocal: text,
    nameTrans: text,
    descriptionLocal: text,
    descriptionTrans: text,
    /** "PERSONAL", or a buyer type. */
    orgType: text,
    certLevel,
    phone: text,
    email: text,
    website: text,
    wechat: text,
    whatsapp: text,
  },
)
export type Merchant = Read<typeof merchant>

/** Returns a company's profile, which may be empty. */
export const getMerchant = (merchantId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`merchant/${merchantId}`, undefined, { read: or(merchant, { mainCategory: [], targetMarkets: [] }), signal })

/** The signed-in user's own company; fields may be missing. */
const profile = or(
  record(
    {},
    {
      merchant: record({}, { name: text, address: text, website: text, businessType: text }),
      contact: record({}, { contactTitle: text, contactPosition: text, phone: text, email: text }),
    },
  ),
  {},
)
export type MerchantProfile = Read<typeof profile>

export const getMerchantProfile = (signal?: AbortSignal) => backend.get('merchant/profile', undefined, { read: profile, isBackground: true, signal })

/** Changes one field of the company. */
export const modifyMerchant = (change: { [K in 'companyName' | 'companyAddress' | 'companyWebsite']?: string }) =>
  backend.post('merchant/modify', change, { onLostResponse: 'repeatable' })

/** Changes one field of the user's role in the company. */
export const modifyMerchantUser = (change: { [K in 'contactPosition' | 'contactPhone' | 'contactEmail']?: string }) =>
  backend.post('merchant/user/modify', change, { onLostResponse: 'repeatable' })

const currentMerchant = or(record({}, { region: text }), {})
export const getCurrentMerchant = (signal?: AbortSignal) => backend.get('merchant/user/current', undefined, { read: currentMerchant, signal })

/** Certification status of the signed-in user's company; null if they never applied. */
const certification = record(
  { status: or(text, 'UN_SUBMITTED') },
  { rejectReason: text, roleName: text, companyName: text, name: text, brn: text, submitTime: moment, logoUrl: text, avatarUrl: text },
)
export type Certification = Read<typeof certification>

const ownCertification = (data: unknown) => (data ? certification(data) : null)
export const getMerchantStatus = (signal?: AbortSignal) => backend.get('merchant/certification/status', undefined, { read: ownCertification, signal })

/** Detects an application by a change of the certification status. */
async function findApplication() {
  const { data: before } = await getMerchantStatus()
  return async () => {
    const { data: now } = await getMerchantStatus()
    if (!now) return undefined
    const isNew = now.submitTime !== before?.submitTime || (now.status === 'PENDING' && before?.status !== 'PENDING')
    return isNew && SUCCESS
  }
}

export const saveBuyerCompany = (form: object) => backend.post('merchant/buyer/certification', { role: 'BUYER', ...form }, { onLostResponse: findApplication })
export const saveSupplierCompany = (form: object) => backend.post('merchant/supplier/certification', { role: 'SUPPLIER', ...form }, { onLostResponse: findApplication })
/** Certifies a private buyer or seller. Pictures are sent as URLs. */
export const savePersonalBuyer = (form: object) => backend.post('merchant/personal/certification', form, { onLostResponse: findApplication })
