import { t } from '@/locale/translator'

/**
 * The documents that users accept: translation key of the title, type in requests, and the version if the server keeps
 * several.
 */
export const LEGAL_DOCUMENTS = {
  privacy: ['register.privacyPolicy', 'privacyPolicy'],
  terms: ['register.termsOfUse', 'termsOfUse'],
  buyerCert: ['buyerEdit.buyerAgreement', 'buyerCert', '1.0.77'],
  supplierCert: ['supplier.agreementText', 'supplierCert', '1.0.77'],
  buyerPublish: ['buyerDemanded.buyerPublishAgreement', 'buyerPublish', '1.0.77'],
} as const

/**
 * Which agreement text to show: the key of a translated sentence, or the name of the only document that the sentence
 * links to.
 */
export type Agreement =
  'register.agreement' | 'survey.agreement' | 'personalCert.agreement' | 'buyerCert' | 'supplierCert' | 'buyerPublish'

/** Returns the agreement text with a placeholder for each link, such as "I agree to the {terms}". */
export const getAgreementTemplate = (agreement: Agreement = 'register.agreement') =>
  agreement === 'register.agreement' || agreement === 'survey.agreement' || agreement === 'personalCert.agreement'
    ? t(agreement)
    : `${t('commons.agreementPrefix')} {${agreement}}`

/** Returns the agreement text with the titles of the documents, without links. */
export const getAgreementText = (agreement?: Agreement) =>
  getAgreementTemplate(agreement).replace(/\{(\w+)\}/g, (_, name: keyof typeof LEGAL_DOCUMENTS) =>
    t(LEGAL_DOCUMENTS[name][0]),
  )
