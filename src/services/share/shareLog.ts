import type { ShareError } from '@/platform/share'
import type { ShareData } from './shareData'

/** Logs the result that another app reported for a share. */
export function logShareEvent({ title, url, image }: ShareData, platform: string, type: string, status: 'success' | 'error', errorMsg = '') {
  console.log('[ShareComponent] 分享事件:', { platform, type, status, errorMsg, timestamp: Date.now(), shareData: { title, url, hasImage: Boolean(image) } })
}

export const getShareErrorMessage = (failure: unknown) => {
  const { errMsg, message } = (failure ?? {}) as ShareError
  return errMsg || message || ''
}

/** Whether the user cancelled. No alternative should be offered then. */
export const isShareCancelled = (failure: unknown) => /cancel|abort/i.test(`${(failure as Error | undefined)?.name} ${getShareErrorMessage(failure)}`)
