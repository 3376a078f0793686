import { list, rawTime, withDefault, record, text, type Id, type Infer } from '@/utils/server/read'
import { backend, SUCCESS } from '@/utils/server/backend'
import { sendInOrder } from '@/utils/server/sendInOrder'
import { serverPath } from '@/utils/server/serverPath'
import { certLevelSchema } from './trade'

/** The public profile of a company, with original and translated texts. */
const merchantSchema = record(
  { mainCategory: list(text), targetMarkets: list(text) },
  {
    brandLogo: text,
    nameLocal: text,
    nameTrans: text,
    descriptionLocal: text,
    descriptionTrans: text,
    /** "PERSONAL" for a private person, otherwise the kind of business: a key of `getBuyerTypes`. */
    orgType: text,
    certLevel: certLevelSchema,
    phone: text,
    email: text,
    website: text,
    wechat: text,
    whatsapp: text,
  },
)
export type Merchant = Infer<typeof merchantSchema>

/** Returns a company's profile, which may be empty. */
export const getMerchant = (merchantId: Id, signal?: AbortSignal) =>
  backend.get(serverPath`merchant/${merchantId}`, undefined, {
    schema: withDefault(merchantSchema, { mainCategory: [], targetMarkets: [] }),
    signal,
  })

/** The signed-in user's own company; fields may be missing. */
const merchantProfileSchema = withDefault(
  record(
    {},
    {
      merchant: record({}, { name: text, address: text, website: text, businessType: text }),
      contact: record({}, { contactTitle: text, contactPosition: text, phone: text, email: text }),
    },
  ),
  {},
)
export type MerchantProfile = Infer<typeof merchantProfileSchema>

/** Returns the signed-in user's own company, and their position and contact details in it. */
export const getMerchantProfile = (signal?: AbortSignal) =>
  backend.get('merchant/profile', undefined, { schema: merchantProfileSchema, isBackground: true, signal })

/** Changes one field of the signed-in user's company. */
export const modifyMerchant = sendInOrder(
  (change: { [K in 'companyName' | 'companyAddress' | 'companyWebsite']?: string }) =>
    backend.post('merchant/modify', change, { onLostResponse: 'repeatable' }),
)

/** Changes the signed-in user's position or contact details in their company. */
export const modifyMerchantUser = sendInOrder(
  (change: { [K in 'contactPosition' | 'contactPhone' | 'contactEmail']?: string }) =>
    backend.post('merchant/user/modify', change, { onLostResponse: 'repeatable' }),
)

const currentMerchantSchema = withDefault(record({}, { region: text }), {})
/** Returns the region of the signed-in user's company. */
export const getCurrentMerchant = (signal?: AbortSignal) =>
  backend.get('merchant/user/current', undefined, { schema: currentMerchantSchema, signal })

/** An application for certification, with its status. */
const certificationSchema = record(
  { status: withDefault(text, 'UN_SUBMITTED') },
  {
    rejectReason: text,
    roleName: text,
    companyName: text,
    name: text,
    brn: text,
    submitTime: rawTime,
    logoUrl: text,
    avatarUrl: text,
  },
)
export type Certification = Infer<typeof certificationSchema>

const ownCertificationSchema = (data: unknown) => (data ? certificationSchema(data) : null)
/** Returns the signed-in user's application for certification with its status, or null if they never applied. */
export const getMerchantStatus = (signal?: AbortSignal) =>
  backend.get('merchant/certification/status', undefined, { schema: ownCertificationSchema, signal })

/**
 * For a lost response: the application has arrived if its submission time is new, or if the status has become
 * "PENDING".
 */
async function findApplication() {
  const { data: previous } = await getMerchantStatus()
  return async () => {
    const { data: current } = await getMerchantStatus()
    if (!current) return undefined
    const isNew =
      current.submitTime !== previous?.submitTime || (current.status === 'PENDING' && previous?.status !== 'PENDING')
    return isNew && SUCCESS
  }
}

/** Applies for certification as a buying company. */
export const saveBuyerCompany = (form: object) =>
  backend.post('merchant/buyer/certification', { role: 'BUYER', ...form }, { onLostResponse: findApplication })
/** Applies for certification as a supplying company. */
export const saveSupplierCompany = (form: object) =>
  backend.post('merchant/supplier/certification', { role: 'SUPPLIER', ...form }, { onLostResponse: findApplication })
/** Applies for certification as a private buyer or seller. Pictures are sent as URLs. */
export const savePersonalBuyer = (form: object) =>
  backend.post('merchant/personal/certification', form, { onLostResponse: findApplication })
