import { expect, test, vi } from 'vitest'
import { getErrorMessage } from './errors'

test.each<[unknown, string]>([
  ['Sold out', 'Sold out'],
  [{ code: 1, message: 'Refused' }, 'Refused'],
  [{ msg: 'Not logged in' }, 'Not logged in'],
  [new Error('No network'), 'No network'],
  [{ message: { deep: 1 } }, 'Unknown error, please contact customer service'],
  [undefined, 'Unknown error, please contact customer service'],
  [new TypeError('x is undefined'), 'Unknown error, please contact customer service'],
])('the user sees the error %s as "%s"', (error, text) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(getErrorMessage(error)).toBe(text)
})
