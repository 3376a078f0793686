import type { ShareError } from '@/platform/share'
import type { ShareData } from './shareData'

/** A line on what became of a share that another app reports back. */
export function logShareEvent({ title, url, image }: ShareData, platform: string, type: string, status: 'success' | 'error', errorMsg = '') {
  console.log('[ShareComponent] 分享事件:', { platform, type, status, errorMsg, timestamp: Date.now(), shareData: { title, url, hasImage: Boolean(image) } })
}

export const getShareErrorMessage = (failure: unknown) => {
  const { errMsg, message } = (failure ?? {}) as ShareError
  return errMsg || message || ''
}

/** Who changes their mind wants nothing else instead. */
export const isShareCancelled = (failure: unknown) => /cancel|abort/i.test(`${(failure as Error | undefined)?.name} ${getShareErrorMessage(failure)}`)
