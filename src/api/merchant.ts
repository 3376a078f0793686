import { request } from '@/utils/server/request'

/** The signed-in user's own company, as far as it is filled in. */
export interface MerchantProfile {
  merchant?: { name?: string; address?: string; website?: string; businessType?: string } | null
  contact?: { contactTitle?: string; contactPosition?: string; phone?: string; email?: string } | null
}

export const getMerchantProfile = () => request.get<MerchantProfile | null>('merchant/profile', undefined, { quiet: true })

/** One field of the company. */
export const modifyMerchant = (change: { [K in 'companyName' | 'companyAddress' | 'companyWebsite']?: string }) => request.post('merchant/modify', change)

/** One field of the user's place in the company. */
export const modifyMerchantUser = (change: { [K in 'contactPosition' | 'contactPhone' | 'contactEmail']?: string }) => request.post('merchant/user/modify', change)
