import { t } from '@/locale/translator'

/** The documents that an agreement can link to: text key, type sent to the server, and the version that this app was written for. */
export const AGREEMENTS = {
  privacy: ['register.privacyPolicy', 'privacyPolicy'],
  terms: ['register.termsOfUse', 'termsOfUse'],
  buyerCert: ['buyerEdit.buyerAgreement', 'buyerCert', '1.0.77'],
  supplierCert: ['supplier.agreementText', 'supplierCert', '1.0.77'],
  buyerPublish: ['buyerDemanded.buyerPublishAgreement', 'buyerPublish', '1.0.77'],
} as const

/** The text beside a checkbox: for registration, for use without signing in, and for certifications or publishing a request. */
export type Agreement = 'register.agreement' | 'survey.agreement' | 'personalCert.agreement' | 'buyerCert' | 'supplierCert' | 'buyerPublish'

/** Returns the text with a "{name}" placeholder for each link. */
export const getAgreementSentence = (agreement: Agreement = 'register.agreement') =>
  agreement === 'register.agreement' || agreement === 'survey.agreement' || agreement === 'personalCert.agreement' ? t(agreement) : `${t('commons.agreementPrefix')} {${agreement}}`

/** Returns the text without links, as accepted by the user. */
export const agreementText = (agreement?: Agreement) => getAgreementSentence(agreement).replace(/\{(\w+)\}/g, (_, name: keyof typeof AGREEMENTS) => t(AGREEMENTS[name][0]))
