import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { RefusedError } from '@/utils/server/errors'

/** Whether guests can read the agreement. Such agreements are never signed. */
export const isPublicAgreement = (type: string) => ['privacyPolicy', 'termsOfUse', 'cookiePolicy'].includes(type)

const FALLBACK_TITLES = new Map<string, TextKey>([
  ['userAgreement', 'agreement.userAgreement'],
  ['privacyPolicy', 'index.privacyPolicy'],
  ['termsOfUse', 'index.termsUse'],
])

/** Returns the title to show if the server sends none. */
export const getFallbackTitle = (type: string) => t(FALLBACK_TITLES.get(type) ?? 'agreement.title')

/**
 * Returns the error to show after a failed signature: a general message if the server refused it, or else the original
 * error.
 */
export const getSignError = (error: unknown) =>
  error instanceof RefusedError ? new RefusedError(t('agreement.signFailed')) : error
