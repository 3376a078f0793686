import { t, translator } from '@/locale/translator'
import { getFirstPhotoUrls } from '@/services/trade/photos'
import { isEmail } from '@/utils/form/authIdentifier'
import { parsePhone } from '@/utils/form/phoneRules'
import type { Uploads } from '@/utils/form/uploads'

/** Country codes by the Chinese name that the server expects. The last entry, "other", has no code. */
const COUNTRY_CODES = {
  中国: 'CN',
  美国: 'US',
  英国: 'GB',
  澳大利亚: 'AU',
  加拿大: 'CA',
  日本: 'JP',
  韩国: 'KR',
  其他: '',
}

/** Returns the choices for the country, in the current language. */
export function getCountryChoices() {
  const displayNames = new Intl.DisplayNames([translator.locale], { type: 'region' })
  return Object.entries(COUNTRY_CODES).map(([value, code]) => ({
    value,
    title: code ? (displayNames.of(code) ?? value) : t('personalCert.otherCountry'),
  }))
}

/** Returns the parameters of the upload request for a photo of the ID card. */
export function getUploadParameters(country: string) {
  const countryCode = COUNTRY_CODES[country as keyof typeof COUNTRY_CODES]
  return { module: 'CERTIFICATE', ...(countryCode && { countryCode }) }
}

export const getInitialValues = () => ({
  realName: '',
  idCard: '',
  country: '中国',
  phone: '',
  email: '',
  purpose: '',
  faceVerified: false,
})
export type PersonalCertificationForm = ReturnType<typeof getInitialValues>
export type IdCardUploads = Record<'idCardFront' | 'idCardBack' | 'idCardHandheld', Uploads>

/** Names of the validated fields of each step. The remaining steps have none. */
export const STEP_FIELDS = [
  ['realName', 'idCard', 'phone', 'email'],
  ['idCardFront', 'idCardBack'],
] as const

/** This form has no field for the calling code: the number is sent as "+60123456789" or "0123456789". */
function formatPhone(typed: string) {
  const { code, number } = parsePhone({ code: '', number: typed })
  return code ? `+${code}${number}` : number
}

export const validateForm = (
  { realName, idCard, phone, email }: PersonalCertificationForm,
  { idCardFront, idCardBack }: IdCardUploads,
) => ({
  realName: !realName.trim() && t('personalCert.namePlaceholder'),
  idCard: !idCard.trim() && t('personalCert.idPlaceholder'),
  phone: phone.trim()
    ? !/^\+?\d{5,15}$/.test(formatPhone(phone)) && t('supplier.contactPhoneInvalid')
    : t('personalCert.phonePlaceholder'),
  email: Boolean(email.trim()) && !isEmail(email.trim()) && t('validation.invalidEmailFormat'),
  idCardFront: !idCardFront.pictures.length && t('personalCert.photosMissing'),
  idCardBack: !idCardBack.pictures.length && t('personalCert.photosMissing'),
})

/** Returns the request body. The photos must be uploaded before. */
export const toRequest = (
  { realName, idCard, country, phone, email, purpose, faceVerified }: PersonalCertificationForm,
  idCardPhotos: IdCardUploads,
) => ({
  realName: realName.trim(),
  idCard: idCard.trim(),
  country,
  phone: formatPhone(phone),
  email: email.trim(),
  purpose,
  faceVerified,
  ...getFirstPhotoUrls(idCardPhotos),
})
