import { t } from '@/locale/translator'
import { showToast } from '@/utils/screen/dialogs'
import { emitEvent } from '@/utils/screen/events'
import { usePage } from '@/utils/screen/page'
import { getTopPage } from '@/utils/screen/pageStack'
import { userId } from '@/utils/server/session'
import { storage } from '@/utils/storage/cache'

const KEYS = { buyer: 'sentBuyerCert', supplier: 'sentSupplierCert' } as const
type Role = keyof typeof KEYS
const keyOf = (role: Role) => `${KEYS[role]}_${userId.value}` as const

/** What a company's form held when it was sent: a company that is refused goes on from there, until one is approved. */
export const storeSentCertification = (role: Role, form: Record<string, unknown>) => storage.setItem(keyOf(role), form)
export const getSentCertification = (role: Role) => storage.getItem(keyOf(role)) || storage.getItem(KEYS[role]) || {}
export const clearSentCertifications = () => (['buyer', 'supplier'] as const).flatMap(role => [keyOf(role), KEYS[role]]).forEach(storage.removeItem)

/** For the forms that ask for a certification. Their last step says that it was sent; whoever has left them hears it all the same. */
export function useCertify() {
  const { page } = usePage()
  return async (sending: Promise<unknown>) => {
    // how the last one stood is true no longer, even if only the answer is lost
    await sending.finally(() => emitEvent('certificationSent'))
    if (getTopPage()?.id !== page.id) showToast({ text: t('buyerEdit.submitSuccess'), icon: 'success' })
  }
}
