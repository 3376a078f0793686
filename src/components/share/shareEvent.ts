import type { ShareData } from '@/services/share/shareData'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'

/** Handles the event "show-share" only on the visible screen: several open screens may have a share sheet. */
export function useShareEvent(show: (data: Partial<ShareData>) => void) {
  const { isVisible } = usePage()
  useEvent('show-share', data => {
    if (isVisible.value && data && typeof data === 'object') show(data)
  })
}
