import { rawTime, withDefault, record, text, type Schema } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export interface AgreementQuery {
  /** Which document, for example "termsOfUse". */
  type: string
  lang: string
  appVersion: string
}

/** A missing or empty text is an error: users must not agree to an empty document. */
const nonEmptyHtmlSchema: Schema<string> = value => (text(value)?.trim() ? text(value) : undefined)

const agreementSchema = record(
  { content: nonEmptyHtmlSchema },
  {
    title: text,
    version: text,
    publishTime: rawTime,
    /** The date on which the signed-in user signed it. */
    signatureDate: text,
  },
)

/** Returns a legal document that guests can read too. */
export const getPublicAgreement = (query: AgreementQuery, signal?: AbortSignal) =>
  backend.get('public/agreement', query, { schema: withDefault(agreementSchema, null), noAuth: true, signal })

/** Returns a legal document, and when the signed-in user has signed it. */
export const getAgreement = (query: AgreementQuery, signal?: AbortSignal) =>
  backend.get('agreement', query, { schema: withDefault(agreementSchema, null), signal })

export interface AgreementSignRequest {
  userId: number | string | undefined
  type: string
  lang: string
  /** "iOS" or "Android". */
  platform: string
  appVersion: string
  /** For example "iOS 17.0". */
  systemVersion: string
  signature: ''
}

/** Records that the user has agreed to a document. */
export const signAgreement = (signature: AgreementSignRequest) =>
  backend.post('agreement/sign', signature, { onLostResponse: 'repeatable' })

export const getPrivacyPolicy = (version: string, signal?: AbortSignal) =>
  backend.get('public/privacy-policy', { version }, { schema: nonEmptyHtmlSchema, noAuth: true, signal })
/** Returns the terms of use. */
export const getTermsUse = (version: string, signal?: AbortSignal) =>
  backend.get('public/terms-use', { version }, { schema: nonEmptyHtmlSchema, noAuth: true, signal })
