import { bindUserInviteCode } from '@/api/account'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { showLoadingWhile, showToast } from '@/utils/screen/dialogs'

/**
 * Returns the link that users copy, or show as a QR code, to invite others. Shared invitations have a different link:
 * see `createInvitation`.
 */
export const inviteLink = (code: string) => `${config.WEB_SITE}/invite/${encodeURIComponent(code)}`

/** Registers who invited the user. */
export async function bindInviteCode(code: string) {
  const { data } = await showLoadingWhile(bindUserInviteCode(code.trim()), t('register.binding'))
  showToast({ text: data || t('register.bindSuccess'), icon: 'success' })
}
