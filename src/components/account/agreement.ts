import { t } from '@/locale/translator'

/** The sentence of a tick: at the door, and where nobody signs in. */
export type Agreement = 'register.agreement' | 'survey.agreement'

/** What a tick, or "agree and continue", agrees to. */
export const agreementText = (sentence: Agreement = 'register.agreement') => t(sentence, { privacy: t('register.privacyPolicy'), terms: t('register.termsOfUse') })
