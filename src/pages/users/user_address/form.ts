import type { AddressRequest, ShippingAddress } from '@/api/address'
import type { Region } from '@/api/city'
import { validateCallingCode } from '@/components/form/phone'
import { t } from '@/locale/translator'
import type { Choice } from '@/utils/screen/dialogs'
import type { Id } from '@/utils/server/read'

export const freshForm = () => ({
  realName: '',
  /** In the format of `PhoneField`: "60,123456789". */
  phone: '',
  region: { province: '', city: '', district: '', cityId: 0 },
  detail: '',
  isDefault: false,
})
export type AddressForm = ReturnType<typeof freshForm>

const CHINA = '86'
const CHINESE_MOBILE = /^1[3-9]\d{9}$/
/** Unambiguous, as no calling code is a prefix of another. */
const CALLING_CODE = /^\+(1|7|2[07]|3[0-469]|4[013-9]|5[1-8]|6[0-6]|8[1246]|9[0-58]|\d{3})/

/** Formats a phone number for the server: Chinese mobile numbers without a calling code, all others as "+60123456789". Undefined if invalid. */
export function writtenPhone(typed: string) {
  const [code, number = ''] = typed.replace(/[\s-]/g, '').split(',')
  if (!code || code === CHINA) return CHINESE_MOBILE.test(number) ? number : undefined
  return /^\d{8,15}$/.test(code + number) ? `+${code}${number}` : undefined
}

export function typedPhone(written: string) {
  const compactPhone = written.replace(/[\s-]/g, '')
  if (CHINESE_MOBILE.test(compactPhone)) return `${CHINA},${compactPhone}`
  const code = CALLING_CODE.exec(compactPhone)?.[1] ?? ''
  return `${code},${compactPhone.replace('+', '').slice(code.length)}`
}

export const formOf = ({ realName, phone, province = '', city = '', district = '', cityId = 0, detail = '', isDefault = false }: ShippingAddress): AddressForm => ({
  realName,
  phone: typedPhone(phone),
  region: { province, city, district, cityId },
  detail,
  isDefault,
})

export const faultsOf = ({ realName, phone, region, detail }: AddressForm) => ({
  realName: !realName.trim() && t('usersAddress.enterName'),
  phone: (!phone.split(',')[1]?.trim() && t('usersAddress.enterContactNumber')) || (!writtenPhone(phone) && (validateCallingCode(phone) || t('usersAddress.invalidPhoneNumber'))),
  region: !region.province && !region.city && t('usersAddress.selectRegion'),
  detail: !detail.trim() && t('usersAddress.enterDetailAddress'),
})

export const requestOf = ({ realName, phone, region, detail, isDefault }: AddressForm, id: Id): AddressRequest => ({
  id,
  realName: realName.trim(),
  phone: writtenPhone(phone)!,
  address: { ...region },
  detail: detail.trim(),
  isDefault,
})

/** Options for a picker with three columns; missing levels are filled with an empty option. Values are index paths such as "0.2.1". */
export const regionChoices = (regions: readonly Region[], above = '', level = 1): Choice[] =>
  (regions.length ? regions : [{ name: '' }]).map(({ name, child = [] }: Region, index) => {
    const value = `${above}${index}`
    return { text: name, value, ...(level < 3 && { children: regionChoices(child, `${value}.`, level + 1) }) }
  })

export function regionAt(regions: readonly Region[], value: string): AddressForm['region'] {
  const [province, city, district] = value.split('.').map(Number)
  const chosen = regions[province!]
  const chosenCity = chosen?.child?.[city!]
  return { province: chosen?.name ?? '', city: chosenCity?.name ?? '', district: chosenCity?.child?.[district!]?.name ?? '', cityId: chosenCity?.cityId ?? 0 }
}

const PROVINCE = /^[^\d省市区县]+?(省|自治区)/
const CITY = /^[^\d省市区县]+?(市|自治州)/
/** Excludes the names of housing estates, which end with the same character as districts. */
const DISTRICT = /^([^\d省市区县]*[^\d省市区县小社园]区|[^\d省市区县]+县)/

/** Removes province, city and district from the start of a Chinese address. Some street names look like cities: 西羊市. */
export function streetOf(address: string) {
  const inProvince = address.replace(PROVINCE, '')
  const inCity = inProvince.replace(CITY, '')
  const street = inCity.replace(DISTRICT, '')
  return (inProvince === address && street === inCity ? address : street).trim() || address
}
