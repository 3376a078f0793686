import type { TravelPost } from '@/api/posts'
import type { ShareTarget } from '@/components/share/ShareComponent.vue'
import { config } from '@/config/app'
import { SHARE_HOSTS, WHATSAPP_SHARE_URL } from '@/config/share'
import { t, translator } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { openExternally } from '@/platform/opener'
import { sendToShareApp, createShareableFile, openShareSheet, type ShareRequest } from '@/platform/share'
import { getSystemInfo } from '@/platform/system'
import type { ShareData } from '@/services/share/shareData'
import { isShareCancelled } from '@/services/share/shareLog'
import { createShortLink } from '@/services/share/shortLink'
import { useAppStore } from '@/store/app'
import { showToast } from '@/utils/screen/dialogs'
import { wait } from '@/utils/screen/wait'
import { toPictureUrl } from '@/utils/text/pictureUrl'
import { truncate } from '@/utils/text/words'

/** For posts without an image. */
const LOGO = '/static/logo.png'
/** How long to wait for the image before the share sheet opens without it, in milliseconds. */
const IMAGE_TIMEOUT_MS = 3000

const showSuccess = (text: string) => showToast({ text, icon: 'success' })

/** Returns the data to share for a post. Only signed-in users get a short link. */
export async function shareOf(post: TravelPost): Promise<ShareData> {
  const [language = 'en'] = translator.locale.split('-')
  const title = post.title || t('postDetail.travelShare')
  const originalUrl = `${config.WEB_SITE}/${language}/share/post?postId=${encodeURIComponent(post.id)}`
  const { isLogin, uid = '' } = useAppStore()
  const short = isLogin && (await createShortLink({ originalUrl, userId: uid, description: title }))
  const [first] = post.media
  return {
    title,
    content: post.content,
    url: short || originalUrl,
    image: first?.type === 'IMAGE' ? toPictureUrl(first.thumbnailUrl || first.url) : LOGO,
    type: 'travel_post',
    id: post.id,
  }
}

/** Opens the native share sheet. Returns false only if it could not be opened, not if the user cancels. */
export async function shareByPhone({ title, content, url, image }: ShareData) {
  const isAndroid = getSystemInfo().platform === 'android'
  const request = { title, dialogTitle: t('postDetail.shareTo'), ...(isAndroid ? { text: [title, content, url].filter(Boolean).join('\n') } : { text: content, url }) }
  // iOS takes the preview image from the linked page
  const picture =
    isAndroid && image !== LOGO && (await Promise.race([createShareableFile(image), wait(IMAGE_TIMEOUT_MS)]).catch(error => console.warn('[Share] No picture:', error)))
  for (const share of [...(picture ? [{ ...request, files: [picture] }] : []), request]) {
    try {
      await openShareSheet(share)
      showSuccess(t('postDetail.shareSuccess'))
      return true
    } catch (error) {
      if (isShareCancelled(error)) return true
      console.warn('[Share] The phone did not share:', error)
    }
  }
  return false
}

/** Share targets for devices without a native share sheet. */
export const targets = (): ShareTarget[] =>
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

/** Truncated because URLs have a length limit. */
const getShareText = ({ title, content }: ShareData) => [title, truncate(content, 500)].filter(Boolean).join(' - ')

const WEB_TARGETS: Record<string, (data: ShareData) => [page: string, query: Record<string, string>]> = {
  whatsapp: data => [`${WHATSAPP_SHARE_URL}/`, { text: `${getShareText(data)} ${data.url}` }],
  facebook: ({ title, url }) => [`${SHARE_HOSTS.facebook}/sharer/sharer.php`, { u: url, quote: title }],
  twitter: ({ title, url }) => [`${SHARE_HOSTS.twitter}/intent/tweet`, { text: title, url }],
  telegram: data => [`${SHARE_HOSTS.telegram}/share/url`, { url: data.url, text: getShareText(data) }],
}

const APP_TARGETS: Record<string, Pick<ShareRequest, 'provider' | 'scene'>> = {
  wechat: { provider: 'weixin', scene: 'WXSceneSession' },
  wechat_moment: { provider: 'weixin', scene: 'WXSceneTimeline' },
  qq: { provider: 'qq' },
  weibo: { provider: 'sinaweibo' },
}

export const copyLink = (link: string) =>
  copyText(link).then(
    () => showSuccess(t('postDetail.copySuccess')),
    error => console.warn('[Share] Not copied:', error),
  )

/** Shares the post through one of `targets`, or copies the link if that is not possible. */
export async function shareTo(id: string, data: ShareData) {
  const { title, content, url, image } = data
  if (WEB_TARGETS[id]) {
    const [page, query] = WEB_TARGETS[id](data)
    if (await openExternally(`${page}?${new URLSearchParams(query)}`)) return
  } else if (APP_TARGETS[id]) {
    try {
      await sendToShareApp({ ...APP_TARGETS[id], type: 0, title, summary: content, href: url, imageUrl: image })
      return showSuccess(t('postDetail.shareSuccess'))
    } catch (error) {
      console.warn('[Share] The app did not take it:', id, error)
    }
  }
  await copyLink(url)
}
