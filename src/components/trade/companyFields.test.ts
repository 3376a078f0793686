import { expect, test } from 'vitest'
import { validateBrn } from './companyFields'

test.each([
  [' ', 'Business registration number cannot be empty'],
  ['1234', expect.stringContaining('5-20 characters')],
  ['2024 0101', expect.stringContaining('5-20 characters')],
  [' tr-28/44.1 ', ''],
  ['91330106MA2KJ0XX3F', ''],
])('the error message for the registration number %j is "%s"', (brn, message) => {
  expect(validateBrn(brn)).toEqual(message)
})
