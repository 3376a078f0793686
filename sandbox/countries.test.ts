/*
 * Checks that the country detected from a request heads the list and carries the expected calling
 * code.
 */
import { expect, test } from 'vitest'
import { getCountries, detectCountry } from './countries'

// Position beats language: the first row sends en-GB from Riyadh and still expects 966.
test.each([
  ['with a position in Riyadh', { longitude: '46.67', latitude: '24.71' }, 'en-GB', '966'],
  [
    'without a position but with a region in its language',
    { longitude: '', latitude: '' },
    'ar-AE,ar;q=0.9,en;q=0.8',
    '971',
  ],
  ['with a position at sea and a language without a region', { longitude: '0', latitude: '0' }, 'de', '49'],
])('a request %s returns the user’s country first', (_, query, language, expectedPhoneCode) => {
  expect(
    getCountries('en', detectCountry({ query, headers: new Headers({ 'Accept-Language': language }) }))[0]!.phoneCode,
  ).toBe(expectedPhoneCode)
})
