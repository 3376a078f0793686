import { request } from '@/utils/server/request'

export interface AgreementQuery {
  type: string
  lang: string
  appVersion: string
}

export interface Agreement {
  title?: string
  version?: string
  /** A moment in milliseconds, or a date. */
  publishTime?: number | string
  /** HTML. */
  content: string
  /** The day on which the signed-in user signed it. */
  signatureDate?: string
}

export const getPublicAgreement = (query: AgreementQuery, signal?: AbortSignal) =>
  request.get<Agreement | null>('public/agreement', query, { noAuth: true, signal })

export const getAgreement = (query: AgreementQuery, signal?: AbortSignal) => request.get<Agreement | null>('agreement', query, { signal })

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

/** Both answer with HTML. */
export const getPrivacyPolicy = (version: string, signal?: AbortSignal) =>
  request.get<string>('public/privacy-policy', { version }, { noAuth: true, signal })
export const getTermsUse = (version: string, signal?: AbortSignal) =>
  request.get<string>('public/terms-use', { version }, { noAuth: true, signal })
