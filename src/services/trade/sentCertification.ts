import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { getTopPage } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'

const KEYS = { buyer: 'sentBuyerCert', supplier: 'sentSupplierCert' } as const
type Role = keyof typeof KEYS
const buildKey = (role: Role) => `${KEYS[role]}_${userId.value}` as const

/** Stores the submitted certification form, so that it can be corrected if the application is rejected. */
export const storeSentCertification = (role: Role, form: Record<string, unknown>) => storage.setItem(buildKey(role), form)
export const getSentCertification = (role: Role) => storage.getItem(buildKey(role)) || storage.getItem(KEYS[role]) || {}
export const clearSentCertifications = () => (['buyer', 'supplier'] as const).flatMap(role => [buildKey(role), KEYS[role]]).forEach(storage.removeItem)

/** Submits a certification form. Shows a toast only if the user has left the form, whose last step confirms the submission. */
export function useCertify() {
  const { page } = usePage()
  return async (sending: Promise<unknown>) => {
    // emitted after errors too: the response may be lost although the server has changed the status
    await sending.finally(() => emitEvent('certificationSent'))
    if (getTopPage()?.id !== page.id) showToast({ text: t('buyerEdit.submitSuccess'), icon: 'success' })
  }
}
