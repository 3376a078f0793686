import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { getSystemInfo } from '@/platform/system'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { truncate } from '@/utils/text/words'

/** What the user shares. */
export interface ShareData {
  title: string
  content: string
  url: string
  /** URL of a remote picture, or path of a bundled one. */
  image: string
  /** With "image", WeChat shares the picture itself instead of the link. */
  type: string
  [more: string]: unknown
}

export const DEFAULT_SHARE_IMAGE = '/static/share/wechat-share-thumb.png'

/** Returns the phone's language, not the app's. It determines with which services users can share. */
export function getShareLanguage() {
  const [userLang = ''] = getSystemInfo().language.split('-')
  return { userLang: userLang || 'en', isChineseUser: userLang.startsWith('zh') }
}

const getDefaultLink = () => `${config.WEB_SITE}/${getShareLanguage().userLang}/share`

/** Replaces an empty title, text or link with a general one, and completes the URL of the picture. */
export const addShareDefaults = (data: ShareData): ShareData => ({
  ...data,
  url: data.url || getDefaultLink(),
  title: data.title || t('sharecommon.defaultTitle'),
  content: data.content || t('sharecommon.defaultContent'),
  image: toPictureUrl(data.image),
})

/** Prepares the data for WeChat, which requires short texts, an absolute URL and a picture. */
export const optimizeWechatShareData = (data: ShareData): ShareData => ({
  ...data,
  image: data.image || DEFAULT_SHARE_IMAGE,
  title: truncate(data.title, 30, 27),
  content: truncate(data.content, 100, 97),
  url: !data.url || data.url.startsWith('http') ? data.url : `https://${data.url}`,
})
