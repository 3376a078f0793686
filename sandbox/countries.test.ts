import { expect, test } from 'vitest'
import { getCountries, detectCountry } from './countries'

test.each([
  ['from Riyadh', { longitude: '46.67', latitude: '24.71' }, 'en-GB', '966'],
  ['without a position, by its region', { longitude: '', latitude: '' }, 'ar-AE,ar;q=0.9,en;q=0.8', '971'],
  ['from the sea, in a language without a region', { longitude: '0', latitude: '0' }, 'de', '49'],
])('a request %s lists the user’s country first', (_, query, language, code) => {
  expect(getCountries('en', detectCountry({ query, headers: new Headers({ 'Accept-Language': language }) }))[0]!.phoneCode).toBe(code)
})
