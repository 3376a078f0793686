import { WECHAT_DOWNLOAD } from '@/config/share'
import type { KeysIn } from '@/locale/english'
import { t } from '@/locale/translator'
import { openExternally } from '@/platform/opener'
import { sendToShareApp, getShareProviders, type ShareError, type ShareRequest } from '@/platform/share'
import { showModal, showToast } from '@/utils/screen/dialogs'
import { truncate } from '@/utils/text/words'
import { DEFAULT_THUMBNAIL, addShareDefaults, type ShareData } from './shareData'
import { logShareEvent, getShareErrorMessage } from './shareLog'

export type WechatTarget = 'friend' | 'moment'

const FAILURES: Record<string, KeysIn<'sharecommon'> | undefined> = {
  '-1': 'wechatOutdated',
  '-2': 'wechatCancelled',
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
  if (isConfirmed) await openExternally(WECHAT_DOWNLOAD)
}

/** @public */
export function getWechatErrorMsg({ errCode, code, errMsg = '' }: ShareError) {
  const known = FAILURES[String(errCode ?? code)]
  if (known) return t(`sharecommon.${known}`)
  if (errMsg.includes('cancel')) return t('sharecommon.userCancelled')
  if (errMsg.includes('not installed')) return t('sharecommon.wechatNotInstalled')
  return undefined
}

const optimizeWechatMomentShare = (request: ShareRequest): ShareRequest => ({
  ...request,
  title: truncate(request.title ?? '', 30),
  summary: truncate(request.summary ?? '', 80),
})

const getScene = (kind: WechatTarget) => (kind === 'moment' ? 'WXSceneTimeline' : 'WXSceneSession')

function buildShareRequest(data: ShareData, kind: WechatTarget): ShareRequest {
  const to = { provider: 'weixin', scene: getScene(kind) } as const
  if (data.type === 'image' && data.image) return { ...to, type: 2, imageUrl: data.image }
  const { title, content, url } = addShareDefaults(data)
  const page: ShareRequest = { ...to, type: 0, title, summary: content, href: url, imageUrl: data.image || DEFAULT_THUMBNAIL }
  return kind === 'moment' ? optimizeWechatMomentShare(page) : page
}

/** Shares a link if WeChat has rejected the picture. */
function fallbackToWechatLinkShare(data: ShareData, kind: WechatTarget) {
  const { title, url } = addShareDefaults(data)
  const summary = data.content || t('sharecommon.imageShareHint')
  sendToShareApp({ provider: 'weixin', scene: getScene(kind), type: 0, title, summary, href: url, imageUrl: DEFAULT_THUMBNAIL }).catch(() => {})
}

/** Returns immediately. The result is shown when WeChat reports it. */
export function shareToWeChat(data: ShareData, kind: WechatTarget) {
  sendToShareApp(buildShareRequest(data, kind)).then(
    () => {
      logShareEvent(data, 'weixin', kind, 'success')
      showToast({ text: t('sharecommon.success'), icon: 'success', duration: 1500 })
    },
    (error: ShareError) => {
      logShareEvent(data, 'weixin', kind, 'error', getShareErrorMessage(error))
      showToast({ text: getWechatErrorMsg(error) ?? t('sharecommon.shareFailed'), duration: 2000 })
      if (data.type === 'image') fallbackToWechatLinkShare(data, kind)
    },
  )
}
