import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { RefusedError } from '@/utils/server/errors'

/** Public agreements are readable without a sign-in, and are never signed. */
export const isPublic = (type: string) => ['privacyPolicy', 'termsOfUse', 'cookiePolicy'].includes(type)

const TITLES = new Map<string, TextKey>([
  ['userAgreement', 'agreement.userAgreement'],
  ['privacyPolicy', 'index.privacyPolicy'],
  ['termsOfUse', 'index.termsUse'],
])

/** The title for agreements without their own. */
export const fallbackTitle = (type: string) => t(TITLES.get(type) ?? 'agreement.title')

/** Replaces the server's rejections with a general message; network errors and expired sessions are returned unchanged. */
export const signFailure = (error: unknown) => (error instanceof RefusedError ? new RefusedError(t('agreement.signFailed')) : error)
