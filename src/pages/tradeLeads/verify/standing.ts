import { watch } from 'vue'
import { getMerchantStatus } from '@/api/merchant'
import type { StateTone } from '@/components/StatePill.vue'
import { forgetSent } from '@/services/trade/sentCertification'
import { useLoad } from '@/utils/load/load'
import { useEvent } from '@/utils/screen/events'

const TONES: Partial<Record<string, StateTone>> = { PENDING: 'waiting', REVIEWING: 'waiting', APPROVED: 'good', REJECTED: 'failed', SUSPENDED: 'failed' }
export const toneOf = (status: string): StateTone => TONES[status] ?? 'over'

/** Where the user's own certification stands: asked for again each time the screen comes to view. */
export function useStanding() {
  const standing = useLoad(getMerchantStatus, { renews: true })
  useEvent('certificationSent', () => void standing.restart())
  watch(
    () => standing.data?.status,
    status => status === 'APPROVED' && forgetSent(),
  )
  return standing
}
