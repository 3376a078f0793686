import { or, record, text, type Read } from '@/utils/server/read'
import { request } from '@/utils/server/request'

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

export const getMerchantProfile = (signal?: AbortSignal) => request.get('merchant/profile', undefined, { read: profile, quiet: true, signal })

/** One field of the company. */
export const modifyMerchant = (change: { [K in 'companyName' | 'companyAddress' | 'companyWebsite']?: string }) => request.post('merchant/modify', change)

/** One field of the user's place in the company. */
export const modifyMerchantUser = (change: { [K in 'contactPosition' | 'contactPhone' | 'contactEmail']?: string }) => request.post('merchant/user/modify', change)
