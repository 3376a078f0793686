import { t } from '@/locale/translator'

/** What a tick, or "agree and continue", agrees to. */
export const agreementText = () => t('register.agreement', { privacy: t('register.privacyPolicy'), terms: t('register.termsOfUse') })
