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

/** The app's language without its region, as used in the web site's addresses. */
export const siteLanguage = () => (storage.getItem(CacheKeys.PLATFORM_LOCALE) || 'en').split('-')[0]!

/** The invitation to share, with a short link if one can be created. */
export async function invitationOf(code: string, poster?: string): Promise<ShareData> {
  const { uid, userInfo } = useAppStore()
  const page = `${config.WEB_SITE}/${siteLanguage()}/share/invite?code=${encodeURIComponent(code)}`
  const title = t('invite.share.title')
  return {
    title: `${userInfo.nickname ?? ''} ${title}`.trim(),
    content: t('invite.share.desc'),
    url: (await createShortLink({ originalUrl: page, userId: Number(uid) || 1, description: title })) ?? page,
    image: poster ? toPictureUrl(poster) : '/static/logo.png',
    type: 'invite',
    code,
  }
}

/** The message also contains the code, for friends who already have the app. */
export async function inviteByWhatsApp({ title, content, url, code }: ShareData) {
  const message = joinParagraphs(title, content, url, `${t('invite.copy.code')}: ${code}`)
  if (!(await openExternally(`${SHARE_HOSTS.whatsapp}/send?text=${encodeURIComponent(message)}`))) throw new Error('WhatsApp did not open')
}
