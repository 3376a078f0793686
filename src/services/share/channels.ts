import { SHARE_HOSTS } from '@/config/share'
import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { openExternally } from '@/platform/opener'
import { shareWithApp, openShareSheet } from '@/platform/share'
import { getSystemInfo } from '@/platform/system'
import { showToast } from '@/utils/screen/dialogs'
import { copyLink, fallbackToCopy, joinParagraphs } from './clipboard'
import type { ShareData } from './shareData'
import { logShareEvent, getShareErrorMessage, isShareCancelled } from './shareLog'
import { shareToTikTok } from './tiktok'
import { checkWechatAvailable, shareToWeChat, showWechatNotAvailable } from './wechat'

async function openExternalUrl(address: string) {
  if (!(await openExternally(address))) throw new Error(`Cannot be opened: ${address}`)
}

const encode = encodeURIComponent

/** The paths of the web pages on which each service accepts a link to share. */
const SHARE_PATHS = {
  whatsapp: ({ title, content, url }: ShareData) => `/send?text=${encode(joinParagraphs(title, content, url))}`,
  telegram: ({ title, content, url }: ShareData) =>
    `/share/url?url=${encode(url)}&text=${encode(joinParagraphs(title, content))}`,
  facebook: ({ url }: ShareData) => `/sharer/sharer.php?u=${encode(url)}`,
  twitter: ({ title, content, url }: ShareData) =>
    `/intent/tweet?text=${encode(`${title} - ${content}`)}&url=${encode(url)}`,
  linkedin: ({ url }: ShareData) => `/sharing/share-offsite/?url=${encode(url)}`,
  threads: ({ title, content, url }: ShareData) => `/intent/post?text=${encode(joinParagraphs(title, content, url))}`,
  snapchat: ({ url }: ShareData) => `/share?link=${encode(url)}`,
} satisfies Record<keyof typeof SHARE_HOSTS, (data: ShareData) => string>

const hasSharePage = (id: string): id is keyof typeof SHARE_PATHS => Object.hasOwn(SHARE_PATHS, id)

/** Instagram accepts no links from other apps: copies the text, which the user can paste there. */
async function shareToInstagram(data: ShareData) {
  try {
    await copyText(joinParagraphs(data.title, data.content, data.url))
    showToast({ text: t('sharecommon.instagramShareHint'), icon: 'success' })
  } catch (error) {
    console.warn('[ShareComponent] The clipboard refused:', error)
    await fallbackToCopy(data)
  }
}

function shareToApp(data: ShareData, provider: 'qq' | 'sinaweibo', name: string) {
  const { title, content, url, image } = data
  shareWithApp({ provider, type: 0, title, summary: content, href: url, imageUrl: image }).then(
    () => {
      logShareEvent(data, name, 'friend', 'success')
      showToast({ text: t('sharecommon.success'), icon: 'success' })
    },
    error => {
      logShareEvent(data, name, 'friend', 'error', getShareErrorMessage(error))
      showToast(t('sharecommon.shareFailed'))
    },
  )
}

function nativeShare(data: ShareData) {
  const { title, content, url } = data
  const isAndroid = getSystemInfo().platform === 'android'
  // on Android, the title is only the subject of an email: other apps ignore it
  openShareSheet({
    title,
    ...(isAndroid ? { text: joinParagraphs(title, content, url) } : { text: content, url }),
  }).then(
    () => {
      logShareEvent(data, 'system', 'native', 'success')
      showToast({ text: t('sharecommon.success'), icon: 'success' })
    },
    error => {
      logShareEvent(data, 'system', 'native', 'error', getShareErrorMessage(error))
      if (!isShareCancelled(error)) void fallbackToCopy(data)
    },
  )
}

/**
 * Shares with the service of this id, such as "telegram", or opens the phone's share menu for an unknown id.
 * Returns true if the caller should show a success message, false if the user learns the result in another way.
 */
export async function executeShare(id: string, data: ShareData): Promise<boolean> {
  if (hasSharePage(id)) {
    await openExternalUrl(SHARE_HOSTS[id] + SHARE_PATHS[id](data))
    return true
  }
  switch (id) {
    case 'copy':
      return copyLink(data)
    case 'wechat':
    case 'wechat_moment':
      if (!(await checkWechatAvailable())) {
        void showWechatNotAvailable()
        throw new Error('WeChat cannot be reached')
      }
      shareToWeChat(data, id === 'wechat' ? 'friend' : 'moment')
      return false
    case 'instagram':
      await shareToInstagram(data)
      return false
    case 'tiktok':
      return shareToTikTok(data)
    case 'qq':
      shareToApp(data, 'qq', 'qq')
      return false
    case 'weibo':
      shareToApp(data, 'sinaweibo', 'weibo')
      return false
    default:
      nativeShare(data)
      return false
  }
}
