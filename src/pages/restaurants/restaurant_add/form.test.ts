import { expect, test } from 'vitest'
import { faultsOf, freshForm, TIMES, type RestaurantForm } from './form'

const filled = { name: 'Sham', address: '1 Souq Street' }
const phone = (phone: string) => ({ phoneCode: '86', flagUrl: '', phone, remark: '' })
const hours = (...spans: string[]) => spans.map(span => ({ start: span.slice(0, 5), end: span.slice(6) }))

test.each<[string, Partial<RestaurantForm>, number, string[]]>([
  ['photos, name and address are enough', { ...filled, businessHours: [] }, 1, []],
  ['blanks are no name, and the photo comes first', { ...filled, name: '  ' }, 0, ['photos', 'name']],
  ['a number left empty is said before the hours', { ...filled, phoneNumbers: [phone('12'), phone(' ')], businessHours: hours('17:00-') }, 1, ['phone1', 'hours0']],
  ['hours end after they start', { ...filled, businessHours: hours('17:00-23:00', '22:30-22:30', '20:00-02:00') }, 1, ['hours1', 'hours2']],
  ['open all day', { ...filled, is24Hours: true, businessHours: hours('-') }, 1, []],
])('%s', (_, typed, photos, fields) => {
  expect(Object.keys(faultsOf({ ...freshForm(), ...typed }, photos))).toEqual(fields)
})

test('a day has 48 half hours', () => {
  expect([TIMES.length, TIMES[0], TIMES[19], TIMES.at(-1)]).toEqual([48, '00:00', '09:30', '23:30'])
})
