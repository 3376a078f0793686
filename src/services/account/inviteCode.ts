import { bindUserInviteCode } from '@/api/account'
import { config } from '@/config/app'
import { t } from '@/locale/translator'
import { hideLoading, showLoading, showToast } from '@/utils/screen/dialogs'

export const inviteLink = (code: string) => `${config.WEB_SITE}/invite/${encodeURIComponent(code)}`

export async function bindInviteCode(code: string) {
  showLoading(t('register.binding'))
  const { message } = await bindUserInviteCode(code).finally(hideLoading)
  showToast({ text: message || t('register.bindSuccess'), icon: 'success' })
}
