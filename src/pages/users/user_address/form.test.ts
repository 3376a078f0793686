import { expect, test } from 'vitest'
import { faultsOf, freshForm, regionAt, regionChoices, streetOf, typedPhone, writtenPhone } from './form'

test.each([
  ['86,13800138000', '13800138000'],
  [',13800138000', '13800138000'],
  ['86,12800138000', undefined],
  ['86,1380013800', undefined],
  ['60,12-345 6789', '+60123456789'],
  ['971,501234567', '+971501234567'],
  ['1,2025550123', '+12025550123'],
  ['60,12345', undefined],
  ['60,12345678901234', undefined],
  [',0123456789', undefined],
])('the number typed as %s is sent as %s', (typed, written) => {
  expect(writtenPhone(typed)).toBe(written)
  if (written) expect(writtenPhone(typedPhone(written))).toBe(written)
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
])('of %s the street field takes %s', (address, street) => expect(streetOf(address)).toBe(street))

test('names and city id come from the place in the tree that was picked, also where the tree has gaps', () => {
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
  const wheels = regionChoices(regions)
  const value = (...path: number[]) => String(path.reduce((choice, index) => choice.children![index]!, { children: wheels } as (typeof wheels)[number]).value)
  expect(regionAt(regions, value(0, 0, 1))).toEqual({ province: 'Selangor', city: 'Klang', district: 'Meru', cityId: 7 })
  expect(regionAt(regions, value(0, 1, 0))).toEqual({ province: 'Selangor', city: 'Shah Alam', district: '', cityId: 8 })
  expect(regionAt(regions, value(1, 0, 0))).toEqual({ province: 'Labuan', city: '', district: '', cityId: 0 })
})

test('a form says what is missing in the order of its fields', () => {
  expect(Object.entries(faultsOf(freshForm())).flatMap(([field, fault]) => (fault ? [field] : []))).toEqual(['realName', 'phone', 'region', 'detail'])
})
