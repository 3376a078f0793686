import type { AddressRequest, ShippingAddress } from '@/api/address'
import type { Region } from '@/api/city'
import { validatePhoneFormat } from '@/components/form/phone'
import { t } from '@/locale/translator'
import type { Choice } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'

export const getInitialValues = () => ({
  realName: '',
  /** Calling code and number, as `PhoneField` returns them: "60,123456789". */
  phone: '',
  region: { province: '', city: '', district: '', cityId: 0 },
  detail: '',
  isDefault: false,
})
export type AddressFormValues = ReturnType<typeof getInitialValues>

const CHINA_CALLING_CODE = '86'
const CHINESE_MOBILE_PATTERN = /^1[3-9]\d{9}$/
/** Matches the calling codes of all countries. No code is the beginning of another one, so the match is unambiguous. */
const CALLING_CODE_PATTERN = /^\+(1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/

/**
 * Converts the value of a `PhoneField` to the server's format: Chinese mobile numbers without a calling code, all
 * others as "+60123456789". Returns undefined if the number is invalid.
 */
export function toServerPhone(fieldValue: string) {
  const [code, number = ''] = fieldValue.replace(/[\s-]/g, '').split(',')
  if (!code || code === CHINA_CALLING_CODE) return CHINESE_MOBILE_PATTERN.test(number) ? number : undefined
  // on some islands, such as Niue (+683), numbers have only four digits
  return /^(\d{8,15}|(290|683|690)\d{4})$/.test(code + number) ? `+${code}${number}` : undefined
}

/** Converts a phone number from the server to the value of a `PhoneField`: "60,123456789". */
export function toPhoneFieldValue(serverPhone: string) {
  const compactPhone = serverPhone.replace(/[\s-]/g, '')
  if (CHINESE_MOBILE_PATTERN.test(compactPhone)) return `${CHINA_CALLING_CODE},${compactPhone}`
  const code = CALLING_CODE_PATTERN.exec(compactPhone)?.[1] ?? ''
  return `${code},${compactPhone.replace('+', '').slice(code.length)}`
}

export const toFormValues = ({
  realName,
  phone,
  province = '',
  city = '',
  district = '',
  cityId = 0,
  detail = '',
  isDefault = false,
}: ShippingAddress): AddressFormValues => ({
  realName,
  phone: toPhoneFieldValue(phone),
  region: { province, city, district, cityId },
  detail,
  isDefault,
})

export const validateForm = ({ realName, phone, region, detail }: AddressFormValues) => ({
  realName: !realName.trim() && t('usersAddress.enterName'),
  phone:
    (!phone.split(',')[1]?.trim() && t('usersAddress.enterContactNumber')) ||
    (!toServerPhone(phone) && (validatePhoneFormat(phone) || t('usersAddress.invalidPhoneNumber'))),
  region: !region.province && !region.city && t('usersAddress.selectRegion'),
  detail: !detail.trim() && t('usersAddress.enterDetailAddress'),
})

export const toRequest = (
  { realName, phone, region, detail, isDefault }: AddressFormValues,
  id: Id,
): AddressRequest => ({
  id,
  realName: realName.trim(),
  phone: toServerPhone(phone)!,
  address: { ...region },
  detail: detail.trim(),
  isDefault,
})

/**
 * Returns the options of a picker with three columns: province, city and district. A region without subregions gets one
 * empty option in the next column. Each value is the region's path in the tree, such as "0.2.1".
 */
export const getRegionOptions = (regions: readonly Region[], parentPath = '', level = 1): Choice[] =>
  (regions.length ? regions : [{ name: '' }]).map(({ name, child = [] }: Region, index) => {
    const value = `${parentPath}${index}`
    return { text: name, value, ...(level < 3 && { children: getRegionOptions(child, `${value}.`, level + 1) }) }
  })

/** Returns the names on a path from `getRegionOptions`, and the city's id. */
export function getRegionByPath(regions: readonly Region[], path: string): AddressFormValues['region'] {
  const [province, city, district] = path.split('.').map(Number)
  const provinceRegion = regions[province!]
  const cityRegion = provinceRegion?.child?.[city!]
  return {
    province: provinceRegion?.name ?? '',
    city: cityRegion?.name ?? '',
    district: cityRegion?.child?.[district!]?.name ?? '',
    cityId: cityRegion?.cityId ?? 0,
  }
}

const PROVINCE_PATTERN = /^[^\d省市区县]+?(省|自治区)/
const CITY_PATTERN = /^[^\d省市区县]+?(市|自治州)/
/** Does not match housing estates (小区, 社区, 园区), whose names end with the same character as those of districts. */
const DISTRICT_PATTERN = /^([^\d省市区县]*[^\d省市区县小社园]区|[^\d省市区县]+县)/

/**
 * Returns a Chinese address without province, city and district. A name such as 西羊市 is kept: it looks like a city but
 * is a street.
 */
export function extractStreet(address: string) {
  const withoutProvince = address.replace(PROVINCE_PATTERN, '')
  const withoutCity = withoutProvince.replace(CITY_PATTERN, '')
  const street = withoutCity.replace(DISTRICT_PATTERN, '')
  return (withoutProvince === address && street === withoutCity ? address : street).trim() || address
}
