import { t } from '@/locale/translator'

/** What a sentence links to: its text, the agreement's name for the server, and the version that the app was written for. */
export const AGREEMENTS = {
  privacy: ['register.privacyPolicy', 'privacyPolicy'],
  terms: ['register.termsOfUse', 'termsOfUse'],
  buyerCert: ['buyerEdit.buyerAgreement', 'buyerCert', '1.0.77'],
  supplierCert: ['supplier.agreementText', 'supplierCert', '1.0.77'],
  buyerPublish: ['buyerDemanded.buyerPublishAgreement', 'buyerPublish', '1.0.77'],
} as const

/** The sentence of a tick: at the door, where nobody signs in, and before somebody is certified or publishes what it looks for. */
export type Agreement = 'register.agreement' | 'survey.agreement' | 'personalCert.agreement' | 'buyerCert' | 'supplierCert' | 'buyerPublish'

/** With a "{name}" for each of its links. */
export const getAgreementSentence = (agreement: Agreement = 'register.agreement') =>
  agreement === 'register.agreement' || agreement === 'survey.agreement' || agreement === 'personalCert.agreement' ? t(agreement) : `${t('commons.agreementPrefix')} {${agreement}}`

/** What a tick, or "agree and continue", agrees to. */
export const agreementText = (agreement?: Agreement) => getAgreementSentence(agreement).replace(/\{(\w+)\}/g, (_, name: keyof typeof AGREEMENTS) => t(AGREEMENTS[name][0]))
