import { expect, test } from 'vitest'
import {
  validateForm,
  getInitialValues,
  getRegionByPath,
  getRegionOptions,
  extractStreet,
  toPhoneFieldValue,
  toServerPhone,
} from './form'

test.each([
  ['86,13800138000', '13800138000'],
  [',13800138000', '13800138000'],
  ['86,12800138000', undefined],
  ['86,1380013800', undefined],
  ['60,12-345 6789', '+60123456789'],
  ['971,501234567', '+971501234567'],
  ['1,2025550123', '+12025550123'],
  ['683,4002', '+6834002'],
  ['60,12345', undefined],
  ['60,12345678901234', undefined],
  [',0123456789', undefined],
])('the phone number entered as %s is sent as %s', (fieldValue, serverPhone) => {
  expect(toServerPhone(fieldValue)).toBe(serverPhone)
  if (serverPhone) expect(toServerPhone(toPhoneFieldValue(serverPhone))).toBe(serverPhone)
})

test.each([
  ['广东省深圳市南山区幸福小区5号楼', '幸福小区5号楼'],
  ['幸福小区5号楼', '幸福小区5号楼'],
  ['新疆维吾尔自治区乌鲁木齐市天山区解放路8号', '解放路8号'],
  ['北京市朝阳区建国路1号华联超市2层', '建国路1号华联超市2层'],
  ['12 Jalan Ampang, Kuala Lumpur', '12 Jalan Ampang, Kuala Lumpur'],
  ['陕西省', '陕西省'],
  ['西羊市77号', '西羊市77号'],
  ['莲湖区西羊市77号', '西羊市77号'],
  ['西安市莲湖区西羊市77号', '西羊市77号'],
  ['陕西省西安市西羊市77号', '西羊市77号'],
])('the street of %s is %s', (address, street) => expect(extractStreet(address)).toBe(street))

test('the region picker returns the names and the city id, even if a region has no city or district', () => {
  const regions = [
    {
      name: 'Selangor',
      child: [
        { name: 'Klang', cityId: 7, child: [{ name: 'Port Klang' }, { name: 'Meru' }] },
        { name: 'Shah Alam', cityId: 8 },
      ],
    },
    { name: 'Labuan' },
  ]
  const options = getRegionOptions(regions)
  const getOptionValue = (...path: number[]) =>
    String(
      path.reduce((option, index) => option.children![index]!, { children: options } as (typeof options)[number]).value,
    )
  expect(getRegionByPath(regions, getOptionValue(0, 0, 1))).toEqual({
    province: 'Selangor',
    city: 'Klang',
    district: 'Meru',
    cityId: 7,
  })
  expect(getRegionByPath(regions, getOptionValue(0, 1, 0))).toEqual({
    province: 'Selangor',
    city: 'Shah Alam',
    district: '',
    cityId: 8,
  })
  expect(getRegionByPath(regions, getOptionValue(1, 0, 0))).toEqual({
    province: 'Labuan',
    city: '',
    district: '',
    cityId: 0,
  })
})

test('an empty form has an error for each required field, in the order of the fields', () => {
  expect(Object.entries(validateForm(getInitialValues())).flatMap(([field, error]) => (error ? [field] : []))).toEqual([
    'realName',
    'phone',
    'region',
    'detail',
  ])
})
