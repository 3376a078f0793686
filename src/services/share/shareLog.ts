import type { ShareError } from '@/platform/share'
import type { ShareData } from './shareData'

/** Logs whether sharing with another app has worked. */
export function logShareEvent(
  { title, url, image }: ShareData,
  platform: string,
  type: string,
  status: 'success' | 'error',
  errorMsg = '',
) {
  console.log('[ShareComponent] 分享事件:', {
    platform,
    type,
    status,
    errorMsg,
    timestamp: Date.now(),
    shareData: { title, url, hasImage: Boolean(image) },
  })
}

export const getShareErrorMessage = (error: unknown) => {
  const { errMsg, message } = (error ?? {}) as ShareError
  return errMsg || message || ''
}

/** Whether the user has cancelled sharing themselves. */
export const isShareCancelled = (error: unknown) =>
  /cancel|abort/i.test(`${(error as Error | undefined)?.name} ${getShareErrorMessage(error)}`)
