import { watch } from 'vue'
import { getMerchantStatus } from '@/api/merchant'
import type { StatusTone } from '@/components/StatusBadge.vue'
import { clearSentCertifications } from '@/services/trade/sentCertification'
import { useLoad } from '@/utils/load/load'
import { useEvent } from '@/utils/screen/events'

const TONES: Partial<Record<string, StatusTone>> = { PENDING: 'waiting', REVIEWING: 'waiting', APPROVED: 'good', REJECTED: 'failed', SUSPENDED: 'failed' }
export const toneOf = (status: string): StatusTone => TONES[status] ?? 'over'

/** Loads the user's certification status, again each time the page is shown. */
export function useStanding() {
  const standing = useLoad(getMerchantStatus, { refetchOnShow: true })
  useEvent('certificationSent', () => void standing.clearAndRefetch())
  watch(
    () => standing.data?.status,
    status => status === 'APPROVED' && clearSentCertifications(),
  )
  return standing
}
