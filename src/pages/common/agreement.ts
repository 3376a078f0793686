import type { TextKey } from '@/locale/english'
import { t } from '@/locale/translator'
import { RefusedError } from '@/utils/server/errors'

/** Read without a sign-in, and never signed. */
export const isPublic = (type: string) => ['privacyPolicy', 'termsOfUse', 'cookiePolicy'].includes(type)

const TITLES = new Map<string, TextKey>([
  ['userAgreement', 'agreement.userAgreement'],
  ['privacyPolicy', 'index.privacyPolicy'],
  ['termsOfUse', 'index.termsUse'],
])

/** For an agreement that brings no title of its own. */
export const fallbackTitle = (type: string) => t(TITLES.get(type) ?? 'agreement.title')

/** A time-out, a lost network and an ended sign-in speak for themselves; every other refusal reads alike. */
export const signFailure = (failure: unknown) => (failure instanceof RefusedError ? new RefusedError(t('agreement.signFailed')) : failure)
