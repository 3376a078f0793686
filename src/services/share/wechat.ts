import { WECHAT_DOWNLOAD_URL } from '@/config/share'
import type { KeysInGroup } from '@/locale/english'
import { t } from '@/locale/translator'
import { openExternally } from '@/platform/opener'
import { shareWithApp, getShareProviders, type ShareError, type ShareRequest } from '@/platform/share'
import { abortIfLeft, showLoadingWhile, showModal, showToast } from '@/utils/screen/dialogs'
import { isAborted } from '@/utils/server/errors'
import { truncate } from '@/utils/text/words'
import { DEFAULT_SHARE_IMAGE, addShareDefaults, type ShareData } from './shareData'
import { logShareEvent, getShareErrorMessage, isShareCancelled } from './shareLog'

/** "friend" is a chat, "moment" the page that all friends see. */
export type WechatTarget = 'friend' | 'moment'

const CANCELLED_CODE = '-2'
const ERROR_KEYS: Record<string, KeysInGroup<'sharecommon'> | undefined> = {
  '-1': 'wechatOutdated',
  [CANCELLED_CODE]: 'wechatCancelled',
  '-3': 'wechatNotSent',
  '-4': 'wechatDenied',
  '-5': 'wechatUnsupported',
  '-6': 'wechatInvalid',
}

export async function checkWechatAvailable() {
  try {
    return (await getShareProviders()).includes('weixin')
  } catch (error) {
    console.warn('[ShareComponent] No list of apps to share with:', error)
    return false
  }
}

export async function showWechatNotAvailable() {
  const isConfirmed = await showModal({
    title: t('sharecommon.wechatNotAvailableTitle'),
    content: t('sharecommon.wechatNotAvailableMsg'),
    confirmText: t('sharecommon.install'),
    cancelText: t('sharecommon.cancel'),
  })
  if (isConfirmed) await openExternally(WECHAT_DOWNLOAD_URL)
}

/** Returns the message for an error of WeChat, or undefined if the error is not a known one. @public */
export function getWechatErrorMsg({ errCode, code, errMsg = '' }: ShareError) {
  const errorKey = ERROR_KEYS[String(errCode ?? code)]
  if (errorKey) return t(`sharecommon.${errorKey}`)
  if (errMsg.includes('cancel')) return t('sharecommon.userCancelled')
  if (errMsg.includes('not installed')) return t('sharecommon.wechatNotInstalled')
  return undefined
}

const optimizeWechatMomentShare = (request: ShareRequest): ShareRequest => ({
  ...request,
  title: truncate(request.title ?? '', 30),
  summary: truncate(request.summary ?? '', 80),
})

const getScene = (target: WechatTarget) => (target === 'moment' ? 'WXSceneTimeline' : 'WXSceneSession')

function buildShareRequest(data: ShareData, target: WechatTarget): ShareRequest {
  const recipient = { provider: 'weixin', scene: getScene(target) } as const
  if (data.type === 'image' && data.image) return { ...recipient, type: 2, imageUrl: data.image }
  const { title, content, url } = addShareDefaults(data)
  const linkRequest: ShareRequest = {
    ...recipient,
    type: 0,
    title,
    summary: content,
    href: url,
    imageUrl: data.image || DEFAULT_SHARE_IMAGE,
  }
  return target === 'moment' ? optimizeWechatMomentShare(linkRequest) : linkRequest
}

/** Like `shareWithApp`, but does not open the app if the user leaves the page while the picture is being loaded. */
export const openShareApp = (request: ShareRequest) =>
  shareWithApp(request, loading => abortIfLeft(showLoadingWhile(loading)))

/** Shares a link instead, after sharing the picture has failed. */
function fallbackToWechatLinkShare(data: ShareData, target: WechatTarget) {
  const { title, url } = addShareDefaults(data)
  const summary = data.content || t('sharecommon.imageShareHint')
  openShareApp({
    provider: 'weixin',
    scene: getScene(target),
    type: 0,
    title,
    summary,
    href: url,
    imageUrl: DEFAULT_SHARE_IMAGE,
  }).catch(() => {})
}

/** Opens WeChat to share, without waiting for it. The user sees the result when they come back. */
export function shareToWeChat(data: ShareData, target: WechatTarget) {
  openShareApp(buildShareRequest(data, target)).then(
    () => {
      logShareEvent(data, 'weixin', target, 'success')
      showToast({ text: t('sharecommon.success'), icon: 'success', duration: 1500 })
    },
    (error: ShareError) => {
      if (isAborted(error)) return
      logShareEvent(data, 'weixin', target, 'error', getShareErrorMessage(error))
      showToast({ text: getWechatErrorMsg(error) ?? t('sharecommon.shareFailed'), duration: 2000 })
      if (data.type === 'image' && String(error.code) !== CANCELLED_CODE && !isShareCancelled(error))
        fallbackToWechatLinkShare(data, target)
    },
  )
}
