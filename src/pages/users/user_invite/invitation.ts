import { config } from '@/config/app'
import { SHARE_HOSTS } from '@/config/share'
import { CacheKeys } from '@/config/stored'
import { t } from '@/locale/translator'
import { openExternally } from '@/platform/opener'
import { joinParagraphs } from '@/services/share/clipboard'
import type { ShareData } from '@/services/share/shareData'
import { createShortLink } from '@/services/share/shortLink'
import { useAppStore } from '@/store/app'
import { storage } from '@/utils/storage/cache'
import { toPictureUrl } from '@/utils/text/pictureUrl'

/** Returns the app's language without its region, such as "en". The addresses of the web site contain it. */
export const getSiteLanguage = () => (storage.getItem(CacheKeys.PLATFORM_LOCALE) || 'en').split('-')[0]!

/**
 * Returns the text, link and picture with which the user invites friends. The link is a short one if it can be created.
 */
export async function createInvitation(code: string, poster?: string): Promise<ShareData> {
  const { uid, userInfo } = useAppStore()
  const longUrl = `${config.WEB_SITE}/${getSiteLanguage()}/share/invite?code=${encodeURIComponent(code)}`
  const title = t('invite.share.title')
  return {
    title: `${userInfo.nickname ?? ''} ${title}`.trim(),
    content: t('invite.share.desc'),
    url: (await createShortLink({ originalUrl: longUrl, userId: Number(uid) || 1, description: title })) ?? longUrl,
    image: poster ? toPictureUrl(poster) : '/static/logo.png',
    type: 'invite',
    code,
  }
}

/**
 * Opens WhatsApp with the invitation as a message. Friends who already have the app need the code, so the message
 * contains it too.
 */
export async function inviteByWhatsApp({ title, content, url, code }: ShareData) {
  const message = joinParagraphs(title, content, url, `${t('invite.copy.code')}: ${code}`)
  if (!(await openExternally(`${SHARE_HOSTS.whatsapp}/send?text=${encodeURIComponent(message)}`)))
    throw new Error('WhatsApp did not open')
}
