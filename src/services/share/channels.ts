import { SHARE_HOSTS } from '@/config/share'
import { t } from '@/locale/translator'
import { copyText } from '@/platform/clipboard'
import { openExternally } from '@/platform/opener'
import { sendToShareApp, openShareSheet } from '@/platform/share'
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

/** Paths of the services' web pages for sharing. */
const INTENTS = {
  whatsapp: ({ title, content, url }: ShareData) => `/send?text=${encode(joinParagraphs(title, content, url))}`,
  telegram: ({ title, content, url }: ShareData) => `/share/url?url=${encode(url)}&text=${encode(joinParagraphs(title, content))}`,
  facebook: ({ url }: ShareData) => `/sharer/sharer.php?u=${encode(url)}`,
  twitter: ({ title, content, url }: ShareData) => `/intent/tweet?text=${encode(`${title} - ${content}`)}&url=${encode(url)}`,
  linkedin: ({ url }: ShareData) => `/sharing/share-offsite/?url=${encode(url)}`,
  threads: ({ title, content, url }: ShareData) => `/intent/post?text=${encode(joinParagraphs(title, content, url))}`,
  snapchat: ({ url }: ShareData) => `/share?link=${encode(url)}`,
} satisfies Record<keyof typeof SHARE_HOSTS, (data: ShareData) => string>

const isIntent = (id: string): id is keyof typeof INTENTS => Object.hasOwn(INTENTS, id)

/** Instagram accepts no shared links, so the text is copied for the user to paste. */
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
  sendToShareApp({ provider, type: 0, title, summary: content, href: url, imageUrl: image }).then(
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
  openShareSheet({ title: data.title, text: data.content, url: data.url }).then(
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
 * Shares with the target of this id, or opens the system's share sheet for an unknown id.
 * Returns true if the share is complete. Returns false if the user has already seen a message, or will see one when the
 * other app reports the result.
 */
export async function executeShare(id: string, data: ShareData): Promise<boolean> {
  if (isIntent(id)) {
    await openExternalUrl(SHARE_HOSTS[id] + INTENTS[id](data))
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
