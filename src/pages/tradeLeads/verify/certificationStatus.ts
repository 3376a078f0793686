import { watch } from 'vue'
import { getMerchantStatus, type Certification } from '@/api/merchant'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { clearSentCertifications, isSentFromHere } from '@/services/trade/sentCertification'
import { useLoad } from '@/utils/load/load'
import { useEvent } from '@/utils/screen/events'
import { openPage } from '@/utils/screen/pageStack'

const STATUS_TONES: Partial<Record<string, StatusTone>> = {
  PENDING: 'waiting',
  REVIEWING: 'waiting',
  APPROVED: 'good',
  REJECTED: 'failed',
  SUSPENDED: 'failed',
}
/** Returns the colour for a certification status. */
export const getStatusTone = (status: string): StatusTone => STATUS_TONES[status] ?? 'over'

/**
 * Loads the user's latest certification (null if there is none), and reloads it when the page is shown again or an
 * application was sent.
 */
export function useCertificationStatus() {
  const certification = useLoad(getMerchantStatus, { refetchOnShow: true })
  useEvent('certificationSent', () => void certification.clearAndRefetch())
  // sent applications are stored on the device so that the user can correct them after a rejection: no longer needed
  // once approved
  watch(
    () => certification.data?.status,
    status => status === 'APPROVED' && clearSentCertifications(),
  )
  return certification
}

const COMPANY_FORMS = {
  buyer: '/pages/tradeLeads/buyer/companyCreate/index',
  supplier: '/pages/tradeLeads/supplier/companyCreate/index',
} as const
export type CompanyRole = keyof typeof COMPANY_FORMS

/**
 * Opens the form to apply for a company's certification. After a rejection, it contains what was sent for the rejected
 * company, if this phone has sent it.
 */
export function openCompanyForm(role: CompanyRole, certification?: Certification | null, id?: string) {
  const canCorrect = certification?.status === 'REJECTED' && isSentFromHere(role, certification)
  openPage(COMPANY_FORMS[role], { id, ...(canCorrect && { again: 1 }) })
}
