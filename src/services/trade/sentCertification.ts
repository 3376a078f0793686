import { emitEvent } from '@/utils/screen/events'
import { storage } from '@/utils/storage/cache'

const KEYS = { buyer: 'sentBuyerCert', supplier: 'sentSupplierCert' } as const
type Role = keyof typeof KEYS

/** What a company's form held when it was sent: a company that is refused goes on from there, until one is approved. */
export const keepSent = (role: Role, form: Record<string, unknown>) => storage.setItem(KEYS[role], form)
export const lastSent = (role: Role) => storage.getItem(KEYS[role]) || {}
export const forgetSent = () => Object.values(KEYS).forEach(storage.removeItem)

/** Sends a certification. How the last one stood is true no longer, even if only the answer is lost. */
export const certify = <T>(sending: Promise<T>) => sending.finally(() => emitEvent('certificationSent'))
