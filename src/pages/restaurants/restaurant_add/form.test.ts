import { expect, test } from 'vitest'
import { getInitialValues, HALF_HOUR_TIMES, validateForm, type RestaurantForm } from './form'

const requiredFields = { name: 'Sham', address: '1 Souq Street' }
const createPhoneNumber = (phone: string) => ({ phoneCode: '86', flagUrl: '', phone, remark: '' })
const createBusinessHours = (...timeSlots: string[]) =>
  timeSlots.map(timeSlot => ({ start: timeSlot.slice(0, 5), end: timeSlot.slice(6) }))

test.each<[string, Partial<RestaurantForm>, number, string[]]>([
  ['only a photo, the name and the address are required', { ...requiredFields, businessHours: [] }, 1, []],
  ['no photo is required once the restaurant has been created', { ...requiredFields, id: 7 }, 0, []],
  ['a blank name and a missing photo are errors', { ...requiredFields, name: '  ' }, 0, ['photos', 'name']],
  [
    'a blank phone number and a missing closing time are errors',
    {
      ...requiredFields,
      phoneNumbers: [createPhoneNumber('12'), createPhoneNumber(' ')],
      businessHours: createBusinessHours('17:00-'),
    },
    1,
    ['phone1', 'hours0'],
  ],
  [
    'closing times must be later than the opening times',
    { ...requiredFields, businessHours: createBusinessHours('17:00-23:00', '22:30-22:30', '20:00-02:00') },
    1,
    ['hours1', 'hours2'],
  ],
  [
    'opening hours are not checked if the restaurant is open all day',
    { ...requiredFields, is24Hours: true, businessHours: createBusinessHours('-') },
    1,
    [],
  ],
])('restaurant form: %s', (_, input, photoCount, invalidFields) => {
  expect(Object.keys(validateForm({ ...getInitialValues(), ...input }, photoCount))).toEqual(invalidFields)
})

test('opening hours can be selected in half hours from 00:00 to 23:30', () => {
  expect([HALF_HOUR_TIMES.length, HALF_HOUR_TIMES[0], HALF_HOUR_TIMES[19], HALF_HOUR_TIMES.at(-1)]).toEqual([
    48,
    '00:00',
    '09:30',
    '23:30',
  ])
})
