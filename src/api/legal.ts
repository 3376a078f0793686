import { moment, or, record, text, type Reader } from '@/utils/server/read'
import { backend } from '@/utils/server/backend'

export interface AgreementQuery {
  type: string
  lang: string
  appVersion: string
}

/** A missing text is an error, because users must not agree to an empty document. */
const html: Reader<string> = value => (text(value)?.trim() ? text(value) : undefined)

const agreement = record(
  { content: html },
  {
    title: text,
    version: text,
    publishTime: moment,
    /** The date on which the signed-in user signed it. */
    signatureDate: text,
  },
)

export const getPublicAgreement = (query: AgreementQuery, signal?: AbortSignal) => backend.get('public/agreement', query, { read: or(agreement, null), noAuth: true, signal })

export const getAgreement = (query: AgreementQuery, signal?: AbortSignal) => backend.get('agreement', query, { read: or(agreement, null), signal })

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

export const signAgreement = (signed: AgreementSignRequest) => backend.post('agreement/sign', signed, { onLostResponse: 'repeatable' })

export const getPrivacyPolicy = (version: string, signal?: AbortSignal) => backend.get('public/privacy-policy', { version }, { read: html, noAuth: true, signal })
export const getTermsUse = (version: string, signal?: AbortSignal) => backend.get('public/terms-use', { version }, { read: html, noAuth: true, signal })
