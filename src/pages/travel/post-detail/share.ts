import type { TravelPost } from '@/api/posts'
import type { ShareTarget } from '@/components/share/ShareComponent.vue'
import { config } from '@/config/app'
import { SHARE_HOSTS, WHATSAPP_SHARE_URL } from '@/config/share'
import { t, translator } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { openExternally } from '@/platform/opener'
import { createShareableFile, openShareSheet, type ShareRequest } from '@/platform/share'
import { getSystemInfo } from '@/platform/system'
import type { ShareData } from '@/services/share/shareData'
import { isShareCancelled } from '@/services/share/shareLog'
import { createShortLink } from '@/services/share/shortLink'
import { openShareApp } from '@/services/share/wechat'
import { useAppStore } from '@/store/app'
import { abortIfLeft, showToast } from '@/utils/screen/dialogs'
import { wait } from '@/utils/screen/wait'
import { isAborted } from '@/utils/server/errors'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { truncate } from '@/utils/text/words'

/** The image to share for posts that do not begin with one. */
const LOGO = '/static/logo.png'
/** The share sheet opens without the image if it is not ready after this time. */
const IMAGE_TIMEOUT_MS = 3000

const showSuccessToast = (text: string) => showToast({ text, icon: 'success' })

/** Returns the data to share for a post. Only signed-in users get a short link. */
export async function createPostShareData(post: TravelPost): Promise<ShareData> {
  const [language = 'en'] = translator.locale.split('-')
  const title = post.title || t('postDetail.travelShare')
  const originalUrl = `${config.WEB_SITE}/${language}/share/post?postId=${encodeURIComponent(post.id)}`
  const { isLogin, uid = '' } = useAppStore()
  const shortUrl = isLogin && (await createShortLink({ originalUrl, userId: uid, description: title }))
  const [firstMedia] = post.media
  return {
    title,
    content: post.content,
    url: shortUrl || originalUrl,
    image: firstMedia?.type === 'IMAGE' ? toPictureUrl(firstMedia.thumbnailUrl || firstMedia.url) : LOGO,
    type: 'travel_post',
    id: post.id,
  }
}

/** Opens the phone's own share sheet. Returns false only if it could not be opened, not if the user cancels. */
export async function shareNatively({ title, content, url, image }: ShareData) {
  const isAndroid = getSystemInfo().platform === 'android'
  const request = {
    title,
    dialogTitle: t('postDetail.shareTo'),
    ...(isAndroid ? { text: [title, content, url].filter(Boolean).join('\n') } : { text: content, url }),
  }
  // only Android gets the image as a file: iOS takes it from the linked page
  const imageFile =
    isAndroid &&
    image !== LOGO &&
    (await abortIfLeft(
      Promise.race([createShareableFile(image), wait(IMAGE_TIMEOUT_MS)]).catch(error =>
        console.warn('[Share] No image:', error),
      ),
    ))
  // some phones can share text but not files: try again without the image
  for (const attempt of [...(imageFile ? [{ ...request, files: [imageFile] }] : []), request]) {
    try {
      await openShareSheet(attempt)
      showSuccessToast(t('postDetail.shareSuccess'))
      return true
    } catch (error) {
      if (isShareCancelled(error)) return true
      console.warn('[Share] Native share sheet failed:', error)
    }
  }
  return false
}

/** Returns the targets to offer on phones without a share sheet of their own. */
export const getShareTargets = (): ShareTarget[] =>
  translator.locale.startsWith('zh')
    ? [
        { id: 'wechat', icon: 'wechat', title: 'postDetail.wechat' },
        { id: 'wechat_moment', icon: 'wechat-moment', title: 'postDetail.moments' },
        { id: 'qq', icon: 'qq', title: 'postDetail.qq' },
        { id: 'weibo', icon: 'weibo', title: 'postDetail.weibo' },
        { id: 'copy', icon: 'link', title: 'postDetail.copyLink' },
      ]
    : [
        { id: 'whatsapp', icon: 'whatsapp', title: 'postDetail.whatsapp' },
        { id: 'facebook', icon: 'facebook', title: 'postDetail.facebook' },
        { id: 'twitter', icon: 'twitter', title: 'postDetail.twitter' },
        { id: 'telegram', icon: 'telegram', title: 'postDetail.telegram' },
        { id: 'copy', icon: 'link', title: 'postDetail.copyLink' },
        { id: 'more', icon: 'more3', title: 'postDetail.more' },
      ]

/** Returns the text to add to a share URL. It is truncated because URLs have a length limit. */
const getShareText = ({ title, content }: ShareData) => [title, truncate(content, 500)].filter(Boolean).join(' - ')

/** Targets that are opened as a web page, by the ids of `getShareTargets`. */
const WEB_TARGETS: Record<string, (data: ShareData) => [url: string, query: Record<string, string>]> = {
  whatsapp: data => [`${WHATSAPP_SHARE_URL}/`, { text: `${getShareText(data)} ${data.url}` }],
  facebook: ({ title, url }) => [`${SHARE_HOSTS.facebook}/sharer/sharer.php`, { u: url, quote: title }],
  twitter: ({ title, url }) => [`${SHARE_HOSTS.twitter}/intent/tweet`, { text: title, url }],
  telegram: data => [`${SHARE_HOSTS.telegram}/share/url`, { url: data.url, text: getShareText(data) }],
}

/** Targets that are opened as an app, by the ids of `getShareTargets`. */
const APP_TARGETS: Record<string, Pick<ShareRequest, 'provider' | 'scene'>> = {
  wechat: { provider: 'weixin', scene: 'WXSceneSession' },
  wechat_moment: { provider: 'weixin', scene: 'WXSceneTimeline' },
  qq: { provider: 'qq' },
  weibo: { provider: 'sinaweibo' },
}

export const copyLink = (url: string) =>
  copyText(url).then(
    () => showSuccessToast(t('postDetail.copySuccess')),
    error => console.warn('[Share] Not copied:', error),
  )

/** Shares a post with the target that has this id. Copies the link if that is not possible. */
export async function shareTo(targetId: string, data: ShareData) {
  const { title, content, url, image } = data
  if (WEB_TARGETS[targetId]) {
    const [pageUrl, query] = WEB_TARGETS[targetId](data)
    if (await openExternally(`${pageUrl}?${new URLSearchParams(query)}`)) return
  } else if (APP_TARGETS[targetId]) {
    try {
      await openShareApp({ ...APP_TARGETS[targetId], type: 0, title, summary: content, href: url, imageUrl: image })
      return showSuccessToast(t('postDetail.shareSuccess'))
    } catch (error) {
      if (isAborted(error)) return
      console.warn('[Share] App target failed:', targetId, error)
    }
  }
  await copyLink(url)
}
