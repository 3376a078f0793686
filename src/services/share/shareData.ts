import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { getSystemInfo } from '@/platform/system'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { truncate } from '@/utils/text/words'

export interface ShareData {
  title: string
  content: string
  url: string
  /** URL of a remote picture, or path of a bundled one. */
  image: string
  /** With "image", WeChat receives the picture itself instead of the link. */
  type: string
  [more: string]: unknown
}

export const DEFAULT_THUMBNAIL = '/static/share/wechat-share-thumb.png'

/** The phone's language, not the app's, determines which share targets are offered. */
export function getShareLanguage() {
  const [userLang = ''] = getSystemInfo().language.split('-')
  return { userLang: userLang || 'en', isChineseUser: userLang.startsWith('zh') }
}

const getDefaultLink = () => `${config.WEB_SITE}/${getShareLanguage().userLang}/share`

/** Fills empty texts and an empty link with defaults. */
export const addShareDefaults = (data: ShareData): ShareData => ({
  ...data,
  url: data.url || getDefaultLink(),
  title: data.title || t('sharecommon.defaultTitle'),
  content: data.content || t('sharecommon.defaultContent'),
  image: toPictureUrl(data.image),
})

/** WeChat limits the length of texts and requires an absolute URL and a picture. */
export const optimizeWechatShareData = (data: ShareData): ShareData => ({
  ...data,
  image: data.image || DEFAULT_THUMBNAIL,
  title: truncate(data.title, 30, 27),
  content: truncate(data.content, 100, 97),
  url: !data.url || data.url.startsWith('http') ? data.url : `https://${data.url}`,
})
