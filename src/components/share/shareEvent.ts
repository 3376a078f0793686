import type { ShareData } from '@/services/share/shareData'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'

/**
 * Calls `show` on the event "show-share", but only on the visible screen: covered screens may have a share sheet too.
 */
export function useShareEvent(show: (data: Partial<ShareData>) => void) {
  const { isVisible } = usePage()
  useEvent('show-share', data => {
    if (isVisible.value && data && typeof data === 'object') show(data)
  })
}
