import type { ShareError } from '@/platform/share'
import type { ShareData } from './shareData'

/** Logs the result that another app reported for a share. */
export function logShareEvent({ title, url, image }: ShareData, platform: string, type: string, status: 'success' | 'error', errorMsg = '') {
  console.log('[ShareComponent] 分享事件:', { platform, type, status, errorMsg, timestamp: Date.now(), shareData: { title, url, hasImage: Boolean(image) } })
}

export const getShareErrorMessage = (error: unknown) => {
  const { errMsg, message } = (error ?? {}) as ShareError
  return errMsg || message || ''
}

/** Whether the user cancelled. No alternative should be offered then. */
export const isShareCancelled = (error: unknown) => /cancel|abort/i.test(`${(error as Error | undefined)?.name} ${getShareErrorMessage(error)}`)
