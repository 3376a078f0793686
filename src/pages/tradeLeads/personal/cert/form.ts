import { t, translator } from '@/locale/translator'
import { getPhotoUrls } from '@/services/trade/photos'
import { normalizeIdentifier, isEmail } from '@/utils/form/authIdentifier'
import type { Uploads } from '@/utils/form/uploads'

/** The server identifies countries by their Chinese names; the last entry means any other country. */
const COUNTRIES = { 中国: 'CN', 美国: 'US', 英国: 'GB', 澳大利亚: 'AU', 加拿大: 'CA', 日本: 'JP', 韩国: 'KR', 其他: '' }

export function countries() {
  const names = new Intl.DisplayNames([translator.locale], { type: 'region' })
  return Object.entries(COUNTRIES).map(([value, code]) => ({ value, title: code ? (names.of(code) ?? value) : t('personalCert.otherCountry') }))
}
/** Returns the upload parameters for an ID card photo. */
export function placeOf(country: string) {
  const countryCode = COUNTRIES[country as keyof typeof COUNTRIES]
  return { module: 'CERTIFICATE', ...(countryCode && { countryCode }) }
}

export const freshPerson = () => ({ realName: '', idCard: '', country: '中国', phone: '', email: '', purpose: '', faceVerified: false })
export type Person = ReturnType<typeof freshPerson>
export type Cards = Record<'idCardFront' | 'idCardBack' | 'idCardHandheld', Uploads>

/** Fields to validate in each step. */
export const FIELDS = [
  ['realName', 'idCard', 'phone', 'email'],
  ['idCardFront', 'idCardBack'],
] as const

export const faultsOf = ({ realName, idCard, phone, email }: Person, { idCardFront, idCardBack }: Cards) => ({
  realName: !realName.trim() && t('personalCert.namePlaceholder'),
  idCard: !idCard.trim() && t('personalCert.idPlaceholder'),
  phone: phone.trim() ? !/^\+?\d{5,15}$/.test(normalizeIdentifier(phone)) && t('supplier.contactPhoneInvalid') : t('personalCert.phonePlaceholder'),
  email: Boolean(email.trim()) && !isEmail(email.trim()) && t('validation.invalidEmailFormat'),
  idCardFront: !idCardFront.pictures.length && t('personalCert.photosMissing'),
  idCardBack: !idCardBack.pictures.length && t('personalCert.photosMissing'),
})

/** Returns the request body. The photos must be uploaded before. */
export const requestOf = ({ realName, idCard, country, phone, email, purpose, faceVerified }: Person, cards: Cards) => ({
  realName: realName.trim(),
  idCard: idCard.trim(),
  country,
  phone: normalizeIdentifier(phone),
  email: email.trim(),
  purpose,
  faceVerified,
  ...getPhotoUrls(cards),
})
