import { bindUserInviteCode } from '@/api/account'
import { t } from '@/locale/translator'
import { hideLoading, showLoading, showToast } from '@/utils/screen/dialogs'

export async function bindInviteCode(code: string) {
  showLoading(t('register.binding'))
  const { message } = await bindUserInviteCode(code).finally(hideLoading)
  showToast({ text: message || t('register.bindSuccess'), icon: 'success' })
}
