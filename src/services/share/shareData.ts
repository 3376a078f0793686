import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { getSystemInfo } from '@/platform/system'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { truncate } from '@/utils/text/words'

/** What a screen shares. */
export interface ShareData {
  title: string
  content: string
  url: string
  /** The address of a picture, or one of the package. */
  image: string
  /** "image" shares the picture itself with WeChat; anything else shares the link. */
  type: string
  [more: string]: unknown
}

export const DEFAULT_THUMBNAIL = '/static/share/wechat-share-thumb.png'

/** Which apps are offered follows the phone's language, not the app's. */
export function getShareLanguage() {
  const [userLang = ''] = getSystemInfo().language.split('-')
  return { userLang: userLang || 'en', isChineseUser: userLang.startsWith('zh') }
}

const defaultLink = () => `${config.WEB_SITE}/${getShareLanguage().userLang}/share`

/** The record with something to say in every text. */
export const addShareDefaults = (data: ShareData): ShareData => ({
  ...data,
  url: data.url || defaultLink(),
  title: data.title || t('sharecommon.defaultTitle'),
  content: data.content || t('sharecommon.defaultContent'),
  image: toPictureUrl(data.image),
})

/** What WeChat takes: short texts, a whole address and always a picture. */
export const optimizeWechatShareData = (data: ShareData): ShareData => ({
  ...data,
  image: data.image || DEFAULT_THUMBNAIL,
  title: truncate(data.title, 30, 27),
  content: truncate(data.content, 100, 97),
  url: !data.url || data.url.startsWith('http') ? data.url : `https://${data.url}`,
})
