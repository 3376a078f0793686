import { watch } from 'vue'
import { getMerchantStatus } from '@/api/merchant'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { clearSentCertifications } from '@/services/trade/sentCertification'
import { useLoad } from '@/utils/load/load'
import { useEvent } from '@/utils/screen/events'

const STATUS_TONES: Partial<Record<string, StatusTone>> = { PENDING: 'waiting', REVIEWING: 'waiting', APPROVED: 'good', REJECTED: 'failed', SUSPENDED: 'failed' }
/** Returns the colour for a certification status. */
export const getStatusTone = (status: string): StatusTone => STATUS_TONES[status] ?? 'over'

/** Loads the user's latest certification (null if there is none), and reloads it when the page is shown again or an application was sent. */
export function useCertificationStatus() {
  const certification = useLoad(getMerchantStatus, { refetchOnShow: true })
  useEvent('certificationSent', () => void certification.clearAndRefetch())
  // sent applications are stored on the device so that the user can correct them after a rejection: no longer needed once approved
  watch(
    () => certification.data?.status,
    status => status === 'APPROVED' && clearSentCertifications(),
  )
  return certification
}
