import type { ShareData } from '@/services/share/shareData'
import { useEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'

/** Several screens that hold a sheet may be open: "show-share" opens the one on view. */
export function useShareEvent(show: (data: Partial<ShareData>) => void) {
  const { isVisible: isVisible } = usePage()
  useEvent('show-share', data => {
    if (isVisible.value && data && typeof data === 'object') show(data)
  })
}
