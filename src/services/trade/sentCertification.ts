import type { Certification } from '@/api/merchant'
import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { getTopPage } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'

const FORM_KEYS = { buyer: 'sentBuyerCert', supplier: 'sentSupplierCert' } as const
type Role = keyof typeof FORM_KEYS
const buildKey = (role: Role) => `${FORM_KEYS[role]}_${userId.value}` as const

/** Stores the submitted certification form, so that it can be corrected if the application is rejected. */
export const storeSentCertification = (role: Role, form: Record<string, unknown>) =>
  storage.setItem(buildKey(role), form)
/** Returns the form that the user has last sent, to fill it in again. */
export const getSentCertification = (role: Role) => storage.getItem(buildKey(role)) || {}
/**
 * Returns whether the form that the user has last sent from this phone is an application for the same company. A later
 * one may have been sent from another phone.
 */
export function isSentFromHere(role: Role, { companyName, name, brn }: Certification) {
  const sentForm = getSentCertification(role)
  const isSame = (sent: unknown, value = '') => value.trim() !== '' && String(sent).trim() === value.trim()
  return isSame(sentForm.companyName, companyName || name) || isSame(sentForm.brn, brn)
}
export const clearSentCertifications = () => (['buyer', 'supplier'] as const).map(buildKey).forEach(storage.removeItem)

/**
 * Returns a function that waits for the request of a certification form. If the user has left the form by then, it
 * confirms the submission with a toast; otherwise the form does.
 */
export function useCertificationSubmission() {
  const { page } = usePage()
  return async (request: Promise<unknown>) => {
    // also after an error: the request may have arrived although its response was lost
    await request.finally(() => emitEvent('certificationSent'))
    if (getTopPage()?.id !== page.id) showToast({ text: t('buyerEdit.submitSuccess'), icon: 'success' })
  }
}
