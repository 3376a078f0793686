import { expect, test } from 'vitest'
import { getInitialValues, HALF_HOUR_TIMES, validateForm, type RestaurantForm } from './form'

const requiredFields = { name: 'Sham', address: '1 Souq Street' }
const phone = (phone: string) => ({ phoneCode: '86', flagUrl: '', phone, remark: '' })
const hours = (...timeSlots: string[]) => timeSlots.map(timeSlot => ({ start: timeSlot.slice(0, 5), end: timeSlot.slice(6) }))

test.each<[string, Partial<RestaurantForm>, number, string[]]>([
  ['photos, name and address are enough', { ...requiredFields, businessHours: [] }, 1, []],
  ['the name is blank and the photo is missing', { ...requiredFields, name: '  ' }, 0, ['photos', 'name']],
  [
    'a phone number is blank and a closing time is missing',
    { ...requiredFields, phoneNumbers: [phone('12'), phone(' ')], businessHours: hours('17:00-') },
    1,
    ['phone1', 'hours0'],
  ],
  ['closing times are not after the opening times', { ...requiredFields, businessHours: hours('17:00-23:00', '22:30-22:30', '20:00-02:00') }, 1, ['hours1', 'hours2']],
  ['open all day: opening hours are not checked', { ...requiredFields, is24Hours: true, businessHours: hours('-') }, 1, []],
])('%s', (_, input, photoCount, invalidFields) => {
  expect(Object.keys(validateForm({ ...getInitialValues(), ...input }, photoCount))).toEqual(invalidFields)
})

test('a day has 48 half hours', () => {
  expect([HALF_HOUR_TIMES.length, HALF_HOUR_TIMES[0], HALF_HOUR_TIMES[19], HALF_HOUR_TIMES.at(-1)]).toEqual([48, '00:00', '09:30', '23:30'])
})
