import { list, moment, or, record, text, type Id, type Read } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { serverPath } from '@/utils/server/serverPath'
import { certLevel } from './trade'

/** A company as everybody may see it; texts as it wrote them, and translated. */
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

/** Some companies have told nothing of themselves. */
export const getMerchant = (merchantId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`merchant/${merchantId}`, undefined, { read: or(merchant, { mainCategory: [], targetMarkets: [] }), signal })

/** The signed-in user's own company, as far as it is filled in. */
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

/** One field of the company. */
export const modifyMerchant = (change: { [K in 'companyName' | 'companyAddress' | 'companyWebsite']?: string }) =>
  backend.post('merchant/modify', change, { onLostResponse: 'repeatable' })

/** One field of the user's place in the company. */
export const modifyMerchantUser = (change: { [K in 'contactPosition' | 'contactPhone' | 'contactEmail']?: string }) =>
  backend.post('merchant/user/modify', change, { onLostResponse: 'repeatable' })

const currentMerchant = or(record({}, { region: text }), {})
export const getCurrentMerchant = (signal?: AbortSignal) => backend.get('merchant/user/current', undefined, { read: currentMerchant, signal })

/** Where the certification of the signed-in user's company stands; none for who never asked for one. */
const certification = record(
  { status: or(text, 'UN_SUBMITTED') },
  { rejectReason: text, roleName: text, companyName: text, name: text, brn: text, submitTime: moment, logoUrl: text, avatarUrl: text },
)
export type Certification = Read<typeof certification>

const ownCertification = (data: unknown) => (data ? certification(data) : null)
export const getMerchantStatus = (signal?: AbortSignal) => backend.get('merchant/certification/status', undefined, { read: ownCertification, signal })

/** Compares how the user's certification stands with how it stood before the application. */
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
/** A person who buys or sells without a company; pictures by their addresses on the server. */
export const savePersonalBuyer = (form: object) => backend.post('merchant/personal/certification', form, { onLostResponse: findApplication })
