import { moment, or, record, text, type Reader } from '@/utils/server/read'
import { request } from '@/utils/server/request'

export interface AgreementQuery {
  type: string
  lang: string
  appVersion: string
}

/** A text that is not there is a failure: nobody agrees to nothing. */
const html: Reader<string> = value => (text(value)?.trim() ? text(value) : undefined)

const agreement = record(
  { content: html },
  {
    title: text,
    version: text,
    publishTime: moment,
    /** The day on which the signed-in user signed it. */
    signatureDate: text,
  },
)

export const getPublicAgreement = (query: AgreementQuery, signal?: AbortSignal) => request.get('public/agreement', query, { read: or(agreement, null), noAuth: true, signal })

export const getAgreement = (query: AgreementQuery, signal?: AbortSignal) => request.get('agreement', query, { read: or(agreement, null), signal })

export interface AgreementSignRequest {
  userId: number | string | undefined
  type: string
  lang: string
  /** "iOS" or "Android". */
  platform: string
  appVersion: string
  /** As in "iOS 17.0". */
  systemVersion: string
  signature: ''
}

export const signAgreement = (signed: AgreementSignRequest) => request.post('agreement/sign', signed)

export const getPrivacyPolicy = (version: string, signal?: AbortSignal) => request.get('public/privacy-policy', { version }, { read: html, noAuth: true, signal })
export const getTermsUse = (version: string, signal?: AbortSignal) => request.get('public/terms-use', { version }, { read: html, noAuth: true, signal })
